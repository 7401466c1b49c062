#include "social/factions/rules/AllianceUserData.h"

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/LastTime.h"
#include "profile/rules/CountdownTexts.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

const FactionPermissionsDataManager& Roles() {
    return FactionPermissionsDataManager::Instance();
}

/// Some servers tell a member's rank, or name his role there.
std::string FindRole(std::optional<int> rank, const std::optional<std::string>& name) {
    const FactionPermissionData* role =
        Roles().Find([&](const FactionPermissionData& row) { return row.FactionRank == rank || row.ID == name; });
    return role ? role->ID : FactionRoles::Recruit;
}

}  // namespace

void AllianceUserData::FavoriteSS::Describe(WireFields& f) {
    f.Optional("id", SSID);
    f.Optional("talent", Talent);
    f.Optional("started_rarity", StartedRarity);
}

void AllianceUserData::Describe(WireFields& f) {
    f.Optional("id", Id);
    f.Optional("name", Name);
    std::optional<int> rank;
    std::optional<std::string> nameOfRank;
    f.IfFits("rank", rank);
    f.IfFits("rank", nameOfRank);
    f.Optional("role", Role, FindRole(rank, nameOfRank));
    f.Optional("last_online", LastOnline);
    f.Optional("level", PlayerLevel);
    f.Optional("power", PlayerPower);
    f.Optional("superstar_count", RosterCount);
    f.Optional("guild_heal_count", TotalHealCount);
    f.Optional("top_superstars", FavoriteSSList);
    f.Optional("highest_quest_ids", PVE_HighestIDS);
    f.Optional("profile_picture", ProfilePicID);
    f.Optional("xp", PVEProgress);
    f.Optional("fame", PVPFame);
    f.Optional("elo", PVPNotoriety);
    f.Optional("highest_elo", PVPHighestNotoriety);
    f.Optional("league_id", PVPLeagueID);
    f.Optional("fc_win", FightCardMatchWin);
    f.Optional("fc_point_lifetime", FightCardTotalPointInLifeTime);
    f.Optional("syndicate_id", AllianceID);
}

void AllianceUserData::SetRoster(const IWrestlerOwner& player) {
    std::vector<WrestlerPtr> wrestlers(player.GetWrestlers().begin(), player.GetWrestlers().end());
    std::ranges::stable_sort(wrestlers, std::greater(), [](const WrestlerPtr& wrestler) { return wrestler->Talent(); });
    RosterCount = static_cast<int>(wrestlers.size());
    PlayerPower = 0;
    FavoriteSSList.clear();
    for (const WrestlerPtr& wrestler : wrestlers) {
        PlayerPower += wrestler->Talent();
        if (FavoriteSSList.size() < favoriteCount)
            FavoriteSSList.push_back({wrestler->Form->ID, wrestler->Talent(), wrestler->Form->Rarity});
    }
}

int AllianceUserData::GetRank() const {
    return Roles().GetRank(Role);
}

std::string AllianceUserData::GetRoleName() const {
    const FactionPermissionData* role = Roles().GetData(Role, AllowNull);
    return role ? role->GetName() : QelLocalization::Get("!!ALLIANCE_RANK_RECRUITS");
}

bool AllianceUserData::IsOnline() const {
    // The game reports every few minutes that it still runs, and the report may be a little late.
    constexpr int64_t graceSeconds = 30;
    if (LastOnline <= 0) return LastOnline == 0;
    return QZUtils::GetSecondsSince(LastOnline / 1000) < int64_t{60} * MiscParams::DurationAsOnline() + graceSeconds;
}

std::string AllianceUserData::GetLastOnlineText() const {
    if (IsOnline()) return QelLocalization::Get("!!ONLINE");
    if (LastOnline < 0) return QelLocalization::Get("!!OFFLINE");
    const DateTime seen{std::chrono::milliseconds(LastOnline)};
    return FillText("!!NAMED_VALUE", {QelLocalization::Get("!!LAST_ONLINE"), CountdownTexts::BuildTimeAgoString(seen)});
}

std::string AllianceUserData::GetPromotedRole() const {
    const FactionPermissionData* role = Roles().GetTargetRole(Role, 1);
    return role ? role->ID : FactionRoles::Recruit;
}

std::string AllianceUserData::GetDemotedRole() const {
    const FactionPermissionData* role = Roles().GetTargetRole(Role, -1);
    return role ? role->ID : FactionRoles::Recruit;
}
