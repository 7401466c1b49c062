#pragma once

#include <map>
#include <optional>
#include <span>

#include "battle/fight/rules/buffs/BuffTables.h"
#include "battle/fight/rules/combat/AbilityState.h"
#include "battle/fight/rules/combat/BattleQuest.h"
#include "battle/fight/rules/combat/StatusEffects.h"
#include "battle/level/rules/PowerState.h"
#include "battle/rules/tables/TriggerValue.h"
#include "superstars/tables/WrestlerStat.h"

class BoardRandom;
class WrestlerItem;

enum class CharacterState { Normal, Attack, Charged, Critical, Dead, Unknown };

/// What the stats and moves of a combatant depend on besides his wrestler.
struct CombatConditions {
    /// They outlive the combatant. Null stands for no buffs.
    const BuffTables* buffs = nullptr;
    BattleQuest::StatFactors opponentFactors = BattleQuest::unscaled;
    /// They replace the priorities of the moves in as many slots.
    std::vector<int> moveTrayPriorities = {};
};

/// A pin or a submission hold that a combatant is in. To get out, he collects gems of one colour.
struct HoldState {
    /// The referee's count; it is -1 in a submission.
    int pinnedCounter = 0;
    int origPinnedCounter = 0;
    GemType pinnedGemType = GemType::None;
    int pinnedGemCount = 0;
    int origPinnedGemCount = 0;

    /// What the submission deals at the end of each of his turns.
    int submissionDamage = 0;
    int submissionTurnCount = 0;
    GemType submissionReplacedGemType = GemType::None;
    GemSelectionType submissionGemSelectionType = GemSelectionType::Manual;
    bool submissionGemsSelected = false;
    GemModifier submissionReplaceGemModifier = GemModifier::None;
    std::array<TriggerValue, 2> submissionReplaceGemModifierParams = {};
};

/// One wrestler on one side of a fight: health, stats, moves, power and effects. It never changes the wrestler.
class PlayerState {
public:
    const PlayerType Type;
    const std::shared_ptr<const WrestlerItem> Wrestler;
    /// His place in `BattleTeams::AllPlayers`.
    int allPlayersIndex = 0;
    /// His place among his team's `players`.
    int teamIndex = 0;

    int HP = 0;
    int MaxHP = 0;
    /// The health with which he came into the match, without buffs.
    int MatchStartHP = 0;
    int TurnCount = 0;
    int totalDamageDealt = 0;

    bool pinned = false;
    bool inSubmission = false;
    HoldState hold;
    /// The pins that he has suffered in this match.
    int pinCount = 0;
    /// It is given in percent.
    int increasedDamageWhilePinned = 0;
    // The tutorial sets these.
    bool cantBePinned = false;
    bool cantLose = false;
    bool cantBreakPin = false;
    bool alwaysBreakPin = false;
    /// He has been taken out of the fight. Between the blow and that, he is only without health.
    bool hasLeftFight = false;
    /// He has joined during the fight, and is not the player's.
    bool isGuest = false;

    /// One entry for each move slot; an empty slot is none.
    std::vector<std::optional<AbilityState>> AbilitySet;
    /// His own passives, and then those of his weapons.
    std::vector<AbilityState> PassiveAbilitySet;
    PowerState powerState;
    StatusEffects statusEffects;

    PlayerState(PlayerType side, std::shared_ptr<const WrestlerItem> wrestler, CombatConditions conditions = {});
    PlayerState(const PlayerState&) = delete;

    /// Goes back to the health, stats and meters with which he began.
    void Reset();
    /// These two follow a change of the buffs.
    void UpdateStats();
    void UpdateAbilityMaxFillAmount();
    CombatantBuffs GetBuffs() const;

    /// It is 0 for what is no stat.
    int GetStat(WrestlerStat stat) const { return stat == WrestlerStat::HP ? HP : baseStats.Get(stat); }
    /// The value with which he began.
    int GetBaseStat(WrestlerStat stat) const { return baseStats.Get(stat); }
    int GetBaseStatForGemType(GemType color) const { return GetBaseStat(GetStatOfGemType(color)); }
    /// A loot gem deals 1.
    int GetStatForGemType(GemType color) const;
    /// The fraction of damage that his class gains against that of the opponent.
    float CalculateRPSMultiplier(const PlayerState& opponent) const;
    float CalcAverageDamagePerTurn() const;

    bool Eliminated() const { return HP < 1; }
    bool IsHeld() const { return pinned || inSubmission; }
    void Eliminate();
    void Resurrect();
    CharacterState GetCharacterState() const;
    std::string GetPortraitTexturePath(CharacterState state) const;

    /// A defensive move can be used only while he is held, and any other only while he is free.
    bool IsAbilityEligible(const AbilityState& move) const { return move.IsDefensive() == IsHeld(); }
    bool CanUseAbility(const AbilityState& move) const { return move.CanBeUsed() && IsAbilityEligible(move); }
    std::vector<int> GetUseableAbilitySlots() const;
    /// The one of `slots` that `rate` likes best, by chance among equals and among moves that it all dislikes; else -1.
    int GetBestAbilitySlot(std::span<const int> slots, const std::function<int(const AbilityState&)>& rate,
                           BoardRandom& random) const;
    /// Each gives the first such move, or null.
    AbilityState* GetAbilityState(int slot);
    AbilityState* GetAbilityState(std::string_view abilityID);
    AbilityState* GetAbilityState(GemType costType);
    AbilityState* GetFinisherAbility(bool readyOnly);
    bool IsFinisherReady() { return GetFinisherAbility(true) != nullptr; }
    bool HasDefensiveAbility() const;
    bool CanTakeActiveTurn() const { return !AbilitySet.empty(); }
    /// He skips this turn. In a pin or a hold, a stun waits.
    bool IsStunned() const { return !IsHeld() && statusEffects.ShouldSkipTurn(); }
    /// Whether he strikes in his side's turn.
    bool CanAct() const { return !Eliminated() && CanTakeActiveTurn() && !IsStunned(); }
    int GetAILevel() const;

    /// Raises the level of all his moves of one colour until he has used one of them.
    void IncreaseAbilityLevel(GemType color, int amount) { increasedAbilityLevels[color] += amount; }
    int GetAbilityLevelBonus(GemType color) const;

    /// Lowers the cooldowns by one turn, unless he is held or skips this turn. Tells whether a passive's has changed.
    bool CoolDownAbilities();
    /// Runs the effects that act at the start of his turn, and gives the health that they add or take.
    int ProcessStatusEffects(const PlayerState& otherPlayer);

private:
    void CreateAbilities();
    void CalcAbilityPriorityOrdinals();
    int Scale(int value, WrestlerStat stat) const;
    AbilityState* FindAbility(const std::function<bool(const AbilityState&)>& isWanted);

    CombatConditions conditions;
    PerStat<int> baseStats;
    std::map<GemType, int> increasedAbilityLevels;
};
