#include "social/factions/FactionEvents.h"

#include "modes/pvp/IPvp.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/tables/FactionPermissionData.h"

void Analytics::TrackAllianceDataV2(std::string_view type, JsonObject extra, const AllianceData* faction) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    if (!faction && factions) faction = factions->GetPlayerAlliance().get();
    if (!faction) return;

    const FactionPermissionData& role = factions->GetPermissions();
    extra["type"] = type;
    if (const auto tournament = Neighbour<IPvp>().GetActiveTournament()) {
        extra["season_id"] = tournament->seasonId;
        extra["tournament_id"] = tournament->tournamentId;
    }
    extra["members"] = faction->MemberCount;
    extra["privacy"] = faction->RecruitmentStatus;
    extra["role"] = role.ID.empty() ? "None" : role.ID;
    GRAnalyticsManager::Instance()->TrackEvent("alliance", std::move(extra));
}

void Analytics::SetFactionProperties() {
    const Ref<GRAnalyticsManager> analytics = GRAnalyticsManager::Instance();
    const AlliancePtr& faction = AllianceManager::Instance()->GetPlayerAlliance();
    if (!faction) {
        for (const char* name : {"alliance_members", "alliance_rank", "role", "alliance_id"})
            analytics->ClearProperty(name);
        return;
    }
    const FactionPermissionData& role = AllianceManager::Instance()->GetPermissions();
    if (!role.ID.empty()) {
        analytics->SetProperty("alliance_rank", role.FactionRank);
        analytics->SetProperty("role", ToWire(role.ID));
    }
    analytics->SetProperty("alliance_members", faction->MemberCount);
    analytics->SetProperty("alliance_id", ToWire(faction->ID));
}
