#include "social/feud/tiles/FeudScoreTiles.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "social/feud/SampleFeud.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/CountUp.h"

namespace {

void FillFactionTileSample(FactionFeudFactionTileScript& tile) {
    MakeSampleFeud(FactionFeudManager::State::Inactive);
    tile.PopulateLeaderboard(FactionFeudManager::Instance()->GetLeaderboard().front(), true);
}

void FillMemberScoreSample(FeudMemberScoreTile& tile) {
    MakeSampleFeud(FactionFeudManager::State::Inactive);
    tile.Populate(FactionFeudManager::Instance()->GetMemberLeaderboard().front());
}

}  // namespace

COMPONENT(FeudSideScore);
SCREEN("frontEnd_factionfeud_faction_tile", FactionFeudFactionTileScript, FillFactionTileSample);
SCREEN("frontEnd_factionfeud_score_tile", FeudMemberScoreTile, FillMemberScoreSample);

void FactionFeudFactionTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, rankMark, MyFactionFlag, val_Rank, val_FactionName, val_FactionLevel, val_FactionMembers, val_WarScore,
           factionImage);
}

void FactionFeudFactionTileScript::PopulateLeaderboard(const FactionFeudLeaderboardEntryData& entry, bool isOwn) {
    ShowPicture(AllianceLogoDataManager::Instance().GetPicture(entry.logo), factionImage);
    rankMark->SetActive(entry.rank > 0);
    val_Rank->SetText(FillText("{0}", {entry.rank}));
    val_FactionName->SetText(entry.name);
    val_FactionLevel->SetText(FillText("{0}", {entry.level}));
    val_FactionMembers->SetText(FillText("{0}", {entry.memberCount}));
    val_WarScore->Set(entry.score);
    MyFactionFlag->SetActive(isOwn);
}

void FactionFeudFactionTileScript::PopulateTeam(const FactionFeudMatchup& team) {
    PopulateLeaderboard({.name = team.factionName,
                         .logo = team.factionLogo,
                         .level = team.factionLevel,
                         .memberCount = team.factionCount,
                         .score = team.factionWarScore},
                        false);
}

void FeudSideScore::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, factionName, crest, score);
}

void FeudSideScore::Show(const FactionFeudMatchup& team) {
    factionName->SetText(team.factionName);
    ShowPicture(AllianceLogoDataManager::Instance().GetPicture(team.factionLogo), crest);
    score->CountTo(team.GetBrawlWarScore());
}

void FeudMemberScoreTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ownGround, rankText, memberName, roleText, warScoreText);
}

void FeudMemberScoreTile::Populate(const FactionFeudLeaderboardMemberEntryData& entry) {
    const FactionPermissionData* role = FactionPermissionsDataManager::Instance().GetData(entry.role, AllowNull);
    ownGround->SetActive(entry.name == GRPlayerData::Current().MultiplayerPlayerName);
    rankText->SetText(FillText("{0}", {entry.rank}));
    memberName->SetText(entry.name);
    roleText->SetText(role ? FillText("!!FF_MEMBER_ROLE", {role->GetName(), entry.level}) : "");
    warScoreText->Set(entry.score);
}
