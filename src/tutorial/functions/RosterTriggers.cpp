// Lessons that wait for something that the player's wrestlers, weapons or items can do.

#include "profile/PlayerInfoScript.h"
#include "profile/inventory/ConsumableAmounts.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// Whom a condition asks about.
enum class CharacterStateType { Owned, Team, Current };
ENUM_NAMES(CharacterStateType, Owned, Team, Current);

const GRResourceData& Inventory() {
    return GRResourceData::Current();
}

bool IsInTeam(const WrestlerItem& wrestler) {
    return GRResourceData::IsWrestlerSetInStateData(wrestler);
}

std::vector<WrestlerPtr> ListWrestlers(CharacterStateType whom) {
    if (whom == CharacterStateType::Current) return {Inventory().GetCurrentWrestler()};
    std::vector<WrestlerPtr> wrestlers(Inventory().GetWrestlers().begin(), Inventory().GetWrestlers().end());
    if (whom == CharacterStateType::Team)
        std::erase_if(wrestlers, [](const WrestlerPtr& wrestler) { return !IsInTeam(*wrestler); });
    return wrestlers;
}

/// "Team" first, and at `groupIndex` the group of the wrestler who is meant; without it, any will do.
bool IsAnyReady(const TutorialArguments& arguments, int groupIndex,
                const std::function<bool(const WrestlerItem&)>& isReady) {
    const std::string groupId = arguments.GetString(groupIndex);
    const auto isMeant = [&](const WrestlerPtr& wrestler) {
        return wrestler && (groupId.empty() || wrestler->Form->SSGroupID == groupId) && isReady(*wrestler);
    };
    return std::ranges::any_of(ListWrestlers(arguments.GetEnum(0, CharacterStateType::Owned)), isMeant);
}

bool AbilityUpgradeReady(const TutorialArguments& arguments) {
    return IsAnyReady(arguments, 2, [](const WrestlerItem& wrestler) { return wrestler.IsMoveUpgradeAvailable(); });
}

bool GearUpgradeReady(const TutorialArguments& arguments) {
    return IsAnyReady(arguments, 1, WrestlerGear::CanUpgradeGear);
}

bool GearEquipReady(const TutorialArguments& arguments) {
    return IsAnyReady(arguments, 1,
                      [](const WrestlerItem& wrestler) { return WrestlerGear::GetEquippableGearCount(wrestler) > 0; });
}

/// The second argument is the rarity that the wrestler would reach.
bool CharacterEnhanceReady(const TutorialArguments& arguments) {
    return IsAnyReady(arguments, 2, [&](const WrestlerItem& wrestler) {
        const CurrencyData* shard = wrestler.Form->ShardType;
        return wrestler.CanPromote() && wrestler.Form->Rarity + 1 == arguments.GetInt(1) && shard &&
               Inventory().GetCurrencyAmount(shard->ID) >= wrestler.Form->PromotionShardCost;
    });
}

WrestlerPtr FindOwned(const TutorialArguments& arguments) {
    return Inventory().GetWrestlerBySSGroupID(arguments.GetString(0));
}

bool CharacterOwn(const TutorialArguments& arguments) {
    return FindOwned(arguments) != nullptr;
}

bool CharacterInTeam(const TutorialArguments& arguments) {
    const WrestlerPtr wrestler = FindOwned(arguments);
    return wrestler && IsInTeam(*wrestler);
}

bool CharacterCurrent(const TutorialArguments& arguments) {
    const WrestlerPtr wrestler = FindOwned(arguments);
    return wrestler && wrestler == Inventory().GetCurrentWrestler();
}

/// "form,true": whether the popup before a level shows that wrestler.
bool CharSelected(const TutorialArguments& arguments) {
    const WrestlerPtr current = Inventory().GetCurrentWrestler();
    const bool isSelected = current && current->Form->ID == arguments.GetString(0);
    return UIManager::Instance()->IsOpen("battle_prebattle_popup") && isSelected == arguments.GetBool(1);
}

bool IsCarried(const WeaponItem& weapon) {
    return Inventory().GetWrestlerWithWeapon(&weapon) != nullptr;
}

bool Suits(const WeaponItem& weapon, const WrestlerItem& wrestler) {
    return weapon.Weapon->Color == wrestler.Form->GetCharacterClass();
}

/// The wrestler is in the team without a weapon, and one of his class lies ready.
bool WeaponEquip(const TutorialArguments& arguments) {
    const WrestlerPtr wrestler = FindOwned(arguments);
    if (!wrestler || !IsInTeam(*wrestler) || wrestler->GetEquippedWeapon()) return false;
    return std::ranges::any_of(Inventory().Weapons, [&](const auto& entry) {
        return !IsCarried(*entry.second) && Suits(*entry.second, *wrestler);
    });
}

/// One weapon is carried, and another one could make it better.
bool WeaponImprove(const TutorialArguments&) {
    const auto carried =
        std::ranges::count_if(Inventory().Weapons, [](auto& entry) { return IsCarried(*entry.second); });
    return carried > 0 && carried < std::ssize(Inventory().Weapons);
}

bool HasEquippableWeapon(const TutorialArguments&) {
    return std::ranges::any_of(Inventory().GetWrestlers(), [](const WrestlerPtr& wrestler) {
        return std::ranges::any_of(Inventory().Weapons, [&](auto& entry) { return Suits(*entry.second, *wrestler); });
    });
}

bool WeaponTotalPower(const TutorialArguments& arguments) {
    int power = 0;
    for (const auto& [id, weapon] : Inventory().Weapons) power += weapon->Talent();
    return power >= arguments.GetInt(0, std::numeric_limits<int>::max());
}

bool WeaponCount(const TutorialArguments& arguments) {
    return std::ssize(Inventory().Weapons) >= arguments.GetInt(0, std::numeric_limits<int>::max());
}

bool PlayerLevel(const TutorialArguments& arguments) {
    return GRPlayerData::Current().currentLevel == arguments.GetInt(0, 1);
}

/// The player has at least so much of a currency.
bool InventoryAmount(const TutorialArguments& arguments) {
    return Inventory().GetCurrencyAmount(arguments.GetString(0)) >= arguments.GetInt(1, 1);
}

bool ItemRewarded(const TutorialArguments& arguments) {
    return ConsumableAmounts::GetConsumableBoostAmount(arguments.GetString(0)) >= 0;
}

/// "true,1": more than one consumable is chosen for the next fight. "false,1": less than one.
bool ConsumableEquipped(const TutorialArguments& arguments) {
    const auto isKnown = [](const std::string& id) {
        return !ConsumableAmounts::GetConsumableBoostCurrencyID(id).empty();
    };
    const auto chosen = std::ranges::count_if(GRPlayerData::Current().SelectedConsumableIDs, isKnown);
    const int count = arguments.GetInt(1, std::numeric_limits<int>::max());
    return arguments.GetBool(0) ? chosen > count : chosen < count;
}

const TutorialTriggers rosterTriggers{
    {"AbilityUpgradeReady", AbilityUpgradeReady},
    {"GearUpgradeReady", GearUpgradeReady},
    {"GearEquipReady", GearEquipReady},
    {"CharacterEnhanceReady", CharacterEnhanceReady},
    {"CharacterOwn", CharacterOwn},
    {"CharacterInTeam", CharacterInTeam},
    {"CharacterCurrent", CharacterCurrent},
    {"CharSelected", CharSelected},
    {"WeaponEquip", WeaponEquip},
    {"WeaponImprove", WeaponImprove},
    {"HasEquippableWeapon", HasEquippableWeapon},
    {"WeaponTotalPower", WeaponTotalPower},
    {"WeaponCount", WeaponCount},
    {"PlayerLevel", PlayerLevel},
    {"InventoryAmount", InventoryAmount},
    {"ItemRewarded", ItemRewarded},
    {"ConsumableEquipped", ConsumableEquipped},
};

const TutorialConditions rosterConditions{{"IsCharacterOwned", CharacterOwn}};

}  // namespace
