#include "battle/fight/rules/FightRules.h"

#include "battle/board/rules/core/GemMatch.h"
#include "battle/board/rules/core/PZGameBlock.h"
#include "battle/board/rules/core/PZGameBoard.h"
#include "battle/board/rules/powers/GemModifiers.h"
#include "battle/fight/rules/combat/PlayerState.h"
#include "core/params/MiscParams.h"

namespace {

/// The fewest gems for a blow of the second, third and fourth tier.
constexpr std::array tierSizes = {3, 5, 8};

/// The strength of these strike or block gems together, after their owner's buffs.
int SumStrength(const PZGameBoard& board, CellSet gems, GemModifier modifier, const PlayerState& owner) {
    int sum = 0;
    for (const CellIndex cell : gems)
        sum += owner.GetBuffs().ApplyGemModifierEffectBoost(board.GetBlock(cell)->counter, false, modifier);
    return sum;
}

GemType GetMainColor(const GemHaul& haul) {
    return std::ranges::max(haul.damaging, {}, &GemHaul::Gems::count).color;
}

}  // namespace

void GemHaul::Add(const PZGameBlock& block, const Hit& hit, int playerIndex) {
    // A rainbow counts as the colour that it was matched with.
    const bool isWild = block.GetGemType() == GemType::Rainbow && hit.match;
    const GemType color = isWild ? hit.match->GetGemType() : block.GetGemType();
    if (!IsColoredGem(color) && color != GemType::Loot) return;

    const GemYield yield = GemModifiers::GetYield(block, playerIndex);
    ++gemCount;
    healing += yield.healing;
    stolenHealth += yield.stolenHealth;
    if (color == GemType::Loot) {
        lootGemCount += block.GetMultiplier();
    } else {
        gemsByColor[GetGemSlot(color)] += block.GetMultiplier();
        chargeByColor[GetGemSlot(color)] += yield.charge;
    }
    if (yield.damage < 1) return;

    const GemModifier modifier = block.GetGemModifier(playerIndex);
    const auto alike = std::ranges::find_if(
        damaging, [&](const Gems& gems) { return gems.color == color && gems.modifier == modifier; });
    (alike == damaging.end() ? damaging.emplace_back(color, modifier) : *alike).count += yield.damage;
}

int FightRules::GetGemDamage(const PlayerState& attacker, GemType color, GemModifier modifier) {
    const int stat = attacker.GetStatForGemType(color);
    if (stat < 1) return 0;
    const int buffed = attacker.GetBuffs().ApplyDamage(static_cast<float>(stat), false, color, modifier);
    return std::max(buffed * (100 + attacker.statusEffects.CalculateDamageBoostPercent(color)) / 100, 0);
}

int FightRules::GetTotalGemDamage(const PlayerState& attacker, const GemHaul& haul) {
    int damage = 0;
    for (const auto& [color, modifier, count] : haul.damaging)
        damage += count * GetGemDamage(attacker, color, modifier);
    return damage;
}

float FightRules::GetComboMultiplier(const GemHaul& haul) {
    return std::max(MiscParams::GetMatchComboMultiplier(haul.comboCount), 1.f);
}

BlowRecord FightRules::CalculateDamage(const PlayerState& attacker, const PlayerState& target, const GemHaul& haul,
                                       const PZGameBoard& board) {
    BlowRecord blow{.attacker = &attacker, .target = {&target, target.HP, target.HP, 0}};
    const int gemDamage = GetTotalGemDamage(attacker, haul);
    if (gemDamage < 1) return blow;

    blow.tier = 1 + static_cast<int>(std::ranges::upper_bound(tierSizes, haul.gemCount) - tierSizes.begin());
    blow.color = GetMainColor(haul);
    blow.hasAdvantage = attacker.CalculateRPSMultiplier(target) > 0;
    blow.comboMultiplier = GetComboMultiplier(haul);
    blow.boostPercent = attacker.statusEffects.CalculateDamageBoostPercent(blow.color);
    blow.strikeGems = board.GetModifiedGems(GemModifier::Strike, static_cast<int>(!target.Type));
    blow.blockGems = board.GetModifiedGems(GemModifier::Block, static_cast<int>(target.Type));
    blow.strikeBonus = SumStrength(board, blow.strikeGems, GemModifier::Strike, attacker);
    blow.blocked = SumStrength(board, blow.blockGems, GemModifier::Block, target);

    const int adjusted = std::max(gemDamage + blow.strikeBonus - blow.blocked, 1);
    blow.target.amount = static_cast<int>(std::ceil(static_cast<float>(adjusted) * blow.comboMultiplier));
    return blow;
}
