/*
 * Runs a hundred made-up fights with random moves, passives, consumables and commands to find any
 * that hang or break their records. One BoardRandom, reseeded per fight, supplies both the make-up
 * and the presses, so a failing seed can be played again. An Auditor stands in for the screen and
 * answers late, while the loop advances the board, updates the fight and presses something in each
 * frame. Any logged error fails the test too.
 */
#include <fmt/core.h>

#include "battle/fight/rules/Auditor.h"
#include "battle/fight/rules/RingTest.h"
#include "battle/fight/rules/abilities/scripts/AbilityTriggerScript.h"
#include "inventory/tables/ConsumableData.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/LogCapture.h"

namespace {

/// Gives the wrestlers moves and passives that no designer would, made of any scripts with any values, and lets a
/// player press whatever there is. Countdowns and traps run any of the demo's rows.
class RandomCommandsTest : public RingTest {
protected:
    RandomCommandsTest() {
        for (const auto family : {AbilityTriggerScript::GetCombatScripts(), AbilityTriggerScript::GetMeterScripts(),
                                  AbilityTriggerScript::GetBoardScripts()}) {
            // Addresses are kept, so the scripts must outlive the loop's families; a family that
            // owned its scripts would leave these pointers dangling.
            for (const AbilityTriggerScript& script : family) library.push_back(&script);
        }
    }

    void MakeUpFight(int seed) {
        random = BoardRandom(seed);
        wrestlers.clear();
        Cast({"comet", "oma"}, {"diva", "yeti"});
        // The second wave has to be made before the loop over the wrestlers, since MakeTeam is
        // what enters owl there and so gets him moves as well.
        setup.waves.push_back(MakeTeam({"owl"}));
        setup.seed = seed;
        setup.controlTypes[1] = PlayerControlType::CPU;
        for (const ConsumableData* row : ConsumableDataManager::Instance().GetDatabase()) {
            if (row->GetTriggerScript()->script) setup.consumables.push_back({row, 1});
        }
        for (const auto& [key, wrestler] : wrestlers) {
            wrestler->AILevel = Roll(6);
            for (int slot = 0; slot < 3; ++slot) AddMove(key, MakeUpScript(), MakeUpRow());
            AddPassive(key, AbilityBattlePhase(1 + Roll(3)), MakeUpScript(true), 2 + Roll(3));
        }
    }

    /// Most of these are refused, as they are for an impatient player.
    void PressSomething() {
        // The cell is picked before the switch whether or not it is used, and refusals are
        // ignored, because the Auditor and the loop judge the fight and not the single press.
        const CellIndex cell = random.PickCell(Board().GetCells());
        switch (Roll(9)) {
        case 0: fight->Tap(cell); break;
        // Slots 1 to 3 hold the made-up moves; 0 is the empty slot and 4 lies past the end, so
        // refusals are covered too. Tags and targets likewise reach one place beyond a team of
        // two.
        case 1: fight->UseMove(Roll(5)); break;
        // A consumable is tried in one of six such presses, about 1 in 54 of all, so that the few
        // there are aren't gone at once.
        case 2: Roll(6) == 0 ? fight->UseConsumable(Roll(16)) : fight->ClearSelection(); break;
        case 3: fight->Tag(Roll(3)); break;
        case 4: fight->ChooseTarget(Roll(3)); break;
        case 5: fight->ConfirmSelection(); break;
        // After two revivals the offer is declined, or a losing side could be brought back without
        // end.
        case 6: fight->GetState().Continues < 2 ? fight->Revive() : fight->DeclineRevival(); break;
        default: fight->ToggleCell(cell);
        }
    }

    int Roll(int count) { return random.GetRandomIndex(count); }

private:
    AbilityData MakeUpRow() {
        AbilityData row;
        row.CostType = random.Pick(statColors);
        row.Cost1.min = row.Cost1.max = 2 + Roll(6);
        row.Cooldown.min = row.Cooldown.max = 1 + Roll(3);
        // Each flag is set in about one row of seven, so plain rows stay common and combinations
        // still turn up.
        for (bool* flag : {&row.Defensive, &row.EndTurn, &row.ExtraTurn, &row.FreezePinMeter, &row.AutomaticPin})
            *flag = Roll(7) == 0;
        return row;
    }

    // Numbers run from 0 to 6, and about one in ten is lowered by 4, which makes values down to -4
    // possible.
    std::string MakeUpValue(char kind) {
        if (kind == 'c') return std::string(GetEnumName(random.Pick(statColors)));
        if (kind == 'm') return std::string(GetEnumName(GemModifier(1 + Roll(int(GemModifier::Heal)))));
        if (kind == 's') return Roll(3) == 0 ? "Owner" : "Opponent";
        return std::to_string(Roll(7) - (Roll(10) == 0 ? 4 : 0));
    }

    // Each group of letters in the script's values fills a pair of columns from its first and last
    // letter. For "c m" that is two colours in b0 and b1 and two modifiers in b2 and b3, and the
    // closing pair lands in b4 and b5. A single letter serves for both columns of its pair.
    JsonObject MakeUpScript(bool isPassive = false) {
        const AbilityTriggerScript& script = *random.Pick(library);
        JsonObject columns{{"a0", script.name}, {"a3", "150"}, {"a4", "150"}};
        int column = 0;
        const auto add = [&](const std::string& value) { columns[fmt::format("b{}", column++)] = value; };
        for (const std::string& kinds : Split(script.values, ' ')) {
            if (kinds.empty()) continue;
            add(MakeUpValue(kinds.front()));
            add(MakeUpValue(kinds.back()));
        }
        // The next pair holds the parameters of a mark, if the script places one.
        add("2");
        add(isPassive ? random.Pick(PassiveTriggerScriptDataManager::Instance().GetDatabase())->ID
                      : random.Pick(TriggerScriptDataManager::Instance().GetDatabase())->ID);
        // A hold without damage would go on for as long as one of its gems lies out of reach.
        if (script.name == "GenericSubmission") columns["b8"] = columns["b9"] = "3";
        return columns;
    }

    std::vector<const AbilityTriggerScript*> library;
    BoardRandom random{0};
};

TEST_F(RandomCommandsTest, NoScriptAndNoCommandLeavesAFightWaitingOrItsRecordsWrong) {
    const LogCapture log;
    for (int seed = 0; seed < 100 && !HasFailure(); ++seed) {
        SCOPED_TRACE(testing::Message() << "Seed " << seed);
        MakeUpFight(seed);
        fight = std::make_unique<FightDirector>(setup);
        Auditor auditor(*fight);
        auditor.isSlow = true;
        auditor.mostTurns = 1000;
        fight->Start(&auditor);

        // Every fourth fight is given up at a frame below 2000. For the others the number equals
        // the loop's limit and is never reached, so they must end by themselves.
        const int lastFrame = seed % 4 == 0 ? Roll(2000) : 200'000;
        for (int frame = 0; frame < 200'000 && !fight->IsOver() && !HasFailure(); ++frame) {
            fight->GetGame().Advance(0.2);
            // The list is emptied before the answers are given, because an answer may lead to new
            // events that add to it. Answering in about half of the frames also mixes commands
            // with events still being shown.
            if (Roll(2) == 0) std::ranges::for_each(std::exchange(auditor.owed, {}), &Completion::Done);
            fight->Update();
            frame == lastFrame ? void(fight->GiveUp()) : PressSomething();
        }
        EXPECT_TRUE(fight->IsOver());
        // Giving up cuts a fight off wherever it is, so the closing check is left to fights that
        // ran their course.
        if (fight->GetState().GetOutcomeTrigger() != OutcomeTrigger::quit) auditor.CheckEnd();
        EXPECT_THAT(log.errors, testing::IsEmpty());
    }
}

}  // namespace
