/*
 * Represents a move as a row of a data table plus a stored level, and derives its numbers from
 * both. AbilityLevel adds a possible bonus to the stored level, LevelGrowth maps the result to a
 * fraction, and Interpolate turns that into a cost, a cooldown or a trigger value. A move whose id
 * is not found has a null form, for which the methods here return fixed fallbacks.
 */
#include "superstars/rules/moves/AbilityItem.h"

#include "battle/fight/rules/buffs/CombatantBuffs.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "superstars/rules/RecordFields.h"
#include "superstars/tables/upgrades/AbilityUpgradeCostData.h"

namespace {

int Interpolate(const MinMaxVal& range, float growth) {
    // The cast cuts the fraction, so 15.5 becomes 15.
    return static_cast<int>(range.GetInterpolatedParamsValue(growth));
}

const AbilityData* FindForm(std::string_view id, bool isPassive) {
    if (isPassive) return PassiveAbilityDataManager::Instance().GetData(id, AllowNull);
    return AbilityDataManager::Instance().GetData(id, AllowNull);
}

}  // namespace

AbilityItem::AbilityItem(const AbilityData* form, bool isPassive, bool isConsumable)
    : Form(form), isPassive(isPassive), isConsumable(isConsumable) {}

AbilityItem::AbilityItem(std::string_view abilityID, bool isPassive)
    : AbilityItem(FindForm(abilityID, isPassive), isPassive) {}

AbilityItem AbilityItem::Deserialize(const JsonObject& record, bool isPassive) {
    AbilityItem move(ReadRecordField<std::string>(record, "ID", ""), isPassive);
    move.storedLevel = ReadRecordField(record, "Level", 1);
    return move;
}

void AbilityItem::SaveToDict(JsonObject& record) const {
    record["ID"] = Form ? Form->ID : "";
    // The stored level is saved without the bonus. Otherwise a bonus would become permanent and be
    // added again after loading.
    record["Level"] = storedLevel;
}

AbilityType AbilityItem::Type() const {
    if (!Form) return AbilityType::None;
    const auto flagIf = [](bool holds, AbilityType flag) { return holds ? static_cast<int>(flag) : 0; };
    // The flags are combined as bits, so a move can be a finisher and defensive at once.
    return AbilityType(flagIf(Form->AutomaticPin, AbilityType::Finisher) |
                       flagIf(Form->TriggerScript() == "GenericSubmission", AbilityType::Submission) |
                       flagIf(Form->Defensive, AbilityType::Defensive));
}

const PassiveAbilityData* AbilityItem::GetPassiveForm() const {
    return isPassive ? dynamic_cast<const PassiveAbilityData*>(Form) : nullptr;
}

bool AbilityItem::isPassiveDuringTurn() const {
    const PassiveAbilityData* passive = GetPassiveForm();
    return passive && (passive->BattlePhase == AbilityBattlePhase::TurnStart ||
                       passive->BattlePhase == AbilityBattlePhase::TurnEnd);
}

std::string AbilityItem::GetAbilityIdWithRarity(std::string id, int rarity) {
    const std::string stars = std::to_string(rarity);
    // Replaces the digit in names such as "Punch_3Star", which becomes "Punch_5Star" for rarity 5.
    // The search starts at 2 so that the two characters before the match exist. It resumes past
    // the S of "Star" even when a longer number has shifted the text. In "_12Star" the digit does
    // not follow the underscore directly, so that name stays as it is.
    for (size_t at = id.find("Star", 2); at != std::string::npos; at = id.find("Star", at + stars.size())) {
        if (id[at - 2] == '_' && id[at - 1] >= '0' && id[at - 1] <= '9') id.replace(at - 1, 1, stars);
    }
    return id;
}

int AbilityItem::AbilityLevel() const {
    if (!getAbilityLevelBonusCallback) return storedLevel;
    if (!Form) return 1;
    // A stored level of 8 with a bonus of 5 and a maximum of 10 gives 10. The lower bound is
    // applied last, so a negative bonus cannot push the level below 1.
    return std::max(1, std::min(storedLevel + getAbilityLevelBonusCallback(Form->CostType), Form->MaxLevel));
}

float AbilityItem::GetLevelGrowth(int level, int maxLevel) {
    // Level 6 of 11 gives 0.5. A move with a single level counts as fully grown, which also avoids
    // a division by zero.
    return maxLevel < 2 ? 1 : static_cast<float>(level - 1) / static_cast<float>(maxLevel - 1);
}

float AbilityItem::LevelGrowth() const {
    return Form ? GetLevelGrowth(AbilityLevel(), Form->MaxLevel) : 0;
}

float AbilityItem::NextLevelGrowth() const {
    // The next level is not capped, so at level 10 of 10 this returns 10/9, slightly more than 1.
    return Form ? GetLevelGrowth(AbilityLevel() + 1, Form->MaxLevel) : 0;
}

bool AbilityItem::isUpgradeAvailable(const WrestlerItem& wrestler) const {
    if (!Form) return false;
    // The costs are looked up by the current level, bonus included. No entry means that no upgrade
    // is offered.
    const auto* cost = AbilityUpgradeCostDataManager::Instance().GetEntry(Form->Pattern, AbilityLevel());
    return cost && cost->hasEnoughCurrencyForUpgrade(wrestler);
}

int AbilityItem::Cost1() const {
    return Form ? Interpolate(Form->Cost1, LevelGrowth()) : 1;
}

int AbilityItem::CoolDown() const {
    return Form ? Interpolate(Form->Cooldown, LevelGrowth()) : 0;
}

int AbilityItem::Damage() const {
    return GetScript() ? CalcDamage(*GetScript()) : 0;
}

int AbilityItem::NextLevelDamage() const {
    return GetScript() ? CalcDamage(*GetScript(), NextLevelGrowth()) : 0;
}

int AbilityItem::TalentScoreAbility() const {
    if (!Form) return 0;
    const int span = Form->MaxTalentScoreAbility - Form->MinTalentScoreAbility;
    return Form->MinTalentScoreAbility + static_cast<int>(LevelGrowth() * static_cast<float>(span));
}

int AbilityItem::CalcDamage(const TriggerScriptData& script, float growth) const {
    return GetTriggerVal(0, script, growth);
}

int AbilityItem::GetTriggerVal(int number, const TriggerScriptData& script, float growth,
                               const CombatantBuffs* inBattle) const {
    const TriggerRange& range = script.GetVariant(VariantNo).GetRange(number);
    // A negative growth stands for the move's current level. 0 is a real growth, that of level 1.
    const int value = Interpolate(range, growth >= 0 ? growth : LevelGrowth());
    // Battle buffs touch only ranges marked as damage; other values leave here as interpolated.
    if (!inBattle || !range.isDamage) return value;
    return inBattle->ApplyDamage(value, script.SecondlyEffect, GemType::None, GemModifier::None);
}
