#pragma once

#include <gmock/gmock.h>

#include <list>

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "support/DemoTables.h"
#include "support/FightFixture.h"

/// Plays a fight in which the test gives the commands of both sides, on a board that it lays anew for every tap. The
/// wrestlers have no passives, and only the moves that the test gives them.
class RingTest : public testing::Test, public FightStage {
protected:
    using Lines = std::vector<std::string>;
    using Keys = std::initializer_list<std::string_view>;

    /// Fills `setup`, which may be changed before `Start`.
    void Cast(Keys users, Keys opponents);
    FightSetup::LineUp MakeTeam(Keys keys);
    /// Gives the wrestler a move that costs nothing, and tells its slot. `script` has the columns of a script's row.
    int AddMove(std::string_view key, JsonObject script, AbilityData row = {});
    void AddPassive(std::string_view key, AbilityBattlePhase phase, JsonObject script, int cooldown = 0);
    void Start();

    /// Leaves one group on the board: that many gems of that colour, from the top left on.
    void Lay(GemType color, int count);
    /// Each of these plays on until the fight waits again, and gives what has been shown meanwhile.
    Lines Tap(GemType color, int count);
    Lines Do(FightRefusal result);
    /// A tap of two gems that deal nothing.
    Lines Pass() { return Tap(GemType::White, 2); }

    PlayerState& Get(std::string_view key) const;
    PZGameBoard& Board() const { return fight->GetGame().GetBoard(); }
    /// What that many gems deal by the wrestler's bare stat.
    int Damage(std::string_view key, GemType color, int count) const;

    void ShowWave(const WaveRecord& wave, Completion done) override;
    void ShowTurn(const TurnRecord& turn, Completion done) override;
    void ShowBlow(const BlowRecord& blow, Completion done) override;
    void ShowMove(const MoveRecord& move, Completion done) override;
    void ShowHealth(const HealthRecord& health, Completion done) override;
    void ShowStatus(const StatusRecord& status, Completion done) override;
    void ShowPin(const PinRecord& pin, Completion done) override;
    void ShowHold(const HoldRecord& hold, Completion done) override;
    void ShowTag(const TagRecord& tag, Completion done) override;
    void ShowElimination(const EliminationRecord& fall, Completion done) override;
    void ShowRevival(const HealthChange& health, Completion done) override;
    void ShowLineUp(const LineUpRecord& change, Completion done) override;
    void ShowEnd(const EndRecord& end, Completion done) override;

    DemoTables tables;
    FightFixture fixture;
    std::list<TriggerScriptData> scripts;
    std::list<PassiveAbilityData> rows;
    std::map<std::string, WrestlerPtr, std::less<>> wrestlers;
    FightSetup setup;
    std::unique_ptr<FightDirector> fight;
    Lines shown;
    std::vector<BlowRecord> blows;
    /// While it is set, the stage keeps its answers here.
    std::optional<std::vector<Completion>> owed;

private:
    void Note(std::string line, const Completion& done);
    PassiveAbilityData& AddRow(JsonObject script);
};
