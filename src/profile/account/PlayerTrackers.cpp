#include "profile/account/PlayerTrackers.h"

int PlayerTrackers::GetAccumulatedExperience(std::string_view key) const {
    const auto found = FTETracker.find(key);
    return found == FTETracker.end() ? 0 : found->second;
}

void PlayerTrackers::SetSSBadgeStackInfo(const std::string& key, const std::string& groupId, int value) {
    if (value != 0) SetExperience(key + groupId, value);
}

int PlayerTrackers::GetSSBadgeStackInfo(const std::string& key, const std::string& groupId) const {
    return GetAccumulatedExperience(key + groupId);
}

std::vector<std::string> PlayerTrackers::GetPurchasedIDs() const {
    std::vector<std::string> ids;
    for (const auto& [id, count] : PurchaseTracker) ids.push_back(id);
    return ids;
}
