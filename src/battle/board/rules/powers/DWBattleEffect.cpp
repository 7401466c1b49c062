/*
 * Holds the running effects of a battle and merges their answers: multipliers are multiplied, cost
 * changes are added, one ban on a gem is enough, and of the spawn shares the highest counts. With
 * no effects, these come to 1, 0, false and 0.
 */
#include "battle/board/rules/powers/DWBattleEffect.h"

void BattleEffects::AddBattleEffect(std::unique_ptr<DWBattleEffect> effect, int turnCount, int currentTurn) {
    if (effect) entries.push_back({std::move(effect), turnCount, currentTurn});
}

void BattleEffects::RemoveExpiredBattleEffects(int currentTurn) {
    std::erase_if(entries, [&](const Entry& entry) {
        // An effect of 2 turns from turn 5 stays in turn 6 and goes when this runs with turn 7. A
        // negative count never expires here.
        return entry.turnCount >= 0 && currentTurn - entry.startTurn >= entry.turnCount;
    });
}

float BattleEffects::GetScoreMultiplier() const {
    float product = 1;
    for (const Entry& entry : entries) product *= entry.effect->GetScoreMultiplier();
    return product;
}

float BattleEffects::GetPowerBoostAmount(int powerCost) const {
    float sum = 0;
    for (const Entry& entry : entries) sum += entry.effect->GetPowerBoostAmount(powerCost);
    return sum;
}

bool BattleEffects::IsSpawnPrevented(GemType gemType) const {
    return std::ranges::any_of(entries, [&](const Entry& entry) { return entry.effect->PreventsSpawn(gemType); });
}

float BattleEffects::GetSpawnRate(GemType gemType) const {
    float highest = 0;
    for (const Entry& entry : entries) highest = std::max(highest, entry.effect->GetSpawnRate(gemType));
    return highest;
}
