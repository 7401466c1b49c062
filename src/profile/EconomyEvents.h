#pragma once

#include <string_view>

#include "core/json/Json.h"

class GRAnalyticsTransaction;
class RewardEntry;
class WrestlerItem;

// What the player gains, spends and recruits: as events, and as the attributes by which players are segmented.
namespace Analytics {

/// The change of one item. The name may be a text key.
void TrackGameTransaction(std::string_view itemId, std::string_view itemName, double quantity, double balance,
                          const GRAnalyticsTransaction& transaction);
void TrackCurrencyTransaction(std::string_view currencyId, int change, int total,
                              const GRAnalyticsTransaction& transaction);
/// Reports every currency that a new player holds as a reward of the tutorial.
void TrackStartingQuantities();
/// One event for each reward of a pull.
void TrackGacha(std::string_view gachaId, const RewardEntry& reward, int packCount, bool usedToken,
                std::string_view transactionId);
void TrackWrestlerRecruitGameTransaction(const WrestlerItem& wrestler, const GRAnalyticsTransaction& transaction);
void TrackUnlockCharacter(std::string_view wrestlerId, int rosterSize);
void TrackPlayerLevelup(int level, double secondsSinceLastLevelup);

// A screen calls these two before it asks for an upgrade, so that the event can tell the stats before and the price.
void TakeCharacterStatsSnapshot(const WrestlerItem& wrestler);
void SetCharacterUpgradeCost(int cost);
void TrackCharacterProgression(const WrestlerItem& wrestler, std::string_view progressionType, int baseRarity,
                               std::string_view transactionId);
void TrackCharacterLevelup(const WrestlerItem& wrestler, std::string_view transactionId);
void TrackCharacterGearEquip(const WrestlerItem& wrestler, std::string_view transactionId);
void TrackCharacterGearLevelUpgrade(const WrestlerItem& wrestler, std::string_view transactionId);
/// The wrestler has his new form by then.
void TrackCharacterPromote(const WrestlerItem& wrestler, std::string_view transactionId);
void TrackCharacterActivate(const WrestlerItem& wrestler, std::string_view transactionId);

/// Has the player's variables fetched again a little later, once for all calls until then.
void UpdateSegmentationVariables();
/// With `forceUpdate`, it also calls `UpdateSegmentationVariables`.
void SetUserAttributeForRemoteVars(std::string_view name, JsonValue value, bool forceUpdate);
/// Called once the profile is loaded: brings the user properties and attributes up to date that belong to the player
/// and to this device.
void SetDevicePropertiesForUser();
/// Sets the attributes for the balances, the level and the roster's size.
void ForceUpdateUserAttributeForRemoteVars();
/// Sets the attributes for the roster's size and its strongest superstar.
void SetUserAttributeForRemoteVarsSS();
/// Sets the attributes for the roster's talent, classes, rarities and gear levels.
void TrackRemoteVarsRoster();
void TrackRemoteVarsLastRecruite(const WrestlerItem& wrestler);
/// Like `TriggerInterstitialForRemoteVars`, for a moment that is about one superstar.
void TriggerSuperstarInterstitial(std::string name, const WrestlerItem& wrestler);

}  // namespace Analytics
