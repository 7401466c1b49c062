// What lessons do and ask of the front end, and how they branch.

#include "core/gates/FeatureGateManager.h"
#include "core/text/QelLocalization.h"
#include "engine/input/Things.h"
#include "engine/scene/World.h"
#include "engine/widgets/Button.h"
#include "frontend/loading/ScreenFades.h"
#include "frontend/navigation/BottomMenuController.h"
#include "profile/PlayerInfoScript.h"
#include "profile/RankupRewardNoticeNode.h"
#include "profile/save/Saved.h"
#include "services/platform/IAgeGate.h"
#include "social/names/PlayerName.h"
#include "tutorial/TutorialController.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "tutorial/rules/TutorialProgress.h"
#include "tutorial/tables/TutorialDataManager.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

TutorialController& Tutorial() {
    return *TutorialController::Instance();
}

void ShowFrontEndMenu(const TutorialArguments& arguments) {
    UIManager::Instance()->QueuePush(arguments.GetText());
}

void CloseFrontEndTopMenu(const TutorialArguments&) {
    if (const Ref<UIScreen> top = UIManager::Instance()->TopScreen()) top->CloseScreen();
}

/// Hides the top screen until the lesson is over, or `HideBackStage` brings it back.
void ShowBackStage(const TutorialArguments&) {
    UIManager::Instance()->DisplayCurrentScreen(false);
    Tutorial().HoldForLesson("screen", Hold([] { UIManager::Instance()->DisplayCurrentScreen(true); }));
}

void HideBackStage(const TutorialArguments&) {
    Tutorial().ReleaseForLesson("screen");
}

void OpenRankupPopup(const TutorialArguments& arguments) {
    const int rank = arguments.GetInt(0);
    RankupRewardNoticeNode::CreateRankupRewardNotice(rank - 1, rank, rank);
}

void CloseRankupPopup(const TutorialArguments&) {
    if (const Ref<UIScreen> popup = UIManager::Instance()->GetScreen("all_player_levelup")) popup->CloseScreen();
}

void DisplayAgeGate(const TutorialArguments&) {
    Neighbour<IAgeGate>().ShowAgeGatePopup(false);
}

void ForceTapButton(const TutorialArguments& arguments) {
    using enum ITutorialPanel::HandAnimationType;
    Tutorial().ForceTapButton(arguments.GetString(0), arguments.GetEnum(1, Classic));
}

void DragTo(const TutorialArguments& arguments) {
    Tutorial().ShowDragTo(arguments.GetText());
}

void SetTapObjectOffset(const TutorialArguments& arguments) {
    Tutorial().SetTapObjectOffset({arguments.GetFloat(0), arguments.GetFloat(1)});
}

/// In seconds of game time.
void AdvanceTutorial(const TutorialArguments& arguments) {
    const double end = World::GetClock().GetTime() + arguments.GetFloat(0);
    if (arguments.GetFloat(0) <= 0) return Tutorial().AdvanceTutorialState();
    Tutorial().AdvanceWhen([end] { return World::GetClock().GetTime() >= end; });
}

void ResetModule(const TutorialArguments& arguments) {
    for (int i = 0; i < arguments.GetCount(); ++i) Tutorial().GetRunner().ResetBlock(arguments.GetString(i));
}

void JumpIfGateIsActive(const TutorialArguments& arguments) {
    const TutorialState* state = TutorialDataManager::Instance().GetData(arguments.GetString(1), AllowNull);
    if (state && FeatureGateManager::IsFeatureActive(arguments.GetString(0)))
        Tutorial().GetRunner().SetNextState(*state);
}

/// The condition is written like one that starts a lesson: "[InventoryAmount:HardCurrency]".
bool Holds(const std::string& condition) {
    return TutorialModuleData::CheckTrigger(TutorialModuleData::TriggerCondition::Parse(condition));
}

/// "condition,key": ends the step with a tool tip unless the condition holds.
void CheckCondition(const TutorialArguments& arguments) {
    if (arguments.GetCount() < 2 || Holds(arguments.GetString(0))) return;
    Neighbour<ITutorialPanel>().ShowToolTip({}, QelLocalization::Get(arguments.GetString(1)));
    Tutorial().AdvanceTutorialState();
}

/// "condition,lesson,lesson": goes on with the first if the condition holds, and else with the second.
void CheckConditionSwitch(const TutorialArguments& arguments) {
    TutorialRunner& runner = Tutorial().GetRunner();
    const std::string blockId = arguments.GetString(Holds(arguments.GetString(0)) ? 1 : 2);
    if (const TutorialBlock* block = runner.GetBlockForCurrentPlayerLocation(blockId))
        runner.SetNextState(block->StartState());
}

/// Asks a player without a name for one, and advances once he has it.
void ShowNameEntry(const TutorialArguments&) {
    PlayerName::Require({});
    Tutorial().AdvanceWhen([] { return !GRPlayerData::Current().MultiplayerPlayerName.empty(); });
}

void AdvanceIfPlayerNameSet(const TutorialArguments&) {
    if (!GRPlayerData::Current().MultiplayerPlayerName.empty()) Tutorial().AdvanceTutorialState();
}

/// Whether a step has offered notifications. One that is skipped runs its exit actions too, and they must not switch on
/// what the player was not asked about.
struct NotificationOffer {
    bool wasMade = false;
};

void EnableNotifications(const TutorialArguments&) {
    bool& isEnabled = GRPlayerData::Current().Settings.LocalNotificationsEnabled;
    if (WorldService<NotificationOffer>().wasMade && !std::exchange(isEnabled, true)) PlayerInfoScript::SaveGR();
}

void HideArrows(const TutorialArguments&) {
    Neighbour<ITutorialPanel>().HideArrows();
}

/// Only what the hands and arrows point at can be tapped until the step ends.
void LockButtonInput(const TutorialArguments&) {
    const auto pointedAt =
        std::make_shared<TutorialTargets>([] { return Neighbour<ITutorialPanel>().GetPointedThings(); });
    const TutorialState* step = Tutorial().GetRunner().GetCurrent();
    if (!step || Tutorial().IsRestrictingTaps() || (step->Targets.empty() && pointedAt->Get().empty())) return;
    Tutorial().HoldForStep(Neighbour<ITutorialPanel>().Restrict(pointedAt, nullptr));
}

/// An arrow points at a thing that the step is not about, as soon as it is there.
void ShowArrowOnBuff(const TutorialArguments& arguments) {
    const auto thing = std::make_shared<TutorialTargets>(std::vector{arguments.GetText()});
    const ITutorialPanel::PointerLook look{.pointer = ITutorialPanel::Pointer::Arrow};
    Tutorial().HoldForStep(Neighbour<ITutorialPanel>().PointAt(thing, look, [] {}));
}

void HideResourceTip(const TutorialArguments&) {
    PlayerInfoScript::SaveGR();
}

/// These two are steps: between them, the player can only watch.
void BeginWatching(const TutorialArguments&) {
    Tutorial().HoldForLesson("input", Hold([lock = std::make_shared<InputLock::Hold>()] {}));
}

void EndWatching(const TutorialArguments&) {
    Tutorial().ReleaseForLesson("input");
}

/// Lessons may name these actions, but nothing in this game depends on them.
void DoNothing(const TutorialArguments&) {}

const TutorialActions idleActions{
    {"CenteringMapNode", DoNothing},       {"DelayUIManager", DoNothing},
    {"DisableBanner", DoNothing},          {"DisableGemMultiplier", DoNothing},
    {"DisableOppAbility", DoNothing},      {"DisableUsrAbility", DoNothing},
    {"HideBattleCharacter", DoNothing},    {"HideTeamScreenCharacters", DoNothing},
    {"LoadGameboard", DoNothing},          {"OppTurnOrder", DoNothing},
    {"SetAbilityTargetCoords", DoNothing}, {"SetGemMultiplier", DoNothing},
    {"SetGemValuePer", DoNothing},         {"StartingTeam", DoNothing},
    {"UpdateTextOnHighlight", DoNothing},  {"UsrTurnOrder", DoNothing},
};

const TutorialActions flowActions{
    {"HideArrows", HideArrows},
    {"LockButtonInput", LockButtonInput},
    {"ShowArrowOnBuff", ShowArrowOnBuff},
    {"HideResourceTip", HideResourceTip},
    {"shooting_start", BeginWatching},
    {"shooting_lessonheader", EndWatching},
    {"ShowFrontEndMenu", ShowFrontEndMenu},
    {"CloseFrontEndTopMenu", CloseFrontEndTopMenu},
    {"ShowBackStage", ShowBackStage},
    {"HideBackStage", HideBackStage},
    {"OpenRankupPopup", OpenRankupPopup},
    {"CloseRankupPopup", CloseRankupPopup},
    {"DisplayAgeGate", DisplayAgeGate},
    {"ForceTapButton", ForceTapButton},
    {"ForceTapButtonWithSpawnWait", ForceTapButton},
    {"DragTo", DragTo},
    {"SetTapObjectOffset", SetTapObjectOffset},
    {"AdvanceTutorial", AdvanceTutorial},
    {"ResetModule", ResetModule},
    {"JumpIfGateIsActive", JumpIfGateIsActive},
    {"CheckCondition", CheckCondition},
    {"CheckConditionSwitch", CheckConditionSwitch},
    {"ShowNameEntry", ShowNameEntry},
    {"AdvanceIfPlayerNameSet", AdvanceIfPlayerNameSet},
    {"EnableNotifications", EnableNotifications},
};

/// The screen or the open tab of that name is on top. With a second "true", no screen may be on its way.
bool IsFrontEndMenuActive(const TutorialArguments& arguments) {
    const Ref<UIManager> screens = UIManager::Instance();
    const Ref<UIScreen> top = screens->TopScreen();
    const std::string name = arguments.GetString(0);
    if (arguments.GetBool(1) && !screens->IsScreenTransitionIdle()) return false;
    if (!top) return name.empty();
    const Ref<UITabManager> tabs = top->GetComponentInChildren<UITabManager>();
    return top->GetTemplateShortName() == name || (tabs && tabs->GetActiveTabTemplateName() == name);
}

bool IsFrontEndMenuNotActive(const TutorialArguments& arguments) {
    return !IsFrontEndMenuActive(arguments);
}

bool IsMenuReady(const TutorialArguments& arguments) {
    const Ref<BottomMenuController> menus = BottomMenuController::Instance();
    return menus && menus->IsMenuReady(arguments.GetEnum(0, MenuType::None));
}

bool IsButtonActive(const TutorialArguments& arguments) {
    const auto isButton = [](const Ref<SceneObject>& thing) { return thing->GetComponent<Button>() != nullptr; };
    return std::ranges::any_of(FindThings(arguments.GetText()), isButton);
}

bool IsButtonNotActive(const TutorialArguments& arguments) {
    return !IsButtonActive(arguments);
}

bool LookupFailure(const TutorialArguments& arguments) {
    return TutorialTargets({arguments.GetText()}).Get().empty();
}

bool ScreenFadeWait(const TutorialArguments&) {
    const Ref<ScreenFadeController> fade = ScreenFadeController::Instance();
    return !fade || !fade->IsAnimationActive();
}

bool IsRecruitPresentationStart(const TutorialArguments&) {
    return UIManager::Instance()->IsOpen("frontEnd_evoSequence");
}

bool IsRecruitPresentationEnd(const TutorialArguments& arguments) {
    return !IsRecruitPresentationStart(arguments);
}

bool IsBlockIncomplete(const TutorialArguments& arguments) {
    const std::string& blockId = arguments.GetText();
    return TutorialDataManager::Instance().HasBlock(blockId) && !Saved<TutorialProgress>().IsDone(blockId);
}

bool IsPlayerNameSet(const TutorialArguments&) {
    return !GRPlayerData::Current().MultiplayerPlayerName.empty();
}

/// The step that offers notifications is not needed. Other platforms than these ask the player themselves.
bool CancelNotificationTutorial(const TutorialArguments& platform) {
    const bool isOurs = platform.GetText() == "Android" || platform.GetText() == "EdgeCase";
    if (!isOurs || GRPlayerData::Current().Settings.LocalNotificationsEnabled) return true;
    WorldService<NotificationOffer>().wasMade = true;
    return false;
}

/// Lessons may name these conditions and triggers, but none of them holds a lesson back.
bool Always(const TutorialArguments&) {
    return true;
}

bool Never(const TutorialArguments&) {
    return false;
}

const TutorialConditions flowConditions{
    {"IsEventInfoReady", Never},
    {"IsFinisherSelected", Always},
    {"IsNonFinisherAbilityReady", Always},
    {"IsPlayerTeamSet", Always},
    {"IsFrontEndMenuActive", IsFrontEndMenuActive},
    {"IsFrontEndMenuNotActive", IsFrontEndMenuNotActive},
    {"IsMenuReady", IsMenuReady},
    {"IsButtonActive", IsButtonActive},
    {"IsButtonNotActive", IsButtonNotActive},
    {"LookupFailure", LookupFailure},
    {"ScreenFadeWait", ScreenFadeWait},
    {"IsRecruitPresentationStart", IsRecruitPresentationStart},
    {"IsRecruitPresentationEnd", IsRecruitPresentationEnd},
    {"PresentationNotWaitingForAdvance", IsRecruitPresentationEnd},
    {"IsBlockIncomplete", IsBlockIncomplete},
    {"IsPlayerNameSet", IsPlayerNameSet},
    {"CancelNotificationTutorial", CancelNotificationTutorial},
};

/// Whether the first-time experience is over must be as the argument says.
bool IsFTUEComplete(const TutorialArguments& arguments) {
    return Tutorial().IsFTUEComplete() == arguments.GetBool(0);
}

bool TutorialComplete(const TutorialArguments& arguments) {
    return Tutorial().IsDefaultBlockCompleted(arguments.GetString(0));
}

/// "PowerPieces,3": the player has done that so often. `PlayerTrackers` keeps the counts.
bool Experienced(const TutorialArguments& arguments) {
    const PlayerTrackers& trackers = GRPlayerData::Current().Trackers;
    return trackers.GetAccumulatedExperience(arguments.GetString(0)) >= arguments.GetInt(1, 1);
}

const TutorialTriggers flowTriggers{
    {"Experienced", Experienced}, {"IsFTUEComplete", IsFTUEComplete}, {"TutorialComplete", TutorialComplete},
    {"SessionCount", Always},     {"MissionUnlocked", Always},        {"ButtonActive", IsButtonActive},
};

}  // namespace
