#include "social/factions/tables/FactionPermissionData.h"

#include "core/json/FieldReaders.h"
#include "core/text/QelLocalization.h"
#include "profile/tables/Cells.h"
#include "social/factions/rules/AllianceUserData.h"

TABLE(FactionPermissionsDataManager);

void FactionPermissionData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "RoleID");
    RoleName = QZUtils::LoadString(row, "RoleName", ID);
    FactionRank = QZUtils::LoadInt(row, "FactionRank", FactionRank);
    const auto allows = [&](const char* column) { return QZUtils::LoadBool(row, column, false); };
    EditFactionDetails = allows("EditFactionDetails");
    EditFactionStatus = allows("EditFactionStatus");
    // Not every table says who may write to all members.
    SendMessage =
        QZUtils::LoadBool(row, "SendFactionMessage", ID == FactionRoles::Leader || ID == FactionRoles::Officer);
    MemberKick = allows("MemberKick");
    MemberPromote = allows("MemberPromote");
    MemberPromoteToLeader = allows("MemberPromoteLeader");
    MemberDemote = allows("MemberDemote");
    MemberAccept = allows("MemberAccept");
}

std::string FactionPermissionData::GetName() const {
    return QelLocalization::Get(RoleName);
}

std::vector<const FactionPermissionData*> FactionPermissionsDataManager::GetLadder() const {
    std::vector<const FactionPermissionData*> ladder = GetDatabase();
    std::ranges::stable_sort(ladder, std::greater(), &FactionPermissionData::FactionRank);
    return ladder;
}

const FactionPermissionData* FactionPermissionsDataManager::GetTargetRole(std::string_view role, int steps) const {
    const std::vector<const FactionPermissionData*> ladder = GetLadder();
    if (ladder.empty()) return nullptr;
    const auto current = std::ranges::find(ladder, role, &FactionPermissionData::ID);
    if (current == ladder.end()) return ladder.front();
    const auto target = current - ladder.begin() + steps;
    return ladder[std::clamp<ptrdiff_t>(target, 0, std::ssize(ladder) - 1)];
}

std::string FactionPermissionsDataManager::GetHighestRole() const {
    const auto ladder = GetLadder();
    return ladder.empty() ? "" : ladder.back()->ID;
}

std::string FactionPermissionsDataManager::GetLowestRole() const {
    const auto ladder = GetLadder();
    return ladder.empty() ? "" : ladder.front()->ID;
}

int FactionPermissionsDataManager::GetRank(std::string_view role) const {
    const FactionPermissionData* row = GetData(role, AllowNull);
    return row ? row->FactionRank : std::numeric_limits<int>::max();
}
