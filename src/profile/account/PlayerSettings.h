#pragma once

#include <set>

#include "engine/base/EnumNames.h"

// clang-format off
enum class DisableWarningType {
    Health, Talent, Advantage, Consumable, SetTrainer, TrainerInTrain, TrainerNoBuff, TrainerDisAdvantage,
    SetNoBuffEffectTrainer, TrainerInActiveContract
};
enum class DisableNotificationType {
    CashContractBagReady, WrestlerFullHealthAll, NewDailyPatrol, FreeLoot, FeudEnded, NewLTE, Inactive, HealthMax, RBE,
    NewLevels, NoHealthShare, NewToC, AdsTheater, SeasonStore, WinStreaks, PiggyBank
};
// clang-format on
enum class RosterSortType { Stardom, Class, Talent, Level, CollectionID, Upgrades };

ENUM_NAMES(DisableWarningType, Health, Talent, Advantage, Consumable, SetTrainer, TrainerInTrain, TrainerNoBuff,
           TrainerDisAdvantage, SetNoBuffEffectTrainer, TrainerInActiveContract);
ENUM_NAMES(DisableNotificationType, CashContractBagReady, WrestlerFullHealthAll, NewDailyPatrol, FreeLoot, FeudEnded,
           NewLTE, Inactive, HealthMax, RBE, NewLevels, NoHealthShare, NewToC, AdsTheater, SeasonStore, WinStreaks,
           PiggyBank);
ENUM_NAMES(RosterSortType, Stardom, Class, Talent, Level, CollectionID, Upgrades);

/// The player's choices that follow the account from device to device.
struct PlayerSettings {
    /// The warnings and the kinds of local notification that the player has switched off.
    std::set<DisableWarningType> DisableWarnings;
    std::set<DisableNotificationType> disableNotifications;
    bool LocalNotificationsEnabled = true;
    RosterSortType rosterSortType = RosterSortType::Stardom;
    bool rosterReverseSort = false;
};
