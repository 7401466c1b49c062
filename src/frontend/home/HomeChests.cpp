#include "frontend/home/HomeChests.h"

#include "battle/board/tables/LevelSequenceData.h"
#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/home/MainMenuStackRoot.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/flights/ItemTravelManager.h"
#include "loot/rules/LevelChest.h"
#include "loot/rules/StarChest.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(ChestProgress);
COMPONENT(HomeChests);

namespace {

/// Of so many stars that were won, these have not gone into a chest yet.
int CountFreeStars(int won) {
    return std::max(won - GRResourceData::Current().GetCurrencyAmount(StarChest::spentStars), 0);
}

bool IsInTournament() {
    const GRPlayerData& player = GRPlayerData::Current();
    return player.currentLevel >= LevelDataManager::Instance().GetLevelCount() &&
           LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(player.GetLevelProgress());
}

/// Those that have come since the last key.
int CountTournamentStars() {
    return GRResourceData::Current().GetCurrencyAmount(LevelChest::tournamentStar) % LevelChest::GetStarsPerKey();
}

int CountLevelChestKeys() {
    return GRResourceData::Current().GetCurrencyAmount(MiscParams::LevelChestReward());
}

}  // namespace

void ChestProgress::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, chest, tipSpot, bar, progress, readyMark, collectingTween, readyTween);
}

bool ChestProgress::Show(int count, int goal, bool isReady) {
    const State state{count, goal, isReady};
    const bool wasReady = IsReady();
    const std::optional<State> before = std::exchange(shown, state);
    if (before == state) return false;

    progress->SetText(FillText(goal > 0 ? "{0}/{1}" : "{0}", {count, goal}));
    bar->SetFillAmount(count < goal ? static_cast<float>(count) / goal : 1);
    readyMark->SetActive(isReady);
    if (before && count > before->count) collectingTween->Play();
    if (isReady != wasReady) isReady ? readyTween->Play() : readyTween->StopAndReset();
    return isReady && !wasReady;
}

void HomeChests::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ticketStore, starChest, levelChest, tipConfig);
    ACTIONS(f, OnClickStarChest, OnClickLevelChest);
}

void HomeChests::OnFirstFrame() {
    ItemTravelManager::Instance()->TargetStar = starChest->chest;
    levelChest->GetObject().SetActive(!FeatureSwitches::SeparatedTicketStore());
    ticketStore->SetActive(FeatureSwitches::SeparatedTicketStore());
}

void HomeChests::OnLateFrame() {
    if (!MainMenuStackRoot::IsTop()) return;
    const int wonStars = TopMenuController::Instance()->gains->GetShownAmount(CurrencyGains::Stars);
    const int stars = CountFreeStars(wonStars) + demonstratedStars;
    const int needed = StarChest::GetPrice();
    if (starChest->Show(std::min(stars, needed), needed, stars >= needed))
        Neighbour<ITutorial>().DelayCheckTrigger(UIManager::mainMenuRootName, 0.25f);

    const bool takesStars = IsInTournament();
    const int goal = takesStars ? LevelChest::GetStarsPerKey() : LevelChest::GetLevelsPerKey();
    const int count = takesStars ? CountTournamentStars() : GRPlayerData::Current().LastLevel() % goal;
    const bool hasKey = CountLevelChestKeys() > 0;
    levelChest->Show(hasKey ? goal : count, goal, hasKey);
}

void HomeChests::DemonstrateStars() {
    if (!demonstration.IsActive()) demonstration = StartRoutine(FlyStars());
}

Routine HomeChests::FlyStars() {
    constexpr int starCount = 20;
    constexpr float secondsBetweenStars = 0.3f;
    constexpr float secondsToSeeThemAll = 2;
    const Hold takeBack([this] { demonstratedStars = 0; });
    for (int star = 0; star < starCount; ++star) {
        ItemTravelManager::Instance()->AddReward(RewardEntry("PresentationStarCurrency", 1));
        co_await Seconds(secondsBetweenStars);
        ++demonstratedStars;
    }
    co_await Seconds(secondsToSeeThemAll);
}

int HomeChests::GetNextChestLevel(int currentLevel) {
    return LevelChest::GetLevelsPerKey() * (currentLevel / LevelChest::GetLevelsPerKey() + 1);
}

void HomeChests::OnClickStarChest() {
    const int stars = CountFreeStars(GRPlayerData::Current().RankXP);
    const int needed = StarChest::GetPrice();
    if (stars < needed) return ShowTip(*starChest, FillText("!!TOOLTIP_STARCHEST", {needed - stars}));
    Open("GACHAEVENT_STARCHEST");
    Neighbour<ITutorial>().AdvanceTutorialState(UIManager::mainMenuRootName);
}

void HomeChests::OnClickLevelChest() {
    if (CountLevelChestKeys() > 0) return Open("GACHAEVENT_LEVELCHEST");
    if (IsInTournament())
        return ShowTip(*levelChest, FillText("!!TOOLTIP_LEVELCHEST_TOURNAMENT",
                                             {LevelChest::GetStarsPerKey() - CountTournamentStars()}));
    ShowTip(*levelChest, FillText("!!TOOLTIP_LEVELCHEST", {GetNextChestLevel(GRPlayerData::Current().currentLevel)}));
}

void HomeChests::ShowTip(ChestProgress& chest, std::string text) {
    UIToolTipController::Instance()->Show(*chest.tipSpot, tipConfig, std::move(text));
}

void HomeChests::Open(std::string_view gachaEventId) {
    GRResourceData::Current().TrackCurrentShardAmounts();
    UIManager::Instance()->QueuePush("frontEnd_starchest_details",
                                     ScreenInfo().Add("GachaEventID", gachaEventId).Add("AutoOpenChest", true));
}
