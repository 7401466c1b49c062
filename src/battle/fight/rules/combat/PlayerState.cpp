#include "battle/fight/rules/combat/PlayerState.h"

#include <cmath>
#include <set>

#include "battle/board/rules/core/BoardRandom.h"
#include "battle/fight/rules/buffs/WeaponEffectGroup.h"
#include "battle/level/rules/tables/PowerData.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/RPSData.h"
#include "superstars/tables/TextColumns.h"
#include "superstars/tables/looks/SkinVisualData.h"

namespace {

/// Below this fraction of his health, a combatant looks hurt.
constexpr float criticalHealth = 0.2f;

}  // namespace

PlayerState::PlayerState(PlayerType side, std::shared_ptr<const WrestlerItem> wrestler, CombatConditions conditions)
    : Type(side),
      Wrestler(std::move(wrestler)),
      MatchStartHP(Wrestler->GetCurrentHP()),
      powerState(PowerDataManager::Instance().GetData(Wrestler->Form->PowerID, AllowNull)),
      conditions(conditions) {
    CreateAbilities();
    CalcAbilityPriorityOrdinals();
    Reset();
}

void PlayerState::CreateAbilities() {
    for (const AbilityPtr& move : Wrestler->moves.AbilitySet) {
        const size_t slot = AbilitySet.size();
        std::optional<AbilityState>& state = AbilitySet.emplace_back();
        if (!move) continue;
        state.emplace(*move, GetBuffs());
        state->Index = static_cast<int>(slot);
        state->Item.getAbilityLevelBonusCallback = [this](GemType color) { return GetAbilityLevelBonus(color); };
        if (slot < conditions.moveTrayPriorities.size())
            state->Item.AbilityPriority = conditions.moveTrayPriorities[slot];
    }
    for (const AbilityPtr& passive : Wrestler->moves.PassiveAbilitySet) {
        if (passive) PassiveAbilitySet.emplace_back(*passive, GetBuffs());
    }
    for (const WeaponPtr& weapon : Wrestler->WeaponSet) {
        const std::vector<WeaponEffectItem>& effects = weapon->EffectItems();
        for (int index = 0; index < std::ssize(effects); ++index) {
            const std::optional<AbilityItem>& passive = effects[index].Ability;
            if (passive && weapon->IsEffectActive(index, *Wrestler))
                PassiveAbilitySet.emplace_back(*passive, GetBuffs());
        }
    }
}

// Equal priorities share an ordinal, and a negative one counts as the lowest.
void PlayerState::CalcAbilityPriorityOrdinals() {
    std::set<int> priorities;
    for (const std::optional<AbilityState>& move : AbilitySet) {
        if (move && move->Item.AbilityPriority >= 0) priorities.insert(move->Item.AbilityPriority);
    }
    for (std::optional<AbilityState>& move : AbilitySet) {
        if (!move) continue;
        const auto lower = std::distance(priorities.begin(), priorities.lower_bound(move->Item.AbilityPriority));
        move->AbilityPriorityOrdinal = static_cast<int>(lower) + 1;
    }
}

CombatantBuffs PlayerState::GetBuffs() const {
    return conditions.buffs ? conditions.buffs->For(Type, Wrestler->Form->SSGroupID) : CombatantBuffs();
}

int PlayerState::Scale(int value, WrestlerStat stat) const {
    if (Type == PlayerType::User) return value;
    const float factor = conditions.opponentFactors[static_cast<size_t>(stat)];
    return std::max(static_cast<int>(std::ceil(static_cast<float>(value) * factor)), 0);
}

void PlayerState::UpdateStats() {
    MaxHP = Scale(GetBuffs().ApplyHealth(Wrestler->HP()), WrestlerStat::HP);
    HP = Type == PlayerType::User ? GetBuffs().ApplyHealth(MatchStartHP)
                                  : CombatantBuffs::KeepHealthShare(MatchStartHP, Wrestler->HP(), MaxHP);
}

void PlayerState::Reset() {
    UpdateStats();
    baseStats[WrestlerStat::HP] = HP;
    for (const GemType color : statColors) {
        const WrestlerStat stat = GetStatOfGemType(color);
        baseStats[stat] = Scale(Wrestler->GetStat(stat), stat);
    }
    TurnCount = pinCount = totalDamageDealt = 0;
    pinned = inSubmission = cantBePinned = cantLose = cantBreakPin = false;
    hasLeftFight = Eliminated();
    for (std::optional<AbilityState>& move : AbilitySet) {
        if (move) move->Reset(GetBuffs());
    }
    for (AbilityState& passive : PassiveAbilitySet) passive.Reset(GetBuffs());
}

void PlayerState::UpdateAbilityMaxFillAmount() {
    for (std::optional<AbilityState>& move : AbilitySet) {
        if (move) move->UpdateMaxFillAmount(GetBuffs());
    }
    for (AbilityState& passive : PassiveAbilitySet) passive.UpdateMaxFillAmount(GetBuffs());
}

int PlayerState::GetStatForGemType(GemType color) const {
    return color == GemType::Loot ? 1 : GetStat(GetStatOfGemType(color));
}

float PlayerState::CalculateRPSMultiplier(const PlayerState& opponent) const {
    if (!RPS::IsStrongAgainst(*Wrestler->Form, *opponent.Wrestler->Form)) return 0;
    return RPSDataManager::Instance().GetRPSBonus(Wrestler->GetClassData()->ID) / 100;
}

float PlayerState::CalcAverageDamagePerTurn() const {
    return TurnCount < 1 ? 0 : static_cast<float>(totalDamageDealt) / static_cast<float>(TurnCount);
}

void PlayerState::Eliminate() {
    HP = 0;
    hasLeftFight = true;
    for (std::optional<AbilityState>& move : AbilitySet) {
        if (move) move->CostFilled = 0;
    }
}

void PlayerState::Resurrect() {
    HP = MaxHP;
    pinned = inSubmission = hasLeftFight = false;
    statusEffects.Clear();
}

CharacterState PlayerState::GetCharacterState() const {
    if (Eliminated()) return CharacterState::Dead;
    if (!GetUseableAbilitySlots().empty()) return CharacterState::Charged;
    const int critical = static_cast<int>(static_cast<float>(MaxHP) * criticalHealth);
    return HP < critical ? CharacterState::Critical : CharacterState::Normal;
}

std::string PlayerState::GetPortraitTexturePath(CharacterState state) const {
    const SkinVisualData& look = Wrestler->Look();
    const std::string& face = state == CharacterState::Attack     ? look.PortraitAbilityTexture
                              : state == CharacterState::Critical ? look.PortraitCriticalTexture
                                                                  : look.PortraitTexture;
    return PictureIn("UI/Wrestlers/", face.empty() ? look.PortraitTexture : face);
}

std::vector<int> PlayerState::GetUseableAbilitySlots() const {
    std::vector<int> slots;
    for (const std::optional<AbilityState>& move : AbilitySet) {
        if (move && CanUseAbility(*move)) slots.push_back(move->Index);
    }
    return slots;
}

int PlayerState::GetBestAbilitySlot(std::span<const int> slots, const std::function<int(const AbilityState&)>& rate,
                                    BoardRandom& random) const {
    std::map<int, std::vector<int>> slotsByRating;
    for (const int slot : slots) slotsByRating[std::max(rate(*AbilitySet[slot]), -1)].push_back(slot);
    return slotsByRating.empty() ? -1 : random.Pick(slotsByRating.rbegin()->second);
}

AbilityState* PlayerState::FindAbility(const std::function<bool(const AbilityState&)>& isWanted) {
    for (std::optional<AbilityState>& move : AbilitySet) {
        if (move && isWanted(*move)) return &*move;
    }
    return nullptr;
}

AbilityState* PlayerState::GetAbilityState(int slot) {
    return FindAbility([slot](const AbilityState& move) { return move.Index == slot; });
}

AbilityState* PlayerState::GetAbilityState(std::string_view abilityID) {
    return FindAbility([abilityID](const AbilityState& move) { return move.Item.Form->ID == abilityID; });
}

AbilityState* PlayerState::GetAbilityState(GemType costType) {
    return FindAbility([costType](const AbilityState& move) { return move.Item.Form->CostType == costType; });
}

AbilityState* PlayerState::GetFinisherAbility(bool readyOnly) {
    return FindAbility(
        [&](const AbilityState& move) { return move.IsFinisher() && (!readyOnly || CanUseAbility(move)); });
}

bool PlayerState::HasDefensiveAbility() const {
    return std::ranges::any_of(AbilitySet, [](const auto& move) { return move && move->IsDefensive(); });
}

int PlayerState::GetAILevel() const {
    return Wrestler->AILevel;
}

int PlayerState::GetAbilityLevelBonus(GemType color) const {
    const auto bonus = increasedAbilityLevels.find(color);
    return bonus == increasedAbilityLevels.end() ? 0 : bonus->second;
}

// The user's side moves first, so its cooldowns wait for its first turn to have been counted.
bool PlayerState::CoolDownAbilities() {
    if ((Type == PlayerType::User && TurnCount < 1) || IsHeld() || statusEffects.ShouldSkipTurn()) return false;
    for (std::optional<AbilityState>& move : AbilitySet) {
        if (move) move->DecrementCooldown();
    }
    bool hasPassiveChanged = false;
    for (AbilityState& passive : PassiveAbilitySet) hasPassiveChanged |= passive.DecrementCooldown();
    return hasPassiveChanged;
}

int PlayerState::ProcessStatusEffects(const PlayerState& otherPlayer) {
    statusEffects.ProcessRecurringEffects(IsHeld() || otherPlayer.IsHeld());
    if (!IsHeld()) statusEffects.ProcessTargetingEffects();
    return statusEffects.CalculateHealthEffect();
}
