#pragma once

#include "core/tables/DataManager.h"

/// A role in a faction, and what it allows.
class FactionPermissionData : public LoadableData {
public:
    /// A text key or a plain text.
    std::string RoleName;
    /// The smaller one is the higher role.
    int FactionRank = 999999;
    bool EditFactionDetails = false;
    bool EditFactionStatus = false;
    bool SendMessage = false;
    bool MemberKick = false;
    bool MemberPromote = false;
    bool MemberPromoteToLeader = false;
    bool MemberDemote = false;
    bool MemberAccept = false;

    std::string GetName() const;
    void Populate(const JsonObject& row) override;
};

/// The roles of all factions.
class FactionPermissionsDataManager : public DataManager<FactionPermissionsDataManager, FactionPermissionData> {
public:
    FactionPermissionsDataManager() : DataManager("db_FactionPermission.json") {}

    /// Returns the role that is `steps` above another one, or below it for a negative number. It stops at both ends. A
    /// role that does not exist gives the lowest; null stands for an empty table.
    const FactionPermissionData* GetTargetRole(std::string_view role, int steps) const;
    /// These two are empty for an empty table.
    std::string GetHighestRole() const;
    std::string GetLowestRole() const;
    /// A role that does not exist ranks below all others.
    int GetRank(std::string_view role) const;

private:
    /// The lowest role comes first.
    std::vector<const FactionPermissionData*> GetLadder() const;
};
