// What plays can do in a fight. docs/plays.md lists it.

#include "battle/board/rules/flow/LookAhead.h"
#include "battle/board/rules/powers/CellSelection.h"
#include "battle/fight/controller/QuestShortcut.h"
#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/FightShow.h"
#include "battle/fight/hud/moves/MoveTray.h"
#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightDirector.h"
#include "engine/input/HitTest.h"
#include "engine/robot/Robot.h"
#include "profile/inventory/GRResourceData.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr float longestShow = 120;
constexpr float longestFight = 1800;

FightDirector* FindDirector() {
    const Ref<FightShow> show = FightShow::Instance();
    return show ? show->GetFight().get() : nullptr;
}

FightDirector& GetDirector() {
    if (!FindDirector()) Throw("There is no fight");
    return *FindDirector();
}

Robot::Check IsMyTurn(ScriptLine&) {
    return []() -> std::string {
        if (!FindDirector() || GetDirector().GetPrompt() != FightPrompt::Turn) return "it is not the player's turn";
        if (!FightShow::Instance()->AcceptsTaps()) return "the show has just been skipped";
        if (Neighbour<ITutorial>().IsRestrictingTaps()) return "a lesson covers the fight";
        return InputLock::IsLocked() || UIManager::Instance()->GetScreenCount() > 0 ? "input is locked or covered" : "";
    };
}
ROBOT_CONDITION("my-turn", IsMyTurn);

// Which warnings come depends on the opponents, and those on the dice.
void StartMatch(Robot& robot, ScriptLine& line) {
    const Robot::Check isMyTurn = IsMyTurn(line);
    ScriptLine warned(R"(reachable "Modal/text:Fight anyway")");
    const Robot::Check isWarned = Robot::ReadCondition(warned);
    robot.Play("tap Start");
    while (true) {
        robot.WaitFor([&] { return isWarned().empty() ? "" : isMyTurn(); }, longestShow);
        if (isMyTurn().empty()) return;
        robot.Play(R"(tap "Modal/text:Fight anyway")");
    }
}
ROBOT_COMMAND("start-match", StartMatch);

bool IsDecided() {
    return GetDirector().IsOver() || GetDirector().GetPrompt() == FightPrompt::Revival;
}

// fight QUEST [WRESTLER...]
void StartFight(Robot& robot, ScriptLine& line) {
    const std::string questId = line.TakeWord("a quest's id");
    robot.Play(fmt::format("server give Quest_{} 1", questId));
    std::vector<WrestlerPtr> team;
    while (!line.IsAtEnd()) {
        const std::string id = line.TakeWord("a wrestler's id");
        if (!GRResourceData::Current().GetWrestler(id)) robot.Play("server give " + id);
        team.push_back(GRResourceData::Current().GetWrestler(id));
    }
    QuestShortcut::Start(questId, team);
    robot.WaitFor([] { return FindDirector() ? "" : "the fight has not begun"; }, longestShow);
}
ROBOT_COMMAND("fight", StartFight);

/// Taps the largest group, or with -1 the smallest.
void TapGroup(Robot& robot, int preference = 1) {
    const std::vector<PossibleMove> groups = GetDirector().GetGame().GetPossibleMoves();
    const auto rate = [preference](const PossibleMove& group) { return preference * group.cells.GetCount(); };
    robot.Play("tap-cell " + PZGameGridCell::GetGridCellString(std::ranges::max(groups, {}, rate).from));
}

// tap-groups [COUNT] [smallest] [until CONDITION]
void TapGroups(Robot& robot, ScriptLine& line) {
    int count = line.HasNumberNext() ? static_cast<int>(line.TakeNumber("how many")) : std::numeric_limits<int>::max();
    const int preference = line.TakeIf("smallest") ? -1 : 1;
    const Robot::Check goal = line.TakeIf("until") ? Robot::ReadCondition(line) : nullptr;
    const Robot::Check isMyTurn = IsMyTurn(line);
    for (; count > 0; --count) {
        robot.RunFrame();
        robot.WaitFor([&] { return IsDecided() ? "" : isMyTurn(); }, longestShow);
        if (goal && goal().empty()) return;
        if (goal && IsDecided()) Throw("The fight is decided, and {}", goal());
        if (IsDecided()) return;
        TapGroup(robot, preference);
    }
}
ROBOT_COMMAND("tap-groups", TapGroups);

/// Taps the plate of a move that is ready, and then its card. Returns false if there is none.
bool UseReadyMove(Robot& robot) {
    const auto plates = MoveTray::Instance()->GetTiles();
    const auto plate = std::ranges::find_if(plates, [](const Ref<AbilityFillTileScript>& tile) {
        return tile && tile->CanBeUsed() && MoveTray::Instance()->CanUseMove(tile->GetSlot()) == true;
    });
    if (plate == plates.end()) return false;
    robot.Press(LocalToScreenPoint((*plate)->GetObject(), Vec3(0)).value());
    robot.Release();
    robot.Play("tap flyout/Use");
    return true;
}

void PickCells(Robot& robot) {
    robot.Play("wait reachable Confirm");
    const CellSelection& selection = *GetDirector().GetSelection();
    for (const CellIndex cell : selection.pickable) {
        if (selection.IsComplete()) break;
        // A second tap on a pick would take it back.
        if (selection.GetCells().Contains(cell)) continue;
        robot.Play(fmt::format("tap-cell {} now", PZGameGridCell::GetGridCellString(cell)));
    }
    robot.Play("tap Confirm");
}

// fight-on
void FightOn(Robot& robot, ScriptLine& line) {
    const Robot::Check isMyTurn = IsMyTurn(line);
    const auto isAiming = [] { return GetDirector().GetPrompt() == FightPrompt::Selection; };
    while (true) {
        robot.RunFrame();
        robot.WaitFor([&] { return IsDecided() || isAiming() ? "" : isMyTurn(); }, longestShow);
        if (IsDecided()) return;
        if (isAiming()) {
            PickCells(robot);
        } else if (!UseReadyMove(robot)) {
            TapGroup(robot);
        }
    }
}
ROBOT_COMMAND("fight-on", FightOn);

void LetComputerFight(Robot& robot, ScriptLine&) {
    GetDirector().SetAIvsAI(true);
    robot.WaitFor([] { return GetDirector().IsOver() ? "" : "the fight goes on"; }, longestFight);
}
ROBOT_COMMAND("auto-fight", LetComputerFight);

void Charge(PlayerState& player, AbilityState& move) {
    move.CurrentCooldown = 0;
    GetDirector().GetFight().meters.FillAbilityMeter(player, move, move.MaxFillAmount);
}

std::function<void(PlayerState&)> TakeChange(ScriptLine& line) {
    if (line.TakeIf("health")) {
        return [health = static_cast<int>(line.TakeNumber("the health"))](PlayerState& player) {
            player.HP = health;
            player.MaxHP = std::max(player.MaxHP, health);
        };
    }
    if (line.TakeIf("move")) {
        const AbilityData* form = AbilityItem(line.TakeWord("a move's id")).Form;
        if (!form) Throw("There is no such move");
        return [form](PlayerState& player) {
            AbilityState& move = player.AbilitySet.at(0).value();
            move.Item.Form = form;
            move.UpdateMaxFillAmount(player.GetBuffs());
            Charge(player, move);
        };
    }
    if (!line.TakeIf("charged")) Throw("Say what to change: health AMOUNT, move ID or charged");
    return [](PlayerState& player) {
        for (std::optional<AbilityState>& move : player.AbilitySet) {
            if (move) Charge(player, *move);
        }
    };
}

// rig mine|theirs [PLACE] health AMOUNT | move ID | charged
void Rig(Robot&, ScriptLine& line) {
    const bool isMine = line.TakeIf("mine");
    if (!isMine && !line.TakeIf("theirs")) Throw("Say whose team: mine or theirs");
    const int place = line.HasNumberNext() ? static_cast<int>(line.TakeNumber("the place in the team")) : -1;
    const auto change = TakeChange(line);
    const TeamInfo& team = GetDirector().GetFight().state.teams.Get(isMine ? PlayerType::User : PlayerType::Opponent);
    for (const auto& player : team.players) {
        if (!player->Eliminated() && (place < 0 || player->teamIndex == place)) change(*player);
    }
    // No record tells the stage of this.
    BattleHudController::Instance()->Populate();
    MoveTray::Instance()->ShowWave();
    MoveTray::Instance()->ShowPrompt(GetDirector().GetPrompt());
}
ROBOT_COMMAND("rig", Rig);

}  // namespace
