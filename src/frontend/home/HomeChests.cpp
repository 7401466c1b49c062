#include "frontend/home/HomeChests.h"

#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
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

int CountLevelChestKeys() {
    return GRResourceData::Current().GetCurrencyAmount(MiscParams::LevelChestReward());
}

}  // namespace

void ChestProgress::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, chest, tipSpot, bar, progress, readyMark, keptMark, keptCount, collectingTween, readyTween);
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

void ChestProgress::ShowKept(int count) {
    if (std::exchange(shownKept, count) == count) return;
    keptMark->SetActive(count > 0);
    keptCount->SetText(FillText("×{0}", {count}));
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
    const int needed = GetStarsNeeded();
    const int reach = GetLevelsPerChest();
    GRPlayerData& player = GRPlayerData::Current();
    const int levels = player.LastLevel() % reach;
    const int keys = CountLevelChestKeys();
    if (canOpen) {
        if (starChest->Show(std::min(stars, needed), needed, stars >= needed))
            Neighbour<ITutorial>().DelayCheckTrigger(UIManager::mainMenuRootName, 0.25f);
        levelChest->Show(keys > 0 ? reach : levels, reach, keys > 0);
    } else {
        starChest->Show(stars % needed, needed, false);
        starChest->ShowKept(stars / needed);
        levelChest->Show(levels, reach, false);
        // A key that the last levels have brought is counted when the bar starts over.
        levelChest->ShowKept(keys - (player.currentLevel / reach - player.LastLevel() / reach));
    }
}

int HomeChests::GetNextChestLevel(int currentLevel) {
    return GetLevelsPerChest() * (currentLevel / GetLevelsPerChest() + 1);
}

void HomeChests::OnClickStarChest() {
    const int stars = GRPlayerData::Current().RankXP;
    const int needed = GetStarsNeeded();
    if (!canOpen || stars < needed)
        return ShowTip(*starChest, FillText("!!TOOLTIP_STARCHEST", {needed - stars % needed}));
    Open("GACHAEVENT_STARCHEST");
    Neighbour<ITutorial>().AdvanceTutorialState(UIManager::mainMenuRootName);
}

void HomeChests::OnClickLevelChest() {
    if (canOpen && CountLevelChestKeys() > 0) return Open("GACHAEVENT_LEVELCHEST");
    ShowTip(*levelChest, FillText("!!TOOLTIP_LEVELCHEST", {GetNextChestLevel(GRPlayerData::Current().currentLevel)}));
}

void HomeChests::ShowTip(ChestProgress& chest, std::string text) {
    if (!canOpen) text += "\n" + QelLocalization::Get("!!TOOLTIP_CHESTS_KEPT");
    UIToolTipController::Instance()->Show(*chest.tipSpot, tipConfig, std::move(text));
}

void HomeChests::Open(std::string_view gachaEventId) {
    GRResourceData::Current().TrackCurrentShardAmounts();
    MenuScreens::Open(chestScreen, ScreenInfo().Add("GachaEventID", gachaEventId).Add("AutoOpenChest", true));
}
