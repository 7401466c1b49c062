#include "battle/fight/rules/buffs/BattleStateBuffs.h"

#include "battle/fight/rules/combat/StatusLine.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"

namespace {

void AddMultiplier(std::vector<BuffData>& buffs, std::string_view id, float multiplier, std::string_view textKey) {
    if (multiplier == 1) return;
    BuffData& buff = buffs.emplace_back();
    buff.BuffID = id;
    buff.Value = multiplier - 1;
    buff.Desc = buff.DescAI = buff.ReplaceDescription(QelLocalization::Get(textKey));
}

}  // namespace

float GetPinnedDamageUniversalMultiplier(const PinnedState& state) {
    if (!state.pinned) return 1;
    const auto hasAtLeast = [&](float fraction) { return fraction * state.maxHealth <= state.health; };
    if (hasAtLeast(MiscParams::HighHealthDamageMultiplierThreshold())) return MiscParams::DamageMultiplierHighHealth();
    if (hasAtLeast(MiscParams::MedHealthDamageMultiplierThreshold())) return MiscParams::DamageMultiplierMedHealth();
    if (hasAtLeast(MiscParams::LowHealthDamageMultiplierThreshold())) return MiscParams::DamageMultiplierLowHealth();
    return 1;
}

float GetPinnedDamageBonusMultiplier(const PinnedState& state) {
    return state.pinned ? 1 + state.damageBonusWhilePinned * 0.01f : 1;
}

std::vector<BuffData> GetSpecialBattleStateBuffs(const PinnedState& state, std::span<const StatusLine> effects) {
    std::vector<BuffData> buffs;
    AddMultiplier(buffs, "PinnedDamageUniversalMultiplier", GetPinnedDamageUniversalMultiplier(state),
                  "!!BOOST_DOMINATIONBOOST_DESC");
    AddMultiplier(buffs, "PinnedDamageBonusMultiplier", GetPinnedDamageBonusMultiplier(state),
                  "!!BOOST_DOMINATION_APPLIED_BONUS_DESC");
    for (const StatusLine& effect : effects) {
        BuffData& buff = buffs.emplace_back();
        buff.BuffID = effect.GetName();
        buff.Type = effect.IsPositive() ? BuffType::Buff : BuffType::Debuff;
        buff.Desc = buff.DescAI = effect.GetDisplayText();
    }
    return buffs;
}
