#pragma once

#include <map>
#include <string>
#include <vector>

/// What the player has done, bought and seen, as counts by key. A key that is absent counts as 0. Nothing here
/// saves the profile.
struct PlayerTrackers {
    using Counts = std::map<std::string, int, std::less<>>;

    /// The keys of a superstar's badges, which the id of its group follows.
    static constexpr const char* SS_MOVE_BADGE_HEADER = "SSBadge_Move";
    static constexpr const char* SS_TRAINER_BADGE_HEADER = "SSBadge_Trainer";

    /// First-time experiences, and the superstars' badges.
    Counts FTETracker;
    Counts PurchaseTracker;
    /// The weapons that the player has seen, by unique id.
    Counts NewWeaponTracker;

    bool IsExperienced(std::string_view key) const { return GetAccumulatedExperience(key) > 0; }
    void SetExperience(const std::string& key, int value = 1) { FTETracker[key] = value; }
    void ClearExperience(const std::string& key) { FTETracker.erase(key); }
    /// Returns the new total.
    int AccumulateExperience(const std::string& key, int value) { return FTETracker[key] += value; }
    int GetAccumulatedExperience(std::string_view key) const;

    /// A value of 0 leaves the badge as it is.
    void SetSSBadgeStackInfo(const std::string& key, const std::string& groupId, int value);
    void ClearSSBadgeStackInfo(const std::string& key, const std::string& groupId) { ClearExperience(key + groupId); }
    int GetSSBadgeStackInfo(const std::string& key, const std::string& groupId) const;

    /// Counts one more purchase and returns the total.
    int AccumulatePurchaseTracker(const std::string& key) { return ++PurchaseTracker[key]; }
    std::vector<std::string> GetPurchasedIDs() const;

    void SetWeaponNotNewStatus(const std::string& uniqueId) { NewWeaponTracker[uniqueId] = 1; }
    void ClearWeaponNotNewStatus(const std::string& uniqueId) { NewWeaponTracker.erase(uniqueId); }
    bool IsWeaponNew(std::string_view uniqueId) const { return !NewWeaponTracker.contains(uniqueId); }
};
