#include "roster/screens/collection/RosterCells.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "roster/rules/RosterListing.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "superstars/WrestlerDisplay.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/SSGroupData.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

/// A boost that lasts longer shows no countdown.
constexpr std::chrono::days longestCountdown{365};

void FillSectionSample(RosterInventorySectionScript& heading) {
    heading.Populate({.title = "!!ROSTER_SEC_OWNED"}, "8 / 12");
    heading.ShowTotalTalent(123'456);
}

void FillBoostSample(RosterBoostTitleScript& heading) {
    heading.Populate({.title = "!!BOOST_GOLDEN_OLDIES",
                      .description = QelLocalization::Get("!!BOOST_GOLDEN_OLDIES_DESC"),
                      .family = "!!ALL_CHARACTER",
                      .endTime = QZUtils::ServerTimeUtc() + std::chrono::hours(30)});
}

void FillCategorySample(RosterInventoryCategoryTileScript& place) {
    place.ShowLink({.link = EraAndStableDataManager::Instance().GetData("Era_Neon")});
}

}  // namespace

SCREEN("frontEnd_roster_inventory_section", RosterInventorySectionScript, FillSectionSample);
SCREEN("frontEnd_roster_inventory_boost_title", RosterBoostTitleScript, FillBoostSample);
SCREEN("frontEnd_roster_inventory_category_tile", RosterInventoryCategoryTileScript, FillCategorySample);

void RosterInventorySectionScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, titleText, totalTalentText, WrestlerImage, totalTalent);
    ACTIONS(f, OnTapTotalTalent);
}

void RosterInventorySectionScript::Populate(const RosterSection& section, std::string_view count) {
    const std::string title = QelLocalization::Get(section.title);
    titleText->SetText(count.empty() ? title : fmt::format("{}  {}", title, count));
    WrestlerImage->GetObject().SetActive(section.linkedWith != nullptr);
    if (section.linkedWith) ShowPortrait(WrestlerImage, section.linkedWith->PortraitTexture);
    totalTalent->SetActive(false);
}

void RosterInventorySectionScript::ShowTotalTalent(int talent) {
    talentSum = talent;
    totalTalent->SetActive(true);
    totalTalentText->SetText(EngineUtils::FormatTruncateLargeNum(talent));
}

void RosterInventorySectionScript::OnTapTotalTalent() {
    ToolTip::Explain(*totalTalent, FillText("!!ROSTER_TOTAL_TALENT", {{"val", talentSum}}));
}

void RosterBoostTitleScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, title, benefit, family, timeLeft);
}

void RosterBoostTitleScript::Populate(const RosterSection& section) {
    title->SetTemplateText(section.title);
    benefit->SetText(section.description);
    family->SetTemplateText(section.family);
    const bool endsSoon = section.endTime && *section.endTime - QZUtils::ServerTimeUtc() < longestCountdown;
    timeLeft->GetObject().SetActive(endsSoon);
    endsSoon ? timeLeft->Start(*section.endTime) : timeLeft->Stop();
}

void RosterInventoryCategoryTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, crest, icon, tile);
    ACTIONS(f, OnTap);
}

void RosterInventoryCategoryTileScript::ShowLink(const RosterSection& section) {
    crest->SetActive(true);
    tile->GetObject().SetActive(false);
    description = section.description;
    WrestlerDisplay::LoadEraIconFromODL(*section.link, icon);
}

WrestlerTileScript& RosterInventoryCategoryTileScript::ShowWrestler() {
    crest->SetActive(false);
    tile->GetObject().SetActive(true);
    return *tile;
}

void RosterInventoryCategoryTileScript::OnTap() {
    ToolTip::Explain(*crest, description);
}
