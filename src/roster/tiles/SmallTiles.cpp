/*
 * Fills four small tiles about a wrestler's looks and links: a skin's picture with its state, the
 * count of owned looks with the boost it earns, a link's row, and an era's crest. Each is written
 * once by Populate, but the skin tile also connects to its skin's change event, so its icons keep
 * up without another Populate. The functions at the top fill the samples that are registered with
 * the screens.
 */
#include "roster/tiles/SmallTiles.h"

#include "battle/fight/rules/buffs/BuffData.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/rules/BoostItem.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/Portraits.h"
#include "superstars/WrestlerDisplay.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The default look counts too. The skins of a wrestler who is not owned yet wait in the inventory.
int CountOwnedLooks(const WrestlerItem& wrestler) {
    const auto isWaiting = [&](const SkinData* skin) {
        // Skins already on the wrestler's own list are left out here, or they would be counted
        // twice.
        return skin->SSGroupID == wrestler.Form->SSGroupID && !wrestler.IsAcquiredSkin(*skin);
    };
    const auto waiting =
        wrestler.IsPlayerOwned() ? 0 : std::ranges::count_if(GRResourceData::Current().Skins, isWaiting);
    // A wrestler who isn't owned, with no acquired skins and two waiting in the inventory, has 1 +
    // 0 + 2 = 3 looks. For an owned one the inventory isn't searched at all.
    return static_cast<int>(1 + wrestler.acquiredSkinIDs.size() + waiting);
}

void FillSkinSample(PosterSkinTileScript& tile) {
    const WrestlerPtr wrestler = SampleRoster::GetWrestler("SS_oma");
    tile.Populate(*wrestler, *wrestler->Form->SSGroup->SkinVisuals.back());
}

void FillBoostSample(PosterSkinBoostTileScript& line) {
    const WrestlerPtr wrestler = SampleRoster::GetWrestler("SS_oma");
    const std::string& groupId = wrestler->Form->SSGroup->SkinBoostGroupID;
    line.Populate(*wrestler, *SkinBoostsDataManager::Instance().GetBoostsOfGivenBoostGroupID(groupId).front());
}

void FillLinkSample(LinkInfoTileScript& row) {
    const EraAndStableData& link = *EraAndStableDataManager::Instance().GetData("Era_Neon");
    row.Populate(link.Name, BuffData::GetBuffDescription(link).player, link.LogoTexture);
}

void FillEraSample(EraAndStableTileScript& tile) {
    tile.Populate(*EraAndStableDataManager::Instance().GetData("Era_Golden"));
}

}  // namespace

SCREEN("frontEnd_tile_poster_skin", PosterSkinTileScript, FillSkinSample);
SCREEN("frontEnd_tile_skin_boost", PosterSkinBoostTileScript, FillBoostSample);
SCREEN("frontEnd_tile_link", LinkInfoTileScript, FillLinkSample);
SCREEN("frontEnd_tile_era", EraAndStableTileScript, FillEraSample);

void PosterSkinTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, skinImage, lockIcon, stackIcon);
}

void PosterSkinTileScript::Populate(const WrestlerItem& wrestler, const SkinVisualData& look) {
    NewSkinsStackManager& newSkins = *NewSkinsStackManager::Instance();
    // This must run before skin is replaced, because the old ID is the key to the old event.
    // Otherwise a refilled tile would go on reacting to the skin it showed before.
    if (skin) newSkins.GetChangedEvent(skin->ID).Disconnect(this);
    // The default look is stored as null: it has no event to follow, and shows neither padlock nor
    // badge.
    skin = look.ID == wrestler.Form->SSGroup->DefaultSkinVisualID ? nullptr : look.GetSkinData();
    if (skin) newSkins.GetChangedEvent(skin->ID).Connect(this, &PosterSkinTileScript::ShowState);
    ShowPortrait(skinImage, look.SkinIcon);
    // The event tells of later changes only, so the present state is read and shown by hand.
    ShowState(skin ? newSkins.GetStackType(skin->ID) : SkinStackType::None);
}

void PosterSkinTileScript::ShowState(SkinStackType state) {
    lockIcon->SetActive(state == SkinStackType::Locked);
    stackIcon->SetActive(state == SkinStackType::New);
}

void PosterSkinBoostTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, BoostLabel, IncompleteColor, CompleteColor);
}

void PosterSkinBoostTileScript::Populate(const WrestlerItem& wrestler, const SkinBoostsData& skinBoost) {
    const int owned = CountOwnedLooks(wrestler);
    // The added one is the default look, which CountOwnedLooks counts too. With four skins in the
    // table and three looks owned, the label says 3/5.
    const size_t total = SkinDataManager::Instance().FindAll(wrestler.Form->SSGroupID).size() + 1;
    // A boost ID without a row is allowed: the line then shows the count with an empty benefit.
    const BoostData* boost = BoostDataManager::Instance().GetData(skinBoost.BoostID, AllowNull);
    const std::string benefit = boost ? QelLocalization::Get(BuffData(BoostItem(*boost)).Desc) : "";
    BoostLabel->SetText(FillText("!!NAMED_VALUE", {fmt::format("{}/{}", owned, total), benefit}));
    // The color depends on the number that this boost asks for, not on the total. With 3 of 5
    // looks owned, a boost for three is complete and one for four is not.
    BoostLabel->SetColor(owned < skinBoost.SkinCount ? IncompleteColor : CompleteColor);
}

void LinkInfoTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, LinkName, LinkDesc, LinkIcon);
}

void LinkInfoTileScript::Populate(std::string_view linkName, std::string_view linkDesc, std::string_view linkIcon) {
    LinkName->SetTemplateText(linkName);
    LinkDesc->SetTemplateText(linkDesc);
    const SpritePtr icon = Sprite::Find(linkIcon);
    LinkIcon->SetSprite(icon);
    // Set in both directions, so that a row filled again after a missing icon shows its picture
    // once more.
    LinkIcon->SetEnabled(icon != nullptr);
}

void EraAndStableTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, Icon);
}

void EraAndStableTileScript::Populate(const EraAndStableData& row) {
    WrestlerDisplay::LoadEraIconFromODL(row, Icon);
}
