#include <gmock/gmock.h>

#include "battle/board/rules/core/BoardRandom.h"
#include "battle/fight/rules/combat/FightState.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/LevelCurve.h"
#include "support/DemoTables.h"
#include "support/MakeBuff.h"

using testing::ElementsAre;

namespace {

using enum PlayerType;

class CombatTest : public testing::Test {
protected:
    /// Gives the wrestler one more move, which needs no charge.
    AbilityItem& AddMove(bool isDefensive = false, int priority = -1) {
        AbilityData& row = rows.emplace_back();
        row.Defensive = isDefensive;
        const AbilityPtr& move = comet->moves.AbilitySet.emplace_back(std::make_shared<AbilityItem>(&row));
        move->AbilityPriority = priority;
        return *move;
    }

    DemoTables tables;
    std::list<AbilityData> rows;
    WrestlerPtr comet = [] {
        const auto wrestler = std::make_shared<WrestlerItem>("CH_comet");
        wrestler->moves.AbilitySet.clear();
        return wrestler;
    }();
    WrestlerPtr diva = std::make_shared<WrestlerItem>("CH_diva");
    WrestlerPtr yeti = std::make_shared<WrestlerItem>("CH_yeti");
};

TEST(XvYMatchType, ListsItsWaves) {
    const XvYMatchType format{3, {3, 2}};
    EXPECT_EQ(format.ToString(), "3v3v2");
    EXPECT_EQ(format.getOpponentWaveSize(5), 0);
    EXPECT_TRUE(format.EqualsWaveMatchup(3, 2, 1));
    EXPECT_FALSE(format.EqualsWaveMatchup(3, 0, 2));
    EXPECT_TRUE(format.isValid());
    for (const XvYMatchType& empty : {XvYMatchType{0, {1}}, {1, {}}, {1, {1, 0}}}) EXPECT_FALSE(empty.isValid());
}

TEST_F(CombatTest, OnlyOpponentsAreScaledAndKeepTheirShareOfTheFullHealth) {
    const int full = diva->HP();
    const int power = diva->GetStat(WrestlerStat::PWR);
    const CombatConditions conditions{.opponentFactors = {0.5f, 1, 2, 1, 1, 1, 1}};
    EXPECT_EQ(PlayerState(User, diva, conditions).MaxHP, full);
    EXPECT_EQ(PlayerState(User, diva, conditions).GetStatForGemType(GemType::Red), power);

    float share = 1;
    for (int fight = 0; fight < 3; ++fight) {
        PlayerState opponent(Opponent, diva, conditions);
        EXPECT_EQ(opponent.MaxHP, (full + 1) / 2);
        EXPECT_EQ(opponent.GetStatForGemType(GemType::Red), 2 * power);
        EXPECT_NEAR(opponent.HP, share * static_cast<float>(opponent.MaxHP), 2) << fight;
        opponent.HP = 1;
        opponent.Reset();
        EXPECT_NEAR(opponent.HP, share * static_cast<float>(opponent.MaxHP), 2) << fight;
        share -= 0.3f;
        diva->SetCurrentHP(static_cast<int>(share * static_cast<float>(full)));
    }
}

TEST_F(CombatTest, AHeldWrestlerHasOnlyHisDefensiveMovesAndEmptySlotsKeepTheirPlace) {
    AddMove();
    comet->moves.AbilitySet.push_back(nullptr);
    AddMove(true);
    AddMove();
    PlayerState player(User, comet);
    EXPECT_THAT(player.GetUseableAbilitySlots(), ElementsAre(0, 3));
    EXPECT_EQ(player.GetAbilityState(1), nullptr);
    BoardRandom random(1);
    EXPECT_EQ(player.GetBestAbilitySlot(
                  player.GetUseableAbilitySlots(), [](const AbilityState& move) { return move.Index; }, random),
              3);

    player.pinned = true;
    EXPECT_THAT(player.GetUseableAbilitySlots(), ElementsAre(2));
    player.Eliminate();
    EXPECT_EQ(player.GetCharacterState(), CharacterState::Dead);
}

TEST_F(CombatTest, AWeaponsPassiveWaitsForTheLevelThatUnlocksIt) {
    const auto countPassives = [&](int weaponLevel) {
        const int xp = WeaponLevelDataManager::Instance().GetXPToReachLevel(weaponLevel);
        comet->WeaponSet = {std::make_shared<WeaponItem>("Weapon_Baguette_5", xp, 0)};
        return PlayerState(User, comet).PassiveAbilitySet.size();
    };
    const size_t own = comet->moves.PassiveAbilitySet.size();
    EXPECT_EQ(countPassives(9), own);
    EXPECT_EQ(countPassives(10), own + 1);
}

TEST_F(CombatTest, EqualPrioritiesShareAnOrdinalAndTheTrayOverridesThemOnlyInTheFight) {
    for (const int priority : {5, 5, 3, -1}) AddMove(false, priority);
    const auto getOrdinals = [&](std::vector<int> trayPriorities) {
        const PlayerState player(User, comet, {.moveTrayPriorities = std::move(trayPriorities)});
        std::vector<int> ordinals;
        for (const auto& move : player.AbilitySet) ordinals.push_back(move->AbilityPriorityOrdinal);
        return ordinals;
    };
    EXPECT_THAT(getOrdinals({1, 2, 3}), ElementsAre(1, 2, 3, 1));
    EXPECT_THAT(getOrdinals({}), ElementsAre(2, 2, 1, 1));
}

TEST_F(CombatTest, BuffsMakeAMoveCheaperButNeverFree) {
    const std::vector<BuffData> buffs{MakeBuff("Move_Cost_Red_Abs", 2, "Red")};
    const auto getCost = [&](int cost) {
        AbilityData row;
        row.CostType = GemType::Red;
        row.Cost1.min = row.Cost1.max = cost;
        return AbilityState(AbilityItem(&row), CombatantBuffs(buffs, {})).MaxFillAmount;
    };
    EXPECT_EQ(getCost(5), 3);
    EXPECT_EQ(getCost(2), 1);
    EXPECT_EQ(getCost(0), 0);
}

TEST_F(CombatTest, CooldownsWaitForTheUsersFirstTurnAndWhileHeIsHeldOrSkips) {
    AddMove();
    const auto coolsDown = [&](PlayerType side, std::function<void(PlayerState&)> prepare) {
        PlayerState player(side, comet);
        player.GetAbilityState(0)->CurrentCooldown = 1;
        prepare(player);
        player.CoolDownAbilities();
        return player.GetAbilityState(0)->CanBeUsed();
    };
    EXPECT_TRUE(coolsDown(Opponent, [](PlayerState&) {}));
    EXPECT_FALSE(coolsDown(User, [](PlayerState&) {}));
    EXPECT_TRUE(coolsDown(User, [](PlayerState& player) { player.TurnCount = 1; }));
    EXPECT_FALSE(coolsDown(Opponent, [](PlayerState& player) { player.inSubmission = true; }));
    EXPECT_FALSE(
        coolsDown(Opponent, [](PlayerState& player) { player.statusEffects.AddRecurringEffect({}, 1, false); }));
}

TEST_F(CombatTest, EffectsRunOutTurnByTurnAndGoWhenTheirSideHasMoved) {
    FightState fight(std::array{comet}, std::array{diva}, {});
    PlayerState& user = fight.teams.Get(User).GetActive();
    PlayerState& opponent = fight.teams.Get(Opponent).GetActive();
    StatusEffects& effects = user.statusEffects;
    effects.AddHealthEffect(10, 1);
    effects.AddHealthEffect(-4, 2);
    effects.AddDamageBoost(GemType::Red, 20, 1);
    effects.AddTargetingEffect(TargetingEffectInfo::Types::Taunt);
    effects.AddTargetingEffect(TargetingEffectInfo::Types::Taunt);
    effects.AddRecurringEffect({}, 1, true);
    EXPECT_FALSE(effects.ShouldSkipTurn()) << "Its only turn was used at once.";
    effects.AddRecurringEffect({.ignoreWhenPinned = true}, 1, false);
    EXPECT_EQ(effects.CalculateDamageBoostPercent(GemType::Red), 20);
    EXPECT_EQ(effects.CalculateDamageBoostPercent(GemType::Blue), 0);

    opponent.pinned = true;
    EXPECT_EQ(user.ProcessStatusEffects(opponent), 6);
    effects.ProcessDamageBoost();
    fight.SetCooldown(Opponent);
    EXPECT_EQ(effects.GetAll().size(), 5u);
    fight.SetCooldown(User);
    EXPECT_EQ(effects.GetAll().size(), 3u);
    EXPECT_TRUE(effects.ShouldSkipTurn());
    EXPECT_EQ(effects.FindTargetingEffect(TargetingEffectInfo::Types::Taunt)->turnsLeft, 3);
    EXPECT_EQ(user.ProcessStatusEffects(opponent), -4);
}

TEST_F(CombatTest, ANewWaveRenumbersEverybodyAndForgetsTheTargets) {
    BattleTeams teams(std::array<WrestlerPtr, 3>{nullptr, comet, yeti}, std::array{diva}, {});
    teams.Get(User).currentTargets[1] = teams.AllPlayers[2];
    teams.UpdateOpponents(std::array{yeti, diva});
    ASSERT_EQ(teams.AllPlayers.size(), 4u);
    EXPECT_EQ(teams.AllPlayers[3]->Wrestler, diva);
    EXPECT_EQ(teams.AllPlayers[3]->allPlayersIndex, 3);
    EXPECT_THAT(teams.Get(User).currentTargets, ElementsAre(nullptr, nullptr));
}

TEST_F(CombatTest, OneExtraTurnIsPendingAtMost) {
    FightState fight(std::array{comet}, std::array{diva}, {});
    fight.passiveBattlePhase = AbilityBattlePhase::TurnEnd;
    fight.IncrementExtraTurnCount(1);
    EXPECT_EQ(fight.ExtraTurnCount, 0);
    fight.passiveBattlePhase = AbilityBattlePhase::TurnStart;
    fight.IncrementExtraTurnCount(2);
    EXPECT_EQ(fight.ExtraTurnCount, 1);
}

TEST_F(CombatTest, OnlyTheLastWrestlerIsRevivedIfTheTermsAllowIt) {
    EXPECT_FALSE(FightState(std::array{comet}, std::array{diva}, {}, {.canRevive = false}).CanResurrect());
    FightState fight(std::array{comet, yeti}, std::array{diva}, {});
    PlayerState& user = fight.teams.Get(User).GetActive();
    user.pinned = true;
    user.Eliminate();
    EXPECT_FALSE(fight.CanResurrect());
    fight.teams.AllPlayers[1]->Eliminate();
    ASSERT_TRUE(fight.CanResurrect());

    fight.Resurrect();
    EXPECT_EQ(user.HP, user.MaxHP);
    EXPECT_FALSE(user.IsHeld());
    EXPECT_EQ(fight.Continues, 1);

    fight.SetOutcomeTrigger(OutcomeTrigger::finisher);
    fight.DontResurrect(OutcomeTrigger::quit);
    fight.SetOutcomeTrigger(OutcomeTrigger::none);
    EXPECT_EQ(fight.GetOutcomeTrigger(), OutcomeTrigger::finisher);
    EXPECT_FALSE(fight.CanResurrect());

    FightState guestsOnly(std::array{comet}, std::array{diva}, {});
    guestsOnly.teams.Get(User).GetActive().isGuest = true;
    guestsOnly.teams.Get(User).GetActive().Eliminate();
    EXPECT_FALSE(guestsOnly.CanResurrect());
}

TEST_F(CombatTest, LostHealthIsCountedWithoutTheBuffsOfTheFight) {
    BuffTable table;
    table.Merge("tough", MakeBuff("Health_Perc", 1));
    BuffTables buffs;
    buffs.Add(User, diva->Form->SSGroupID, table);
    PlayerState player(User, diva, {.buffs = &buffs});
    ASSERT_EQ(player.MaxHP, 2 * diva->HP());

    EXPECT_EQ(FightState::GetHealthLost(player), 0);
    player.HP -= 200;
    EXPECT_EQ(FightState::GetHealthLost(player), 100);
    player.Eliminate();
    EXPECT_EQ(FightState::GetHealthLost(player), diva->HP());
}

TEST_F(CombatTest, ARevivedWrestlerLosesNoMoreThanHeBrought) {
    diva->SetCurrentHP(diva->HP_BASE() / 4);
    PlayerState player(User, diva);
    player.Eliminate();
    player.Resurrect();
    player.HP = player.MaxHP / 2;
    EXPECT_EQ(FightState::GetHealthLost(player), 0);
    player.Eliminate();
    EXPECT_EQ(FightState::GetHealthLost(player), diva->HP_BASE() / 4);
}

}  // namespace
