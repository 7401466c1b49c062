#include "frontend/home/HomeChests.h"

#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/home/MainMenuStackRoot.h"
#include "frontend/home/TicketStoreButton.h"
#include "frontend/navigation/MenuScreens.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/flights/ItemTravelManager.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(ChestProgress);
COMPONENT(HomeChests);

namespace {

constexpr std::string_view chestScreen = "frontEnd_starchest_details";

int GetStarsNeeded() {
    return std::max(MiscParams::StarChestOpenCount(), 1);
}

int GetLevelsPerChest() {
    return std::max(MiscParams::LevelChestReach(), 1);
}

bool HoldsLevelChestKey() {
    return GRResourceData::Current().GetCurrencyAmount(MiscParams::LevelChestReward()) > 0;
}

}  // namespace

void ChestProgress::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, chest, bar, progress, readyMark, collectingTween, readyTween);
}

bool ChestProgress::Show(int count, int goal, bool isReady) {
    const State state{count, goal, isReady};
    const bool wasReady = IsReady();
    const std::optional<State> before = std::exchange(shown, state);
    if (before == state) return false;

    progress->SetText(FillText(goal > 0 ? "{0} / {1}" : "{0}", {count, goal}));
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
    canOpen = MenuScreens::Exists(chestScreen);
    ItemTravelManager::Instance()->TargetStar = starChest->chest;
    levelChest->GetObject().SetActive(!FeatureSwitches::SeparatedTicketStore());
    ticketStore->GetObject().SetActive(FeatureSwitches::SeparatedTicketStore());
}

void HomeChests::OnLateFrame() {
    if (!MainMenuStackRoot::IsTop()) return;
    const int stars = TopMenuController::Instance()->gains->GetShownAmount(CurrencyGains::Stars);
    if (starChest->Show(std::min(stars, GetStarsNeeded()), GetStarsNeeded(), canOpen && stars >= GetStarsNeeded()))
        Neighbour<ITutorial>().DelayCheckTrigger(UIManager::mainMenuRootName, 0.25f);

    const int reach = GetLevelsPerChest();
    const bool hasKey = HoldsLevelChestKey();
    levelChest->Show(hasKey ? reach : GRPlayerData::Current().LastLevel() % reach, reach, canOpen && hasKey);
}

int HomeChests::GetNextChestLevel(int currentLevel) {
    return GetLevelsPerChest() * (currentLevel / GetLevelsPerChest() + 1);
}

void HomeChests::OnClickStarChest() {
    const int missing = GetStarsNeeded() - GRPlayerData::Current().RankXP;
    if (missing > 0)
        return UIToolTipController::Instance()->Show(*starChest->chest, tipConfig,
                                                     FillText("!!TOOLTIP_STARCHEST", {missing}));
    Open("GACHAEVENT_STARCHEST");
    Neighbour<ITutorial>().AdvanceTutorialState(UIManager::mainMenuRootName);
}

void HomeChests::OnClickLevelChest() {
    if (HoldsLevelChestKey()) return Open("GACHAEVENT_LEVELCHEST");
    const int level = GetNextChestLevel(GRPlayerData::Current().currentLevel);
    UIToolTipController::Instance()->Show(*levelChest->chest, tipConfig, FillText("!!TOOLTIP_LEVELCHEST", {level}));
}

void HomeChests::Open(std::string_view gachaEventId) {
    GRResourceData::Current().TrackCurrentShardAmounts();
    MenuScreens::Open(chestScreen, ScreenInfo().Add("GachaEventID", gachaEventId).Add("AutoOpenChest", true));
}
