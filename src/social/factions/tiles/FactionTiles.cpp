#include "social/factions/tiles/FactionTiles.h"

#include "core/text/FillText.h"
#include "core/text/TextFormat.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "services/platform/IAgeGate.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/RecruitmentStatus.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillFactionSample(FactionTileController& tile) {
    tile.Populate(MakeSampleFaction());
}

void FillLogoSample(FactionLogoTileController& tile) {
    MakeSampleFaction();
    tile.Populate(AllianceLogoDataManager::Instance().GetDefaultLogoData(), true);
}

}  // namespace

SCREEN("frontEnd_tile_faction", FactionTileController, FillFactionSample);
SCREEN("frontEnd_tile_faction_logo", FactionLogoTileController, FillLogoSample);

void FactionTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, factionName, factionRecruiteMessage, memberCount, status, helpsPerWeek, logo);
}

void FactionTileController::Populate(const AlliancePtr& newFaction) {
    faction = newFaction;
    factionName->SetText(faction->Name);
    // A player who is too young for social networks sees nothing that other players have written.
    factionRecruiteMessage->SetText(Neighbour<IAgeGate>().IsSocialNetworkLocked() ? "" : faction->Description);
    memberCount->SetText(FillText("{0} / {1}", {faction->MemberCount, faction->MaxMemberCount}));
    helpsPerWeek->SetText(EngineUtils::FormatTruncateLargeNum(static_cast<int64_t>(faction->HelpWeeklyAvg)));
    status->SetTemplateText(RecruitmentStatus::Of(*faction).title);
    ShowPicture(AllianceLogoDataManager::Instance().GetPicture(faction->Symbol), logo);
}

void FactionLogoTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, logoImage, selected, lockIcon, priceMark);
}

void FactionLogoTileController::Populate(const AllianceLogoData* newLogo, bool isSelected) {
    logo = newLogo;
    ShowPicture(logo->Filename, logoImage);
    selected->SetActive(isSelected);
    const bool isUnlocked = logo->IsUnlocked(GetWearer().Level);
    lockIcon->SetActive(!isUnlocked);
    priceMark->SetActive(isUnlocked && !GetWearer().IsLogoAvailable(logo->Filename));
}

const AllianceData& FactionLogoTileController::GetWearer() {
    static const AllianceData newFaction;
    const AlliancePtr& own = AllianceManager::Instance()->GetPlayerAlliance();
    return own ? *own : newFaction;
}
