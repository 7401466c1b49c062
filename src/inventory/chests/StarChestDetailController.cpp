/*
 * Presents a single chest chosen by its gacha event, from the closed trunk to a grid of all
 * prizes. PushRoutine turns the event id into a ChestKind and settles its look. Present then shows
 * the trunk, has FetchRewards fill `rewardEntries` from the parameters, a request or a gacha pull,
 * and passes them to OpenBox. An empty `rewardEntries` stands for any failure on the way: Present
 * then closes the screen without opening the chest.
 */
#include "core/events/GlobalEvent.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "inventory/chests/ChestRevealScreen.h"
#include "loot/RewardEvents.h"
#include "loot/gacha/GachaManager.h"
#include "loot/rules/RewardLists.h"
#include "net/protocol/LootRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "profile/tiles/PrizeGrid.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

constexpr std::string_view starChestId = "GACHAEVENT_STARCHEST";
constexpr std::string_view levelChestId = "GACHAEVENT_LEVELCHEST";
constexpr std::string_view dailyRewardId = "GACHAEVENT_DAILYREWARD";

/// One kind of chest, by the gacha event that stands for it.
struct ChestKind {
    std::string_view id;
    AnalyticsChestType type;
    ChestLook look;
    std::string_view name;
};

// Searched by id in PushRoutine. Each entry needs a name, since Present takes an empty one for an
// unknown event and fetches nothing.
constexpr ChestKind kinds[] = {
    {starChestId, AnalyticsChestType::Star, ChestLook::Star, "!!GACHA_STAR_CHEST"},
    {levelChestId, AnalyticsChestType::Level, ChestLook::Level, "!!GACHA_LEVEL_CHEST"},
    {dailyRewardId, AnalyticsChestType::Daily, ChestLook::Common, "!!CHEST_DAILY"},
    {"GACHAEVENT_DROPCHEST", AnalyticsChestType::Drop, ChestLook::Common, "!!CHEST_PRIZES"},
    {"GACHAEVENT_HOLIDAYCHEST", AnalyticsChestType::Drop, ChestLook::Holiday, "!!CHEST_HOLIDAY"},
    {"GACHAEVENT_VALENTINECHEST", AnalyticsChestType::Drop, ChestLook::Valentine, "!!CHEST_VALENTINE"},
    {"GACHAEVENT_WOOD", AnalyticsChestType::Drop, ChestLook::Wood, "!!CHEST_WOOD"},
    {"GACHAEVENT_IRON", AnalyticsChestType::Drop, ChestLook::Iron, "!!CHEST_IRON"},
    {"GACHAEVENT_BRONZE", AnalyticsChestType::Drop, ChestLook::Bronze, "!!CHEST_BRONZE"},
    {"GACHAEVENT_SILVER", AnalyticsChestType::Drop, ChestLook::Silver, "!!CHEST_SILVER"},
    {"GACHAEVENT_GOLD", AnalyticsChestType::Drop, ChestLook::Gold, "!!CHEST_GOLD"},
};

/// Opens the chest of its parameter "GachaEventID". The star and the level chest are filled by the server; the others
/// come with their rewards: "DailyReward" as texts, "RewardEntriesList" as entries.
class StarChestDetailController : public ChestRevealScreen {
public:
    void Describe(Fields& f) override {
        ChestRevealScreen::Describe(f);
        FIELDS(f, Chest_BGArt, useGacha, prizeGrid, summaryTween);
    }

    Routine PushRoutine(ScreenInfo info) override {
        gachaEventID = info.TryGet<std::string>("GachaEventID");
        AutoClaim = info.TryGet<bool>("AutoOpenChest");
        const auto found = std::ranges::find(kinds, gachaEventID, &ChestKind::id);
        // The copy is deliberate, as type and look are changed below for this one opening.
        kind = found != std::end(kinds) ? *found : ChestKind{};
        rewardEntries.clear();
        summaryTween->StopAndReset();
        // The daily kind keeps its type because FetchRewards tells by it that the rewards come as
        // texts. Marked as a gacha, it would be pulled instead.
        if (useGacha && kind.type != AnalyticsChestType::Daily) kind.type = AnalyticsChestType::Gacha;
        // Tracked on entry, before any reward is fetched, so a chest that turns out empty is
        // counted too.
        Analytics::TrackChestOpen(gachaEventID, kind.type);

        // This list only decides the look of the trunk. What comes out of it is read from
        // "RewardEntriesList" or fetched.
        if (info.KeyExists("RewardList"))
            kind.look = ChestPlan::GetChestArtType(info.Get<std::vector<RewardEntry>>("RewardList"));
        // Every seventh day has the premium look, counted from 0: days 6, 13 and 20. It comes
        // after the list's look and so overrides it.
        if (info.TryGet<int>("DailyRewardDay") % 7 == 6) kind.look = ChestLook::Premium;
        const auto background = info.TryGet<std::string>("BackgroundUrl");
        // Hidden first, so a chest without a background does not show the template's picture or
        // that of an earlier chest.
        Chest_BGArt->GetObject().SetActive(false);
        if (!background.empty()) ShowPicture(background, Chest_BGArt);
        co_await ChestRevealScreen::PushRoutine(info);
    }

private:
    Routine Present() override {
        if (!kind.name.empty()) {
            ShowBox(kind.look, kind.name);
            // The closed chest is already on the screen while the answer is awaited.
            co_await FetchRewards();
        }
        // Entries without an item are dropped before the count is taken, or OpenBox would give
        // them a slot and a place in the badge.
        std::erase_if(rewardEntries, [](const RewardEntry& reward) { return !reward.HasItem(); });
        if (rewardEntries.empty()) co_return CloseScreen();
        // OpenBox works on its own copy, as the entries are needed again for the summary.
        co_await OpenBox(rewardEntries);
        RewardCombine all;
        all.AddRewards(rewardEntries);
        prizeGrid->Show(all.GetList());
        summaryTween->Play();
        const float height = prizeGrid->GetRect().GetSizeDelta().y;
        // FitFrame adds its margin of 230: a grid 300 high asks for a frame of 530.
        co_await FitFrame(height);
    }

    Routine FetchRewards() {
        if (kind.type == AnalyticsChestType::Daily) {
            for (const std::string& text : GetInfoParam().TryGet<std::vector<std::string>>("DailyReward")) {
                // A text that yields no reward is passed over, and the others still count.
                if (auto reward = RewardEntry::TryMake(text)) rewardEntries.push_back(std::move(*reward));
            }
            // Daily rewards leave here, so they keep the order of their texts and go through
            // neither Arrange nor SaveGR.
            co_return;
        }
        // Comes before the two requests, so with `useGacha` set the star and the level chest are
        // pulled as well.
        if (useGacha) {
            co_await OpenGacha();
        } else if (gachaEventID == starChestId) {
            co_await Ask<GetStarChestRequest>();
        } else if (gachaEventID == levelChestId) {
            co_await Ask<GetLevelChestRequest>();
        } else {
            rewardEntries = GetInfoParam().TryGet<std::vector<RewardEntry>>("RewardEntriesList");
        }
        rewardEntries = Arrange(rewardEntries);
        if (!rewardEntries.empty()) PlayerInfoScript::SaveGR();
    }

    template <class Request>
    Routine Ask() {
        const auto op = MakeOp(Request());
        co_await op->SendAndBlock();
        // A failed request leaves the list empty, as PushRoutine cleared it, and Present closes
        // the screen.
        if (op->succeeded) rewardEntries = ChestPlan::ParseServerList(op->reply.contents);
        // Sent whether or not the request succeeded.
        GlobalEvent::Invoke("BONUS_UPDATE");
    }

    // Pulls once from the event, in up to two steps: the details are loaded if the manager does
    // not have them yet, then the chest is opened. Either step writes its result to `outcome`, and
    // the rewards are taken over only if it is Done.
    Routine OpenGacha() {
        const Ref<GachaManager> gacha = GachaManager::Instance();
        const GachaEventData* event = GachaEventDataManager::Instance().GetData(gachaEventID, AllowNull);
        // An id that the tables do not know gives a null event. It counts as failed, so nothing is
        // asked of the manager.
        Outcome outcome = event ? Outcome::Done : Outcome::Failed;
        if (event && !gacha->Exist(gachaEventID))
            co_await Answer([&](Completion received) { gacha->GetGachaDetails(received); }, &outcome);
        if (outcome != Outcome::Done) co_return;
        const GachaEventStatus status{.Event = event};
        co_await Answer(
            [&](Completion opened) {
                // The captures by reference hold because the routine's locals live on while it
                // awaits the answer.
                gacha->OpenGacha(status, gachaEventID == levelChestId, 1, 1, gachaEventID == starChestId, opened);
            },
            &outcome);
        if (outcome == Outcome::Done) rewardEntries = gacha->RewardEntries;
    }

    Ref<Image> Chest_BGArt;
    Ref<PrizeGrid> prizeGrid;
    /// Puts all prizes in the chest's place.
    Ref<UITweenController> summaryTween;
    /// The star and the level chest are pulled from their gacha events, not asked for as chests.
    bool useGacha = false;

    std::string gachaEventID;
    /// It has no name if nobody knows the event.
    ChestKind kind{};
    std::vector<RewardEntry> rewardEntries;
};

// A drop chest brings its rewards along, so the sample needs no answer from the server.
ScreenInfo MakeStarChestDetailSample() {
    MakeSamplePlayer();
    const std::vector rewards{RewardEntry("HardCurrency", 250), RewardEntry("SoftCurrency", 12000),
                              RewardEntry("Shard_diva", 6),     RewardEntry("AbilityUpgrade_Token_01", 4),
                              RewardEntry("Weapon_Chair_1", 1), RewardEntry("XP_Medium", 3)};
    return ScreenInfo()
        .Add("GachaEventID", "GACHAEVENT_DROPCHEST")
        .Add("AutoOpenChest", true)
        .Add("RewardEntriesList", rewards);
}

}  // namespace

SCREEN("frontEnd_starchest_details", StarChestDetailController, MakeStarChestDetailSample);
