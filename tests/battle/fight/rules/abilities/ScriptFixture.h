#pragma once

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/abilities/MoveRunner.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "support/BoardFixture.h"
#include "support/DemoTables.h"

class BoostData;

/// A fight without turns on a drawn board, in which the user's wrestler runs one script after another. Both wrestlers
/// have 1000 of 2000 health and one yellow move charged 3 of 6.
class ScriptFixture : public BoardFixture {
protected:
    /// R R G B     A2 has the user's Multiplier 2, B2 his Countdown 3,
    /// G B Y R     C2 the opponent's Countdown 3, and D2 the opponent's Heal 5.
    /// B Y K G     Nothing spawns.
    /// Y K P B
    void StartFight(int aiLevel = 0);

    /// "Heal 5 Red/Blue": a script's name and its values. A value without "/" fills both columns, and "-" neither.
    const AbilityState& MakeMove(std::string_view line);
    /// Runs until the routine ends or waits for the player.
    void Run(Routine routine);
    /// Runs the script, picks these cells if it asks for any, and confirms.
    void RunScript(std::string_view line, std::string_view picks = "");
    void Continue();
    /// Everything that has changed since the last snapshot, such as "A1 gone;B2 Red;them -40;". A piece is named by the
    /// cell in which it began.
    std::string DescribeChanges() const;
    void TakeSnapshot();

    PlayerState& Me() const { return fight->GetActive(PlayerType::User); }
    PlayerState& Them() const { return fight->GetActive(PlayerType::Opponent); }
    void OnBlockDestroyed(const PZGameBlock& block, const Hit&) override { runner->OnBlockDestroyed(block); }

    const DemoTables tables;
    std::shared_ptr<Fight> fight;
    std::unique_ptr<MoveRunner> runner;
    RoutineHandle running;
    /// The boosts of the user's side in the next fight.
    std::vector<const BoostData*> boosts;

private:
    std::map<std::string, std::string> DescribeFight() const;

    TriggerScriptData row;
    AbilityData form;
    std::optional<AbilityState> move;
    std::map<std::string, BlockSerial> pieces;
    std::map<std::string, std::string> snapshot;
    Clock clock;
    Scheduler scheduler{clock};
};
