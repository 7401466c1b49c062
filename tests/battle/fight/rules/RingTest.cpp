/*
 * Builds small fights for the tests and turns everything the director shows into short text lines.
 * Cast and MakeTeam make bare wrestlers, AddMove and AddPassive give them rows kept by the
 * fixture, and Start builds a director with the fixture itself as its screen. The Show methods
 * pass through Note, which writes a line and answers the event, so that RunToEnd can go on to the
 * next prompt. Lay and Tap replace the board's gems to make the size and colour of a tapped group
 * certain.
 */
#include "battle/fight/rules/RingTest.h"

#include <fmt/core.h>

#include "superstars/rules/WrestlerItem.h"

namespace {

// Cuts off the length of "SS_" without checking for it, so "SS_comet" becomes "comet" and a group
// named otherwise would lose its first three letters.
std::string GetKey(const PlayerState* player) {
    return player->Wrestler->Form->SSGroupID.substr(std::string_view("SS_").size());
}

// The names must stand in the order of the enumerators, with a placeholder for one that is written
// differently. The index isn't checked, so a new enumerator needs its name here as well.
template <class Enum>
const char* Name(Enum value, std::initializer_list<const char*> names) {
    return names.begin()[static_cast<size_t>(value)];
}

}  // namespace

void RingTest::Cast(Keys users, Keys opponents) {
    // The setup is replaced as a whole, so waves, seed and consumables have to be added after
    // casting. Both sides are human, which makes the fight wait for the test in either turn.
    setup = fixture.MakeSetup(MakeTeam(users), MakeTeam(opponents));
    setup.controlTypes = {PlayerControlType::Human, PlayerControlType::Human};
}

FightSetup::LineUp RingTest::MakeTeam(Keys keys) {
    const FightSetup::LineUp team = FightFixture::MakeTeam(keys);
    for (size_t place = 0; const std::string_view key : keys) {
        const WrestlerPtr& wrestler = wrestlers[std::string(key)] = team[place++];
        // The empty first slot shifts added moves to 1 and up. The items are shared with the team,
        // so what is changed through the map later reaches the fight's line-up.
        wrestler->moves.AbilitySet = {nullptr};
        wrestler->moves.PassiveAbilitySet.clear();
    }
    return team;
}

// Moves, passives and rows keep pointers into both containers, so these must never relocate their
// elements as they grow.
PassiveAbilityData& RingTest::AddRow(JsonObject script) {
    script["ID"] = "Test";
    scripts.emplace_back().Populate(script);
    PassiveAbilityData& row = rows.emplace_back();
    row.triggerScriptData = &scripts.back();
    return row;
}

int RingTest::AddMove(std::string_view key, JsonObject script, AbilityData row) {
    AbilityData& kept = AddRow(std::move(script));
    // The whole row is overwritten in the next step, so the script's pointer has to be copied into
    // the caller's row first or the move would lose its script.
    row.triggerScriptData = kept.triggerScriptData;
    kept = row;
    std::vector<AbilityPtr>& moves = wrestlers.find(key)->second->moves.AbilitySet;
    moves.push_back(std::make_shared<AbilityItem>(&kept));
    return static_cast<int>(moves.size()) - 1;
}

void RingTest::AddPassive(std::string_view key, AbilityBattlePhase phase, JsonObject script, int cooldown) {
    PassiveAbilityData& row = AddRow(std::move(script));
    row.BattlePhase = phase;
    row.Cooldown.min = row.Cooldown.max = cooldown;
    wrestlers.find(key)->second->moves.PassiveAbilitySet.push_back(std::make_shared<AbilityItem>(&row, true));
}

void RingTest::Start() {
    fight = std::make_unique<FightDirector>(setup);
    fight->Start(this);
    fight->RunToEnd();
}

void RingTest::Lay(GemType color, int count) {
    // Two fillers alternate like a chessboard, so no filler gem has a neighbour of its colour, and
    // neither filler may be the laid colour. Lay(Blue, 3) gives three blue gems amid black and
    // green; for Black or Green, red takes the place of that filler.
    const GemType even = color == GemType::Black ? GemType::Red : GemType::Black;
    const GemType odd = color == GemType::Green ? GemType::Red : GemType::Green;
    for (const CellIndex cell : Board().GetCells()) {
        const GemType filler = (GetRow(cell) + GetColumn(cell)) % 2 == 0 ? even : odd;
        PZGameBlock& block = *Board().GetBlock(cell);
        if (IsPowerGem(block.GetGemType())) Board().SpawnBlock(filler, cell);
        // The block is fetched again, because spawning may have put a new one in the cell.
        Board().GetBlock(cell)->ChangeGemType(cell < count ? color : filler);
    }
    fight->RunToEnd();
}

RingTest::Lines RingTest::Tap(GemType color, int count) {
    Lay(color, count);
    return Do(fight->Tap(CellAt(0, 0)));
}

// The command has already been given when its result arrives here, so the lists are cleared of
// earlier events and then filled by running. Passing None without a command just lets the fight go
// on.
RingTest::Lines RingTest::Do(FightRefusal result) {
    EXPECT_EQ(GetEnumName(result), "None");
    shown.clear();
    blows.clear();
    fight->RunToEnd();
    return shown;
}

PlayerState& RingTest::Get(std::string_view key) const {
    const std::vector<PlayerState*>& players = fight->GetState().teams.AllPlayers;
    // An unknown key gives an index one past the end, and at() throws instead of returning a stray
    // player.
    return *players.at(std::ranges::find(players, key, GetKey) - players.begin());
}

int RingTest::Damage(std::string_view key, GemType color, int count) const {
    return Get(key).GetStatForGemType(color) * count;
}

void RingTest::Note(std::string line, const Completion& done) {
    shown.push_back(std::move(line));
    // Normally the answer comes at once. A test that fills owed holds the answers back and decides
    // itself when or whether they are given.
    owed ? owed->push_back(done) : done.Done();
}

void RingTest::ShowWave(const WaveRecord& wave, Completion done) {
    Note(fmt::format("wave {}/{}", wave.wave + 1, wave.waveCount), done);
}

void RingTest::ShowTurn(const TurnRecord& turn, Completion done) {
    Note(fmt::format("{}{}", GetEnumName(turn.side), Name(turn.kind, {"", " again", " pinned", " held", " skips"})),
         done);
}

void RingTest::ShowBlow(const BlowRecord& blow, Completion done) {
    blows.push_back(blow);
    Note(fmt::format("{} hits {}", GetKey(blow.attacker), GetKey(blow.target.who)), done);
}

void RingTest::ShowMove(const MoveRecord& move, Completion done) {
    Note(fmt::format("{} {}", GetKey(move.owner), Name(move.kind, {"move", "passive", "consumable"})), done);
}

void RingTest::ShowHealth(const HealthRecord& health, Completion done) {
    // The amount counts damage, so its sign is turned round: -40 is shown as "+40" and a bleeding
    // of 5 as "-5".
    Note(fmt::format("{} {:+}", GetKey(health.change.who), -health.change.amount), done);
}

void RingTest::ShowStatus(const StatusRecord& status, Completion done) {
    // Without an added effect there is no line to write, but the event must still be answered or
    // the fight would wait for it.
    if (status.added < 0) return done.Done();
    Note(fmt::format("{} is {}", GetKey(status.who), GetEnumName(status.effects[status.added].type)), done);
}

void RingTest::ShowPin(const PinRecord& pin, Completion done) {
    // A count is shown with its number, so its place in the list of names below stays empty.
    if (pin.step == PinRecord::Step::Count) return Note(fmt::format("count {}", pin.count), done);
    Note(fmt::format("{} {}", GetKey(pin.who), Name(pin.step, {"covered", "struggles", "", "kicks out"})), done);
}

void RingTest::ShowHold(const HoldRecord& hold, Completion done) {
    Note(fmt::format("{} {}", GetKey(hold.who), Name(hold.step, {"gripped", "squeezed", "escapes"})), done);
}

void RingTest::ShowTag(const TagRecord& tag, Completion done) {
    Note(fmt::format("{} {}", GetKey(tag.entering), Name(tag.cause, {"tagged in", "called out", "steps in"})), done);
}

void RingTest::ShowElimination(const EliminationRecord& fall, Completion done) {
    Note(fmt::format("{} out by {}", GetKey(fall.who),
                     Name(fall.cause, {"knockout", "finisher", "pinfall", "submission"})),
         done);
}

void RingTest::ShowRevival(const HealthChange& health, Completion done) {
    Note(GetKey(health.who) + " revived", done);
}

void RingTest::ShowLineUp(const LineUpRecord& change, Completion done) {
    Note(GetKey(change.who) + (change.hasJoined ? " joins" : " leaves"), done);
}

void RingTest::ShowEnd(const EndRecord& end, Completion done) {
    Note(fmt::format("{} wins{}", GetEnumName(end.winner), end.isGivenUp ? " by walkover" : ""), done);
}
