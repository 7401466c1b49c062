/*
 * Shows the theater's videos as a row of tiles below a stage, and plays the next one. ShowNextFilm
 * turns the profile's counters into `current` and `selected`, and UpdateUI draws the tiles and the
 * stage from these two; a tapped tile changes only `selected`. The end of a video does not move
 * the series on. That happens when the reward message arrives in OnRewardsEarned, which reads the
 * counters again and queues the opening of the chest.
 */
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "loot/bags/GrabBagPopup.h"
#include "profile/SamplePlayer.h"
#include "profile/StackCountManager.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "services/adverts/GRAdsManager.h"
#include "services/adverts/tables/QelAdsTheaterData.h"
#include "services/platform/IAgeGate.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

namespace {

constexpr char homePlacement[] = "Home";
constexpr char allClaimedBackground[] = "UI/Backgrounds/BG_AdTheater_Claimed";

/// One film of the series, in the row below the stage. A tap goes to the screen around it.
class AdsTheaterVideoTile : public Component {
public:
    enum class TileStatus { Claimed, Current, Locked };

    int order = 0;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, BgImage, ChestImage, claimedMark, lockedMark, currentGlow, selectedFrame, SelectTile, ClaimedTile);
    }

    void SetTileData(const QelAdsTheaterData& data, TileStatus newStatus, bool isSelected) {
        order = data.Order;
        ShowPicture(data.ChestBannerImage, BgImage);
        ShowPicture(data.ChestImage, ChestImage);
        claimedMark->SetActive(newStatus == TileStatus::Claimed);
        lockedMark->SetActive(newStatus == TileStatus::Locked);
        currentGlow->SetActive(newStatus == TileStatus::Current);
        // `status` still holds the state of the last call here, so the tween plays only on the
        // step from Current to Claimed. It must be compared before it is overwritten. A new tile
        // starts as Locked, so opening the screen plays nothing for films claimed earlier.
        if (status == TileStatus::Current && newStatus == TileStatus::Claimed) ClaimedTile->Play();
        status = newStatus;
        // The frame's own state tells whether the tile was selected before. Once the next line has
        // run, that can no longer be seen.
        if (isSelected && !selectedFrame->IsActiveSelf()) SelectTile->Play();
        selectedFrame->SetActive(isSelected);
    }

private:
    Ref<Image> BgImage, ChestImage;
    Ref<SceneObject> claimedMark, lockedMark, currentGlow, selectedFrame;
    Ref<UITweenController> SelectTile, ClaimedTile;

    TileStatus status = TileStatus::Locked;
};

/// The picture house: a series of videos, each for a better chest than the one before. Any chest can be looked at, and
/// the plate always plays the next film. The video of home has its plate below.
class AdTheaterController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, tileWidgets, bigBackground, bigChest, chestName, detailText, playButton, bagButton, seriesEnd,
               CarouselUpdateTween);
        ACTIONS(f, OnSelectTile, OnPlayAdClicked, OnClickBag);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // ShowNextFilm below needs the tiles, so they are fetched first.
        tiles = QelAdsTheaterDataManager::Instance().GetTiles();
        StackCountManager::Instance()->MarkAsSeenThisSession(StackCountType::Stack_AdsTheater);
        // Without the manager the screen still opens, but it hears of no rewards.
        if (const auto adverts = GRAdsManager::Instance())
            adverts->OnRewardsEarned.Connect(this, &AdTheaterController::OnRewardsEarned);
        StartRoutine(KeepVideoLoaded());
        // A video that is cooling down keeps its button. It is hidden only if the placement is
        // neither active nor on cooldown.
        bagButton->SetActive(GRPlayerData::Current().Adverts.IsAdPlacementActiveOrOnCooldown(homePlacement));
        ShowNextFilm();
        co_await UIScreen::PushRoutine(info);
    }

    // Asked in each frame, because a load ends without telling this screen. The empty placement
    // stands for the theater's active film.
    void OnFrame() override { playButton->SetInteractable(Neighbour<IAdverts>().IsRewardedVideoAvailable("")); }

private:
    using TileStatus = AdsTheaterVideoTile::TileStatus;

    static Routine KeepVideoLoaded() {
        constexpr float secondsBetweenTries = 5;
        for (;;) {
            // The placement is read anew in each round, since a rewarded film moves the series on.
            // A call during a load, or with the video ready, returns at once, so the repetition
            // does no harm.
            Neighbour<IAdverts>().LoadRewardedVideo(Neighbour<IAdverts>().GetActiveTheaterPlacement());
            co_await RealSeconds(secondsBetweenTries);
        }
    }

    void ShowNextFilm() {
        const AdvertCounters& adverts = GRPlayerData::Current().Adverts;
        const int64_t expirationTime = adverts.AdsTheaterExpirationTime;
        current = QelAdsTheaterDataManager::GetActiveAdIndex(adverts.AdsTheaterLastWatchedIndex, expirationTime);
        selected = current;
        const bool isRunning = QelAdsTheaterDataManager::GetSecondsLeft(expirationTime) > 0;
        // The countdown's parent is switched, so that the whole pill disappears and not just its
        // text.
        seriesEnd->GetObject().GetParent()->SetActive(isRunning);
        // When the time is up, the countdown calls this method again, which reads the position
        // anew and hides the pill if no series is running.
        if (isRunning)
            seriesEnd->Start(QZUtils::EpochToDateTime(expirationTime), {this, &AdTheaterController::ShowNextFilm});
        UpdateUI();
    }

    void UpdateUI() {
        // The number of widgets is fixed by the layout and that of the tiles by the table. With
        // six widgets and four tiles the last two widgets are hidden; tiles beyond the widgets are
        // not drawn.
        for (int i = 0; i < std::ssize(tileWidgets); ++i) {
            const bool isThere = i < std::ssize(tiles);
            tileWidgets[i]->GetObject().SetActive(isThere);
            if (!isThere) continue;
            const int order = tiles[i]->Order;
            // With `current` at 3, films 1 and 2 are claimed, 3 is the current one and 4 is
            // locked. After the last film of five, `current` is 6 and all five are claimed.
            const TileStatus status = order < current    ? TileStatus::Claimed
                                      : order == current ? TileStatus::Current
                                                         : TileStatus::Locked;
            tileWidgets[i]->SetTileData(*tiles[i], status, order == selected);
        }
        ShowStage();
        CarouselUpdateTween->Play();
    }

    void ShowStage() {
        // `selected` can lie behind the last film: with five tiles a value of 6 shows the picture
        // for a finished series and no chest.
        const bool isShown = selected <= std::ssize(tiles);
        bigChest->GetObject().SetActive(isShown);
        chestName->GetObject().GetParent()->SetActive(isShown);
        // The plate depends on `current` and not on `selected`, so it stays while the player looks
        // at a claimed or locked chest.
        playButton->GetObject().SetActive(current <= std::ssize(tiles));
        if (!isShown) {
            ShowPicture(allClaimedBackground, bigBackground);
            return detailText->SetTemplateText("!!AD_THEATER_ALL");
        }
        // Orders begin at 1 and the vector at 0, so film 1 is tiles[0]. This needs the tiles
        // sorted by their order, without gaps.
        const QelAdsTheaterData& tile = *tiles[selected - 1];
        ShowPicture(tile.BackgroundImage, bigBackground);
        ShowPicture(tile.ChestImage, bigChest);
        chestName->SetTemplateText(tile.ChestName);
        detailText->SetTemplateText(tile.DetailText);
    }

    void OnSelectTile(Ref<AdsTheaterVideoTile> tile) {
        selected = tile->order;
        UpdateUI();
    }

    // For whoever declines videos, there is nothing here.
    void OnPlayAdClicked() {
        // The outcome does not matter here, only what the age gate says afterwards. It is asked
        // after the attempt, because the question for consent is part of ShowRewardedVideo.
        const Completion ended(this, [this](Outcome) {
            if (!Neighbour<IAgeGate>().MayOfferAds()) Back();
        });
        Neighbour<IAdverts>().ShowRewardedVideo(Neighbour<IAdverts>().GetActiveTheaterPlacement(), ended);
    }

    void OnClickBag() {
        // If the reward is a bag token, the bag's own popup leads to the video. An empty token
        // starts the video directly.
        const std::string token = Neighbour<IAdverts>().GetRewardBagToken();
        token.empty() ? Neighbour<IAdverts>().ShowRewardedVideo(homePlacement)
                      : GrabBagPopup::ShowRewardedVideo(token, homePlacement);
    }

    void OnRewardsEarned(const VideoRewardMessage& message) {
        const QelAdsTheaterData* watched = QelAdsTheaterDataManager::Instance().FindTile(message.placement);
        // The event is raised for rewards of other placements too, and those do not concern the
        // series.
        if (!watched) return;
        std::vector<RewardEntry> rewards;
        for (const auto& [itemId, amount] : message.rewards) {
            // An item from which no reward can be made is left out, and the others are still
            // shown.
            if (auto reward = RewardEntry::TryMake(itemId, amount, {.obtainMethod = ObtainMethodType::AdReward}))
                rewards.push_back(std::move(*reward));
        }
        // The counters were updated before the event was raised, so this already finds the next
        // film. It comes before the check for rewards, because the series moves on even when there
        // is nothing to show.
        ShowNextFilm();
        if (rewards.empty()) return;
        UIManager::Instance()->QueuePush("frontEnd_starchest_details",
                                         ScreenInfo()
                                             .Add("GachaEventID", GetChestEvent(watched->Rarity))
                                             .Add("BackgroundUrl", watched->BackgroundImage)
                                             .Add("RewardEntriesList", rewards)
                                             .Add("AutoOpenChest", true),
                                         true);
    }

    static std::string GetChestEvent(int rarity) {
        constexpr std::string_view chests[] = {"WOOD", "IRON", "BRONZE", "SILVER", "GOLD"};
        // The rarities 1 to 5 stand for WOOD to GOLD, so 3 gives GACHAEVENT_BRONZE. Others, such
        // as 0 or 6, give GACHAEVENT_DROPCHEST and never reach the array.
        const bool isKnown = rarity >= 1 && rarity <= std::ssize(chests);
        return fmt::format("GACHAEVENT_{}", isKnown ? chests[rarity - 1] : "DROPCHEST");
    }

    std::vector<Ref<AdsTheaterVideoTile>> tileWidgets;
    Ref<Image> bigBackground, bigChest;
    Ref<Label> chestName, detailText;
    Ref<Button> playButton;
    Ref<SceneObject> bagButton;
    /// The time until the series begins anew, on a pill of its own.
    Ref<Countdown> seriesEnd;
    Ref<UITweenController> CarouselUpdateTween;

    std::vector<const QelAdsTheaterData*> tiles;
    /// The order of the film to watch next, which lies behind the last one when all have been watched.
    int current = 1;
    /// The order of the film whose chest is on the stage.
    int selected = 1;
};

ScreenInfo MakeAdTheaterSample() {
    MakeSamplePlayer();
    AdvertCounters& adverts = GRPlayerData::Current().Adverts;
    // Puts the sample in the middle of a running series, with films already watched and 20 hours
    // on the countdown.
    adverts.AdsTheaterLastWatchedIndex = 2;
    adverts.AdsTheaterExpirationTime = static_cast<uint32_t>(QZUtils::EpochTime() + 20 * 60 * 60);
    return {};
}

}  // namespace

COMPONENT(AdsTheaterVideoTile);
SCREEN("frontEnd_adTheater", AdTheaterController, MakeAdTheaterSample);
