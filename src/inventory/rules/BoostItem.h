#pragma once

#include "inventory/tables/BoostData.h"

/// One boost that a player holds or a wrestler carries: a row of the boost table and the time for which it lasts.
class BoostItem {
public:
    std::string ID;
    /// Null for a saved boost whose row no longer exists.
    const BoostData* data = nullptr;
    Boost_Duration_Type duration_type = Boost_Duration_Type::OneTime;
    Boost_Event_Type event_type = Boost_Event_Type::Both;
    /// The picture's path.
    std::string logo;
    DateTime start = zeroDateTime;
    DateTime end = zeroDateTime;

    BoostItem() = default;
    explicit BoostItem(const BoostData& row);

    /// Reads a saved boost. Only one-time boosts are saved, so it comes back as one.
    static BoostItem Deserialize(const JsonObject& record);
    void SaveToDict(JsonObject& record) const;

    /// A boost for PVP is not legal in the campaign, nor the other way round.
    bool IsEventTypeLegal(MatchMode mode) const;
};

// The player's one-time boosts are the list that the profile saves.

/// Starts a boost that lasts for the row's hours from now. A row of any other duration type adds nothing.
void AddOneTimeBoost(std::vector<BoostItem>& oneTimeBoosts, const BoostData& row);
/// Drops the boosts that have run out. The profile calls this before it writes the list.
void SaveOneTimeBoosts(std::vector<BoostItem>& oneTimeBoosts);
/// The one-time boosts that still run, then the table's lasting boosts and its running limited-time ones.
std::vector<BoostItem> GetLegalBoosts(std::vector<BoostItem> oneTimeBoosts);
