#include "battle/fight/rules/combat/StatusEffects.h"

#include <algorithm>

namespace {

constexpr int targetingTurns = 2;

/// Calls `visit` for each effect of that kind that has a turn left, from the newest to the oldest.
template <class Kind>
void ForEachRunning(auto& effects, auto visit) {
    for (auto next = effects.end(); next != effects.begin();) {
        auto& info = *--next;
        if (auto* effect = std::get_if<Kind>(&info.effect); effect && info.turnsLeft > 0)
            visit(*effect, info.turnsLeft);
    }
}

template <class Kind>
auto* Find(auto& effects, typename Kind::Types type) {
    const auto found = std::ranges::find_if(effects, [type](const StatusEffectInfo& info) {
        const Kind* effect = std::get_if<Kind>(&info.effect);
        return effect && effect->Type == type;
    });
    return found == effects.end() ? nullptr : &*found;
}

void Process(const RecurringEffectInfo& effect, int& turnsLeft) {
    if (!effect.effectCallback || effect.effectCallback()) --turnsLeft;
}

StatusLine Describe(const HealthEffectInfo& effect, int turnsLeft) {
    return {effect.hp < 0 ? StatusEffectType::Bleed : StatusEffectType::Heal, turnsLeft, std::abs(effect.hp)};
}

StatusLine Describe(const DamageBoostInfo& effect, int turnsLeft) {
    const auto type =
        effect.damageBoostPercent < 0 ? StatusEffectType::GemDamageReduce : StatusEffectType::GemDamageBoost;
    return {type, turnsLeft, std::abs(effect.damageBoostPercent), effect.color};
}

StatusLine Describe(const RecurringEffectInfo&, int turnsLeft) {
    return {StatusEffectType::SkipNumberOfTurns, turnsLeft};
}

StatusLine Describe(const TargetingEffectInfo& effect, int turnsLeft) {
    using enum StatusEffectType;
    return {std::array{Taunt, Stealth, Confusion, Berserk}[static_cast<size_t>(effect.Type)], turnsLeft};
}

}  // namespace

// Health effects and boosts have done all their work at 0, but the others last until the end of that turn.
std::vector<StatusLine> StatusEffects::GetLines() const {
    std::vector<StatusLine> lines;
    for (const StatusEffectInfo& info : effects) {
        const bool lingers = std::holds_alternative<RecurringEffectInfo>(info.effect) ||
                             std::holds_alternative<TargetingEffectInfo>(info.effect);
        if (info.turnsLeft > 0 || lingers)
            lines.push_back(
                std::visit([&](const auto& effect) { return Describe(effect, info.turnsLeft); }, info.effect));
    }
    return lines;
}

void StatusEffects::Add(StatusEffectInfo effect) {
    effects.push_back(std::move(effect));
    OnStatusEffectAddOrRemove.Raise();
}

void StatusEffects::AddRecurringEffect(RecurringEffectInfo effect, int turnCount, bool processNow) {
    if (turnCount > 0 && processNow) Process(effect, turnCount);
    if (turnCount > 0) Add({std::move(effect), turnCount});
}

void StatusEffects::AddTargetingEffect(TargetingEffectInfo::Types type) {
    StatusEffectInfo* running = FindTargetingEffect(type);
    if (!running) return Add({TargetingEffectInfo{type}, targetingTurns});
    running->turnsLeft += targetingTurns;
    OnStatusEffectAddOrRemove.Raise();
}

StatusEffectInfo* StatusEffects::FindTargetingEffect(TargetingEffectInfo::Types type) {
    return Find<TargetingEffectInfo>(effects, type);
}

StatusEffectInfo* StatusEffects::FindRecurringEffect(RecurringEffectInfo::Types type) {
    return Find<RecurringEffectInfo>(effects, type);
}

bool StatusEffects::HasTargetingEffect(TargetingEffectInfo::Types type) const {
    return Find<TargetingEffectInfo>(effects, type) != nullptr;
}

bool StatusEffects::ShouldSkipTurn() const {
    return Find<RecurringEffectInfo>(effects, RecurringEffectInfo::Types::SkipNumberOfTurns) != nullptr;
}

int StatusEffects::CalculateDamageBoostPercent(GemType color) const {
    int percent = 0;
    ForEachRunning<DamageBoostInfo>(effects, [&](const DamageBoostInfo& boost, int) {
        if (color == GemType::None || DoBlockColorsMatch(boost.color, color, BlockColorMatchType::MatchAny))
            percent += boost.damageBoostPercent;
    });
    return percent;
}

int StatusEffects::CalculateHealthEffect() {
    int health = 0;
    ForEachRunning<HealthEffectInfo>(effects, [&](const HealthEffectInfo& effect, int& turnsLeft) {
        --turnsLeft;
        health += effect.hp;
    });
    return health;
}

void StatusEffects::ProcessDamageBoost() {
    ForEachRunning<DamageBoostInfo>(effects, [](const DamageBoostInfo&, int& turnsLeft) { --turnsLeft; });
}

void StatusEffects::ProcessRecurringEffects(bool isAnybodyHeld) {
    ForEachRunning<RecurringEffectInfo>(effects, [&](const RecurringEffectInfo& effect, int& turnsLeft) {
        if (!(isAnybodyHeld && effect.ignoreWhenPinned)) Process(effect, turnsLeft);
    });
}

void StatusEffects::ProcessTargetingEffects() {
    ForEachRunning<TargetingEffectInfo>(effects, [](const TargetingEffectInfo&, int& turnsLeft) { --turnsLeft; });
}

void StatusEffects::RemoveFinishedStatusEffects() {
    const auto isFinished = [](const StatusEffectInfo& info) { return info.turnsLeft == 0; };
    if (effects.remove_if(isFinished) > 0) OnStatusEffectAddOrRemove.Raise();
}
