/*
 * Builds fights with charged moves and a stocked case, for a robot script or for a caller that
 * needs a director without a screen. Both ways share MakePackedSetup and ChargeMoves, but the
 * script charges a fight that the open sample has started, while MakeSampleFight charges first and
 * then runs it.
 */
#include "battle/fight/hud/moves/SampleFight.h"

#include "battle/fight/hud/FightSample.h"
#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightDirector.h"
#include "engine/robot/Robot.h"
#include "engine/scene/LiveComponents.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/SamplePlayer.h"

namespace {

FightSetup MakePackedSetup(std::string_view teams) {
    FightSetup setup = FightSample::MakeSetup(teams, 1);
    const ConsumableDataManager& rows = ConsumableDataManager::Instance();
    setup.consumables = {{rows.GetData("Consumable_Multiply"), 3}, {rows.GetData("Consumable_Kickout"), 1}};
    return setup;
}

/// Everybody's first two moves are full, and the others half.
void ChargeMoves(FightDirector& fight) {
    for (PlayerState* player : fight.GetFight().state.teams.AllPlayers) {
        for (std::optional<AbilityState>& move : player->AbilitySet) {
            // With a maximum of 10, slots 0 and 1 get 10 and later slots get 5; empty slots are
            // passed over.
            if (move) move->FillAbilityMeter(move->MaxFillAmount / (move->Index < 2 ? 1 : 2));
        }
    }
}

void StartChargedFight(Robot& robot, ScriptLine& line) {
    const Ref<FightSample> sample = FindFirst<FightSample>();
    // The command cannot open the screen itself, so the script has to do that first.
    if (!sample) Throw("The screen battle_fight_sample is not open");
    ChargeMoves(sample->Start(MakePackedSetup(line.TakeWord("the teams"))));
    robot.RunFrame();
}
ROBOT_COMMAND("charged-fight", StartChargedFight);

}  // namespace

std::shared_ptr<FightDirector> MakeSampleFight() {
    MakeSamplePlayer();
    const auto fight = std::make_shared<FightDirector>(MakePackedSetup("mothwing,oma,comet/lobster,yeti,phantom"));
    // Charging precedes Start, so the full meters are there from the first step of the run.
    ChargeMoves(*fight);
    fight->Start();
    fight->RunToEnd();
    return fight;
}
