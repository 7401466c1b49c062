// The gacha events with their pulls and bonuses, and the two chests of the home screen.

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "loot/rules/LootRolls.h"
#include "loot/rules/PullPrice.h"
#include "loot/rules/RewardRecords.h"
#include "loot/rules/StarChest.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GrabBagData.h"
#include "net/protocol/LootRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/frame/RequireRow.h"
#include "server/profile/StoredPlayer.h"

namespace {

/// What the player has done in one run of an event.
struct PullProgress {
    int64_t runStart = 0;
    int pulls = 0;
    /// 0 until the player has got the bonus.
    int64_t bonusTime = 0;

    void Describe(WireFields& f) {
        f("runStart", runStart);
        f("pulls", pulls);
        f("bonusTime", bonusTime);
    }
};

struct PulledEvents {
    static constexpr std::string_view stateKey = "pulledEvents";
    std::map<std::string, PullProgress> progress = {};

    void Describe(WireFields& f) { f("progress", progress); }
};

PullProgress& GetProgress(Call& call, const GachaEventData& event) {
    PullProgress& progress = call.State<PulledEvents>().progress[event.ID];
    const int64_t runStart = QZUtils::EpochTime(event.GetRun().start);
    if (progress.runStart != runStart) progress = {.runStart = runStart};
    return progress;
}

std::vector<RewardEntry> ListBonus(const GachaEventData& event) {
    std::vector<RewardEntry> items;
    for (const std::string& text : event.BonusItemIDs) {
        if (std::optional<RewardEntry> item = RewardEntry::TryMake(text)) items.push_back(std::move(*item));
    }
    return items;
}

GachaDetailInfo DescribeEvent(const GachaEventData& event, const PullProgress& progress) {
    GachaDetailInfo info{.ID = event.ID,
                         .isNew = progress.pulls == 0,
                         .isAvailable = !event.BonusItemIDs.empty() && progress.bonusTime == 0,
                         .requiredSpins = event.BonusPulls,
                         .claimed = std::min(progress.pulls, event.BonusPulls),
                         .timestamp = progress.bonusTime};
    for (const RewardEntry& item : ListBonus(event)) info.rewardList.push_back({item.GetItemID(), item.Amount});
    return info;
}

// The rows of the home screen's chests have no reward table, and no details.
GachaDetailsMessage GetGachaDetails(Call& call, const GetGachaDetailsRequest&) {
    GachaDetailsMessage details;
    for (const GachaEventData* event : GachaEventDataManager::Instance().GetDatabase()) {
        if (event->WeightTable) details.events.push_back(DescribeEvent(*event, GetProgress(call, *event)));
    }
    return details;
}
HANDLER(GetGachaDetails);

/// The event must be listed for a player who has finished the first tutorial. Its own pull never reaches the server.
void RequireRunning(const GachaEventData& event) {
    const auto listed = GachaEventDataManager::Instance().GetCurrentEvents(true);
    const auto isRunning = [&](const GachaEventStatus& status) { return status.Event == &event && status.Active; };
    if (std::ranges::none_of(listed, isRunning)) Refuse(ErrorCode::NotNow);
}

std::vector<RewardEntry> Pull(Call& call, const GachaEventData& event, int pulls, bool useToken) {
    RequireRunning(event);
    const auto price = useToken ? PullPrice::OfClaim(event, pulls) : PullPrice::OfPack(event, pulls);
    if (!price) Refuse(ErrorCode::BadRequest);
    StoredPlayer& player = StoredPlayer::Of(call);
    player.Charge(price->currency->ID, price->amount);
    std::vector<RewardEntry> rewards = LootRolls::RollGacha(event, pulls, price->guaranteedPulls);

    PullProgress& progress = GetProgress(call, event);
    progress.pulls += pulls;
    if (!event.BonusItemIDs.empty() && progress.bonusTime == 0 && progress.pulls >= event.BonusPulls) {
        std::ranges::move(ListBonus(event), std::back_inserter(rewards));
        progress.bonusTime = QZUtils::EpochTime();
    }
    for (RewardEntry& reward : rewards) reward = player.Grant(reward);
    Deeds::Tell(call, {"gacha", {event.ID}, pulls});
    return rewards;
}

std::vector<RewardEntry> EmptyChest(StoredPlayer& player, std::string_view bagId) {
    std::vector<RewardEntry> contents = LootRolls::RollBag(RequireRow<GrabBagDataManager>(bagId));
    for (RewardEntry& content : contents) content = player.Grant(content);
    return contents;
}

std::vector<RewardEntry> OpenStarChest(StoredPlayer& player) {
    const int stars = player.GetRankXP() - player.GetCurrencyAmount(StarChest::spentStars);
    if (stars < StarChest::GetPrice()) Refuse(ErrorCode::TooLittleCurrency);
    player.Grant(StarChest::spentStars, StarChest::GetPrice());
    return EmptyChest(player, "Chest_Star");
}

std::vector<RewardEntry> OpenLevelChest(StoredPlayer& player) {
    player.Charge(MiscParams::LevelChestReward(), 1);
    return EmptyChest(player, "Chest_Level");
}

// A screen may also open the chests as if they were events.
std::vector<RewardEntry> Open(Call& call, const GachaEventData& event, const OpenGachaRequest& request) {
    if (request.isStarChest) return OpenStarChest(StoredPlayer::Of(call));
    if (event.ID == "GACHAEVENT_LEVELCHEST") return OpenLevelChest(StoredPlayer::Of(call));
    return Pull(call, event, request.amount, request.useToken);
}

GachaOpenedMessage OpenGacha(Call& call, const OpenGachaRequest& request) {
    const auto& event = RequireRow<GachaEventDataManager>(request.eventId);
    const auto transaction =
        GRAnalyticsTransaction::CreateGachaGameTransaction(event.ID, event.Name, !event.IsPermanent(), request.amount);
    StoredPlayer::Of(call).BeginTransaction(transaction);
    GachaOpenedMessage opened{.transaction = transaction.ToJson()};
    for (const RewardEntry& reward : Open(call, event, request))
        opened.rewards.push_back(WriteJson(RewardRecords::Write(reward)));
    call.Send(GetGachaDetails(call, {}));
    return opened;
}
HANDLER(OpenGacha);

/// The first element is a number that nobody reads.
JsonArray DescribeChest(const std::vector<RewardEntry>& contents) {
    JsonArray texts{0};
    for (const RewardEntry& content : contents) {
        const RewardEntry& got = content.GetKept();
        texts.emplace_back(fmt::format("{}:{}", got.GetItemID(), got.Amount));
    }
    return texts;
}

StarChestMessage GetStarChest(Call& call, const GetStarChestRequest&) {
    StoredPlayer::Of(call).BeginTransaction("rewards", "milestone reward");
    return {DescribeChest(OpenStarChest(StoredPlayer::Of(call)))};
}
HANDLER(GetStarChest);

LevelChestMessage GetLevelChest(Call& call, const GetLevelChestRequest&) {
    StoredPlayer::Of(call).BeginTransaction("rewards", "milestone reward");
    return {{DescribeChest(OpenLevelChest(StoredPlayer::Of(call)))}};
}
HANDLER(GetLevelChest);

}  // namespace
