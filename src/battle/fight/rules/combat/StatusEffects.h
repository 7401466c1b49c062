#pragma once

#include <functional>
#include <list>
#include <variant>
#include <vector>

#include "battle/fight/rules/combat/StatusLine.h"
#include "engine/base/Event.h"

class AbilityState;

struct HealthEffectInfo {
    /// In each turn; it is negative for a bleeding.
    int hp = 0;
};

struct DamageBoostInfo {
    GemType color = GemType::None;
    int damageBoostPercent = 0;
};

struct RecurringEffectInfo {
    enum class Types { SkipNumberOfTurns };

    Types Type = Types::SkipNumberOfTurns;
    /// The move that has caused it.
    const AbilityState* abilityState = nullptr;
    /// It runs in each turn, and tells whether that turn counts. Without it, all turns count.
    std::function<bool()> effectCallback = {};
    bool ignoreWhenPinned = false;
};

struct TargetingEffectInfo {
    enum class Types { Taunt, Stealth, Confusion, Berserk };

    Types Type = Types::Taunt;
};

struct StatusEffectInfo {
    std::variant<HealthEffectInfo, DamageBoostInfo, RecurringEffectInfo, TargetingEffectInfo> effect;
    /// An effect that begins below 0 never acts and never ends.
    int turnsLeft = 0;
};

/// The effects that last for some turns on one combatant. An effect keeps its address until it is removed, so a
/// recurring effect may add others while it runs.
class StatusEffects {
public:
    Event<> OnStatusEffectAddOrRemove;

    void AddHealthEffect(int hp, int turnCount) { Add({HealthEffectInfo{hp}, turnCount}); }
    void AddDamageBoost(GemType color, int percent, int turnCount) {
        Add({DamageBoostInfo{color, percent}, turnCount});
    }
    /// One that has no turn left, also after `processNow`, is not kept.
    void AddRecurringEffect(RecurringEffectInfo effect, int turnCount, bool processNow);
    /// It lasts two turns, or two more if it is there already.
    void AddTargetingEffect(TargetingEffectInfo::Types type);

    const std::list<StatusEffectInfo>& GetAll() const { return effects; }
    /// Those that still last, oldest first.
    std::vector<StatusLine> GetLines() const;
    /// Both give the first of that type, or null.
    StatusEffectInfo* FindTargetingEffect(TargetingEffectInfo::Types type);
    StatusEffectInfo* FindRecurringEffect(RecurringEffectInfo::Types type);
    bool HasTargetingEffect(TargetingEffectInfo::Types type) const;
    bool ShouldSkipTurn() const;
    /// `None` sums up the boosts of all colours.
    int CalculateDamageBoostPercent(GemType color) const;

    // Each of these uses up one turn of the effects of its kind.
    /// Gives the health that they add together.
    int CalculateHealthEffect();
    void ProcessDamageBoost();
    /// `isAnybodyHeld` tells whether this combatant or the one who faces him is pinned or in a submission.
    void ProcessRecurringEffects(bool isAnybodyHeld);
    void ProcessTargetingEffects();

    void RemoveFinishedStatusEffects();
    void Clear() { effects.clear(); }

private:
    void Add(StatusEffectInfo effect);

    std::list<StatusEffectInfo> effects;
};
