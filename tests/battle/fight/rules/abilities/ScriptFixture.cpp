#include "battle/fight/rules/abilities/ScriptFixture.h"

#include "battle/fight/rules/FightSetup.h"
#include "core/json/Json.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/FightFixture.h"

namespace {

std::string DescribeStatus(const StatusEffectInfo& info) {
    std::string kind = "stun";
    if (const auto* health = std::get_if<HealthEffectInfo>(&info.effect)) kind = fmt::format("{:+}", health->hp);
    if (const auto* boost = std::get_if<DamageBoostInfo>(&info.effect)) {
        kind = fmt::format("{}{:+}%", GetEnumName(boost->color), boost->damageBoostPercent);
    }
    return fmt::format("{} x{}", kind, info.turnsLeft);
}

void DescribePlayer(const std::string& name, const PlayerState& player, std::map<std::string, std::string>& facts) {
    facts[name] = fmt::format("{:+}", player.HP - 1000);
    facts[name + " meter"] = std::to_string(player.AbilitySet[0]->CostFilled);
    facts[name + " level"] = std::to_string(player.GetAbilityLevelBonus(GemType::Yellow));
    facts[name + " kick"] = std::to_string(player.increasedDamageWhilePinned);
    facts[name + " is"] = player.inSubmission ? fmt::format("held {}", player.hold.submissionDamage) : "free";
    if (player.pinned) facts[name + " is"] = "pinned";
    for (const StatusEffectInfo& info : player.statusEffects.GetAll()) facts[name + " has"] += DescribeStatus(info);
}

}  // namespace

void ScriptFixture::StartFight(int aiLevel) {
    scheduler.StopAll();
    const auto makeWrestler = [aiLevel] {
        const WrestlerPtr wrestler = FightFixture::MakeWrestler("comet", aiLevel);
        wrestler->moves.AbilitySet = {std::make_shared<AbilityItem>("Move_comet_1")};
        return wrestler;
    };
    const JsonObject level = MakeLevel({"RRGB", "GBYR", "BYKG", "YKPB"});
    const FightSetup setup{.board = LevelBoardDef::Deserialize(WriteJson(level), GetTestContent()),
                           .seed = options.seed,
                           .users = {makeWrestler()},
                           .waves = {{makeWrestler()}},
                           .buffs = {.user = {.trophyBoosts = boosts}}};
    fight = std::make_shared<Fight>(setup, this);
    runner = std::make_unique<MoveRunner>(*fight);
    game = {fight, &fight->game};
    game->StartGame();
    game->RunToEnd();

    for (PlayerState* player : {&Me(), &Them()}) {
        player->MaxHP = 2000;
        player->HP = 1000;
        player->AbilitySet[0]->MaxFillAmount = 6;
        player->AbilitySet[0]->CostFilled = 3;
    }
    BlockAt("A2")->SetGemModifier(GemModifier::Multiplier, 2, {}, 0);
    BlockAt("B2")->SetGemModifier(GemModifier::Countdown, 3, {}, 0);
    BlockAt("C2")->SetGemModifier(GemModifier::Countdown, 3, {}, 1);
    BlockAt("D2")->SetGemModifier(GemModifier::Heal, 5, 5, 1);
    TakeSnapshot();
}

const AbilityState& ScriptFixture::MakeMove(std::string_view line) {
    const std::vector<std::string> words = Split(line, ' ');
    JsonObject columns{{"a0", words[0]}};
    for (size_t number = 1; number < words.size(); ++number) {
        if (words[number] == "-") continue;
        const std::vector<std::string> pair = Split(words[number], '/');
        columns[fmt::format("b{}", 2 * number - 2)] = pair.front();
        columns[fmt::format("b{}", 2 * number - 1)] = pair.back();
    }
    row = {};
    row.Populate(columns);
    form.triggerScriptData = &row;
    return move.emplace(AbilityItem(&form), CombatantBuffs());
}

void ScriptFixture::Run(Routine routine) {
    running = scheduler.Start(std::move(routine));
    Continue();
}

void ScriptFixture::Continue() {
    do {
        game->RunToEnd();
    } while (fight->cues.Show() || scheduler.Resume());
}

void ScriptFixture::RunScript(std::string_view line, std::string_view picks) {
    Run(runner->Run(&Me(), &MakeMove(line)));
    for (size_t start = 0; start < picks.size(); start += 3) runner->TogglePick(At(picks.substr(start, 2)));
    EXPECT_EQ(runner->ConfirmPicks(), !picks.empty());
    Continue();
    EXPECT_EQ(running.GetState(), RoutineState::Finished);
}

void ScriptFixture::TakeSnapshot() {
    pieces.clear();
    for (const CellIndex cell : Board().GetHomeCells()) {
        pieces[PZGameGridCell::GetGridCellString(cell)] = Board().GetBlock(cell)->GetSerial();
    }
    snapshot = DescribeFight();
}

std::map<std::string, std::string> ScriptFixture::DescribeFight() const {
    std::map<std::string, std::string> facts;
    DescribePlayer("me", Me(), facts);
    DescribePlayer("them", Them(), facts);
    const PinMeter& meter = fight->pinMeter;
    facts["bar"] = fmt::format("{:+}", meter.GetCurrentNotchIndex() - meter.GetNotchCount() / 2);
    facts["frozen"] = std::to_string(meter.GetFreezeCounter());

    // Pieces that only fall into a gap have not been moved.
    const bool isFull = Board().GetEmptyCells().IsEmpty();
    for (const auto& [name, serial] : pieces) {
        const PZGameBlock* gem = Board().FindBlock(serial);
        facts[name] = gem ? GetEnumName(gem->GetGemType()) : "gone";
        if (!gem) continue;
        const AppliedModifier* mark = gem->GetModifier().get();
        const char* whose = gem->ownerPlayerIndex == 0 ? "my" : "their";
        facts[name + " has"] = mark ? fmt::format("{} {} {}", whose, GetEnumName(mark->kind), gem->counter) : "no mark";
        if (isFull) facts[name + " to"] = PZGameGridCell::GetGridCellString(gem->GetCell());
    }
    return facts;
}

std::string ScriptFixture::DescribeChanges() const {
    std::string changed;
    for (const auto& [subject, fact] : DescribeFight()) {
        if (!snapshot.contains(subject) || snapshot.at(subject) != fact) changed += subject + " " + fact + ";";
    }
    return changed;
}
