// What lessons do with the wrestlers of a fight. In a level they find none.

#include "battle/fight/controller/FightController.h"
#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/FightShow.h"
#include "battle/fight/hud/moves/MoveTray.h"
#include "battle/fight/hud/sides/HeroPortraitScript.h"
#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/rules/LevelRun.h"
#include "core/util/PlayerType.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "tutorial/TutorialController.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

FightDirector* FindFight() {
    const Ref<FightController> controller = FightController::Instance();
    return controller ? controller->GetFight().get() : nullptr;
}

/// A first fight in which the player cannot lose. Its board brings these colours, and picks these cells where chance
/// would.
struct ScriptedFight {
    std::string_view step;
    std::string_view gems;
    std::vector<CellIndex> picks;
};

const std::vector<ScriptedFight>& GetScriptedFights() {
    static const std::vector<CellIndex> picks{CellAt(1, 0), CellAt(3, 0), CellAt(2, 3), CellAt(3, 1)};
    static const std::vector<ScriptedFight> fights{
        {"Fight1_SetupBoard", "GYBYGYPBBRPRYPGPPRGRRBBGYBYPYRPBRRBRYPRRRRPRPRGYR", picks},
        {"Fight2_SetupBoard", "RYBGYGPGPBYRRPRBGPRGPYYBYBGYGGPGGPYRBGYRGGPGPGGY", {}},
        {"Fight3_SetupBoard", "GYBYBYPBBRPBYYGPPRBBGBBRBGRGBRPBYGBGPYBYYRRRRRRYR", picks},
        {"Fight4_SetupBoard", "GYBYGYPBBRPYGYGPPRGGBPRRBGRBGRPBYGBRPYBYYRRRRRRYR", {}},
        {"Fight5_SetupBoard", "", {}},
    };
    return fights;
}

GemType GetGemOfLetter(char letter) {
    switch (letter) {
    case 'R': return GemType::Red;
    case 'B': return GemType::Blue;
    case 'G': return GemType::Green;
    case 'Y': return GemType::Yellow;
    default: return GemType::Purple;
    }
}

void SetUpBoard(const TutorialArguments& step) {
    FightDirector* fight = FindFight();
    const auto scripted = std::ranges::find(GetScriptedFights(), step.GetText(), &ScriptedFight::step);
    if (!fight || scripted == GetScriptedFights().end()) return;
    for (const auto& player : fight->GetFight().state.teams.Get(PlayerType::User).players) player->cantLose = true;
    BoardScript& script = fight->GetGame().GetScript();
    for (const char letter : scripted->gems) script.QueueSpawnedGemType(GetGemOfLetter(letter));
    for (const CellIndex cell : scripted->picks) script.QueueForcePickGridCell(cell);
}

void ChargeAllPlayerAbility(const TutorialArguments&) {
    FightDirector* fight = FindFight();
    if (!fight) return;
    PlayerState& player = *fight->GetState().teams.AllPlayers.at(0);
    for (std::optional<AbilityState>& move : player.AbilitySet) {
        if (move) fight->GetFight().meters.FillAbilityMeter(player, *move, move->MaxFillAmount);
    }
    MoveTray::Instance()->ShowPrompt(fight->GetPrompt());
}

/// "user,0,true": whether the first wrestler of a side keeps his last bit of health.
void SetCantLose(const TutorialArguments& arguments) {
    FightDirector* fight = FindFight();
    const PlayerType side =
        EqualsIgnoringCase(arguments.GetString(0), "user") ? PlayerType::User : PlayerType::Opponent;
    if (fight) fight->GetState().teams.Get(side).players.at(0)->cantLose = arguments.GetBool(2);
}

/// The step that shows the finisher begins once this one is over.
void UseFinisherNext(const TutorialArguments&) {
    TutorialController& tutorial = *TutorialController::Instance();
    tutorial.CallLater(0, [&tutorial] { tutorial.StartTutorialIfPrevStateComplete("Fight4_UseFinisher"); });
}

void Exit(const TutorialArguments&) {
    SceneFlowManager::ClearDeepLinkLocation();
    SceneFlowManager::Instance()->LoadFrontEndScene();
}

const TutorialActions fightActions{
    {"ChargeAllPlayerAbility", ChargeAllPlayerAbility},
    {"SetCantLose", SetCantLose},
    {"Fight4_PlayerTurn3Exit", UseFinisherNext},
    {"Fight4_PlayerTurn4Exit", UseFinisherNext},
    {"Exit", Exit},
    {"Fight1_SetupBoard", SetUpBoard},
    {"Fight2_SetupBoard", SetUpBoard},
    {"Fight3_SetupBoard", SetUpBoard},
    {"Fight4_SetupBoard", SetUpBoard},
    {"Fight5_SetupBoard", SetUpBoard},
};

bool IsOfGroup(const WrestlerItem* wrestler, const std::string& groupId) {
    return groupId.empty() || (wrestler && wrestler->Form->SSGroupID == groupId);
}

/// The wrestler in the ring can use a move, or the power of the level's wrestler is full. The second argument may name
/// the wrestler.
bool AbilityReady(const TutorialArguments& arguments) {
    const std::string groupId = arguments.GetString(1);
    if (const FightDirector* fight = FindFight()) {
        const PlayerState& player = fight->GetActive(PlayerType::User);
        return fight->GetPrompt() == FightPrompt::Turn && !player.GetUseableAbilitySlots().empty() &&
               IsOfGroup(player.Wrestler.get(), groupId);
    }
    const Ref<GRGame> level = GRGame::Instance();
    return level && level->HasLevel() && level->GetRun().power.state.IsCharged() &&
           IsOfGroup(level->GetWrestler(), groupId);
}

bool HasPassive(int longestCooldown) {
    const FightDirector* fight = FindFight();
    if (!fight) return false;
    const auto isReady = [=](const AbilityState& move) { return move.CurrentCooldown <= longestCooldown; };
    return std::ranges::any_of(fight->GetActive(PlayerType::User).PassiveAbilitySet, isReady);
}

bool PassiveAbilityReady(const TutorialArguments& arguments) {
    return HasPassive(arguments.GetInt(1));
}

bool PassiveAbilityTurnCount(const TutorialArguments& arguments) {
    return HasPassive(arguments.GetInt(0, 5));
}

bool AbilityTurnCount(const TutorialArguments&) {
    const FightDirector* fight = FindFight();
    return fight && !fight->GetActive(PlayerType::User).AbilitySet.empty();
}

/// A move of that side is being shown.
bool IsMoveShown(const TutorialArguments& arguments, bool isPassive) {
    const Ref<FightShow> show = FightShow::Instance();
    const MoveRecord* shown = show ? show->GetShownMove() : nullptr;
    return shown && shown->owner->Type == arguments.GetEnum(0, PlayerType::User) &&
           shown->move->Item.isPassive == isPassive;
}

bool AbilityActivated(const TutorialArguments& arguments) {
    return IsMoveShown(arguments, false);
}

bool PassiveAbilityActivated(const TutorialArguments& arguments) {
    return IsMoveShown(arguments, true);
}

const TutorialTriggers fightTriggers{
    {"AbilityReady", AbilityReady},
    {"AbilityActivated", AbilityActivated},
    {"PassiveAbilityActivated", PassiveAbilityActivated},
    {"PassiveAbilityReady", PassiveAbilityReady},
    {"PassiveAbilityTurnCount", PassiveAbilityTurnCount},
    {"AbilityTurnCount", AbilityTurnCount},
};

TutorialTargets::Things FindReadyPortrait(std::string_view) {
    const FightDirector* fight = FindFight();
    if (!fight) return {};
    const PlayerState& player = fight->GetActive(PlayerType::User);
    const Ref<HeroPortraitScript> portrait = BattleHudController::Instance()->GetHeroPortrait(player);
    const bool isReady = portrait && !player.GetUseableAbilitySlots().empty();
    return isReady ? TutorialTargets::Things{portrait->GetObject()} : TutorialTargets::Things();
}

/// The plate of the player's first move that is charged.
TutorialTargets::Things FindReadyMove(std::string_view) {
    const FightDirector* fight = FindFight();
    if (!fight || fight->GetPrompt() != FightPrompt::Turn) return {};
    const PlayerState& player = fight->GetActive(PlayerType::User);
    const std::vector<int> slots = player.GetUseableAbilitySlots();
    const Ref<AbilityFillTileScript> plate =
        slots.empty() ? nullptr : MoveTray::Instance()->GetAbilityTile({player.allPlayersIndex, slots.front()});
    return plate ? TutorialTargets::Things{plate->GetObject()} : TutorialTargets::Things();
}

const TutorialTargetKeywords fightTargets{
    {"find_ready_to_use_ability", FindReadyPortrait},
    {"ready_move", FindReadyMove},
};

}  // namespace
