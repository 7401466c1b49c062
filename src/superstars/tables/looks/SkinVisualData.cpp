/*
 * Reads how wrestlers look and traces a look back to the skin, the wrestler group and the poster
 * that use it. A look stores none of these links: the other tables refer to it by id or pointer,
 * so each getter searches them when called. The skin table is loaded after this one, which means
 * that the getters give useful answers only once loading is over.
 */
#include "superstars/tables/looks/SkinVisualData.h"

#include "superstars/tables/PosterData.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/TextColumns.h"
#include "superstars/tables/looks/SkinData.h"

TABLE(SkinVisualDataManager);

namespace {

constexpr std::string_view bigPortraitFolder = "UI/WrestlersPortraitBig/";

/// A look without an icon of its own names a big portrait instead.
std::string GetSkinIconPath(std::string_view name) {
    constexpr std::string_view iconPrefix = "SkinIcon";
    // A name needs something after the prefix to count as an icon. The bare "SkinIcon" is
    // therefore looked for among the big portraits.
    const bool isIcon = name.starts_with(iconPrefix) && name != iconPrefix;
    return PictureIn(isIcon ? "UI/SkinIcons/" : bigPortraitFolder, name);
}

}  // namespace

void SkinVisualData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    ID = text("a0");
    SkinGroup = text("a1");
    EntranceTemplate = text("a3");
    Template = text("a4");
    SkinVariant = text("a5");
    // A missing column and an empty cell both arrive here as empty text, so one test covers the
    // two.
    if (SkinVariant.empty()) SkinVariant = "Base";
    PortraitTexture = text("a6");
    PortraitTextureBig = PictureIn(bigPortraitFolder, text("a7"));
    SkinName = text("a8");
    // The file holds the rarity as a number, from 1 for Common to 3 for Rare.
    Rarity = static_cast<SkinRarity>(QZUtils::LoadInt(row, "a9", static_cast<int>(SkinRarity::Common)));
    SkinIcon = GetSkinIconPath(text("a10"));
    PortraitAbilityTexture = text("a11");
    PortraitCriticalTexture = text("a12");
    IntroProp = text("b0");
    IntroWrestlerAnimator = text("b1");
    IntroFX = text("b2");
}

const SkinData* SkinVisualData::GetSkinData() const {
    return SkinDataManager::Instance().Find(*this);
}

std::string SkinVisualData::GetSkinDataID() const {
    const SkinData* skin = GetSkinData();
    return skin ? skin->ID : "";
}

const SSGroupData* SkinVisualData::GetSSGroupData() const {
    const SSGroupDataManager& groups = SSGroupDataManager::Instance();
    const auto wearsItByDefault = [this](const SSGroupData& group) { return group.DefaultSkinVisualID == ID; };
    // The default look is tried first because it may have no skin that leads to a group.
    if (const SSGroupData* group = groups.Find(wearsItByDefault)) return group;
    const SkinData* skin = GetSkinData();
    return skin ? groups.GetData(skin->SSGroupID, AllowNull) : nullptr;
}

const PosterData* SkinVisualData::GetPoster() const {
    return PosterDataManager::Instance().Find(
        [this](const PosterData& poster) { return poster.DefaultSkinVisualID == ID; });
}
