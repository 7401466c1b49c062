/*
 * Keeps the sprites, colours and effect templates that many screens share, and picks among them by
 * colour, rarity, name or number. Most come from lists filled in the template, where the position
 * in the list is the key, so their order must match the numbers that callers pass. Power-up icons
 * are kept by id instead and can be added while the game runs. Class logos, arena textures and map
 * rewards are not held here but loaded on demand.
 */
#include "icons/SharedSpritesHolder.h"

#include "core/util/ElementAt.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "icons/ItemIcons.h"
#include "loot/rules/RewardEntry.h"
#include "resources/loading/QelResourceManager.h"
#include "resources/loading/QelTemplateManager.h"
#include "resources/loading/ShowPicture.h"
#include "superstars/tables/EraAndStableData.h"

COMPONENT(SharedSpritesHolder);

namespace {

// Loot and rainbow gems share this position, so it has to be the "any colour" entry in a list that
// is indexed by gem type.
constexpr int fightAnyColorIndex = 7;
constexpr std::string_view defaultArenaTexture = "Arena_Default_D";
/// The order of the class icons.
constexpr std::array classColors{GemType::Black,  GemType::Blue, GemType::Green,
                                 GemType::Purple, GemType::Red,  GemType::Yellow};

// Empty entries are skipped, the first sprite of that name wins, and null means that there is
// none.
SpritePtr FindByName(const std::vector<SpritePtr>& sprites, std::string_view name) {
    const auto found = std::ranges::find_if(sprites, [&](auto& sprite) { return sprite && sprite->GetName() == name; });
    return found == sprites.end() ? nullptr : *found;
}

}  // namespace

void SharedSpritesHolder::BoostIcon::Describe(Fields& f) {
    FIELDS(f, id, sprite);
}

void SharedSpritesHolder::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, cardFrames, noTierContainerIcon, noTierContainerTemplateTexture, noTierRarityStarSprite, emptyStarSprite,
           mapStarFilledSprite, mapStarEmptySprite, goldLootIcon, iconMissionMenu, classIcons, rarityFrames,
           rarityStarSprites, questStarCompleteColor, questStarOpenColor, factionMileStones, factionMileStoneIcons,
           ssEnhanceIcons, rosterSectionIcons, gearSlotStateIcons, boostIconsNonODL, gemModifierInitiateFXTemplates,
           gemTypeIdleFXTemplate);
}

void SharedSpritesHolder::OnCreate() {
    Singleton::OnCreate();
    // The icons from the template are entered first, and `SetPowerupIcon` does not overwrite, so a
    // later icon with the same id does not displace them.
    for (const BoostIcon& icon : boostIconsNonODL) SetPowerupIcon(icon.id, icon.sprite);
}

// A coloured or power gem gives its own slot, loot and rainbow give 7. Any other type gives -1 if
// the caller asks for that, and otherwise 7 too.
int SharedSpritesHolder::GetGemTypeIndex(GemType type, bool returnNegativeIfInvalid) {
    if (IsColoredGem(type) || IsPowerGem(type)) return GetGemSlot(type);
    const bool isValid = type == GemType::Loot || type == GemType::Rainbow;
    return isValid || !returnNegativeIfInvalid ? fightAnyColorIndex : -1;
}

SpritePtr SharedSpritesHolder::GetCardFrame(GemType color) const {
    return ElementAt(cardFrames, GetGemTypeIndex(color));
}

SpritePtr SharedSpritesHolder::GetClassIcon(GemType color) const {
    // The place in `classColors` is the place in the icon list: green stands third and so takes
    // `classIcons[2]`. A type that is not a class colour has no icon.
    const auto found = std::ranges::find(classColors, color);
    return found == classColors.end() ? nullptr : ElementAt(classIcons, found - classColors.begin());
}

std::string SharedSpritesHolder::GetInlineClassIconName(GemType color) const {
    const SpritePtr icon = GetClassIcon(color);
    return icon ? icon->GetName() : "";
}

std::string SharedSpritesHolder::GetClassIconNameFromEra(int colorIndex, std::string_view style) {
    if (colorIndex < 0 || colorIndex >= std::ssize(classColors)) return {};
    const std::string id = fmt::format("Color_{}", GetEnumName(gemColors[colorIndex]));
    // A missing row is allowed and gives an empty name, which callers have to expect.
    const EraAndStableData* membership = EraAndStableDataManager::Instance().GetData(id, AllowNull);
    if (!membership) return {};
    // Only the first character of the style is used: a logo "Logo" with the style "Gold" gives
    // "Logo_G".
    return style.empty() ? membership->LogoTexture : fmt::format("{}_{}", membership->LogoTexture, style[0]);
}

void SharedSpritesHolder::SetClassGemSpriteODL(Ref<Image> image, int colorIndex, std::string_view style) {
    // If there is no path, the image is left untouched and keeps what it showed before.
    if (const std::string path = GetClassIconNameFromEra(colorIndex, style); !path.empty()) ShowPicture(path, image);
}

SpritePtr SharedSpritesHolder::GetRarityFrameSprite(int rarity) const {
    // Rarities count from 1 and positions from 0. With five frames, rarity 3 takes position 2, 0
    // is raised to 1 and takes position 0, and 9 is lowered to 5 and takes position 4.
    return ElementAt(rarityFrames, std::min<int>(std::max(rarity, 1), rarityFrames.size()) - 1);
}

SpritePtr SharedSpritesHolder::GetRarityStarSprite(int index) const {
    // Unlike the frame above, this takes a position counted from 0 and does not limit it.
    return ElementAt(rarityStarSprites, index);
}

Color SharedSpritesHolder::GetQuestStarColor(std::string_view type) const {
    // Every type other than "complete" counts as open.
    return type == "complete" ? questStarCompleteColor : questStarOpenColor;
}

SpritePtr SharedSpritesHolder::GetFactionMileStoneSprite(std::string_view textureName) const {
    return FindByName(factionMileStones, textureName);
}

SpritePtr SharedSpritesHolder::GetFactionMileStoneIconSprite(int type) const {
    return ElementAt(factionMileStoneIcons, type);
}

SpritePtr SharedSpritesHolder::GetSSEnhanceTypeIcon(int infoType) const {
    return ElementAt(ssEnhanceIcons, infoType);
}

SpritePtr SharedSpritesHolder::GetInventorySectionIcon(int section) const {
    return ElementAt(rosterSectionIcons, section);
}

SpritePtr SharedSpritesHolder::GetGearStateIcon(int slotState) const {
    return ElementAt(gearSlotStateIcons, slotState);
}

Ref<SceneObject> SharedSpritesHolder::GetGemModifierInitiateFXTemplate(GemModifier modifier) const {
    return QelTemplateManager::FixTemplate(ElementAt(gemModifierInitiateFXTemplates, modifier).FindPrototype());
}

Ref<SceneObject> SharedSpritesHolder::GetGemModifierIdleFXTemplate() const {
    return QelTemplateManager::FixTemplate(gemTypeIdleFXTemplate.FindPrototype());
}

void SharedSpritesHolder::LoadMapRewardSpriteToImage(Ref<Image> image, const RewardEntry& reward,
                                                     Callback<SpritePtr> loaded) {
    const InventoryItem& item = reward.ItemRewarded;
    // Only currencies and posters keep their picture here. Any other reward is passed on as an
    // empty item rather than skipped, so the image still gets a request. The item chosen is a
    // temporary that lives only until the call returns.
    ItemIcons::LoadItemTextureToImage(image, item.Currency || item.Poster ? item : InventoryItem(), std::move(loaded));
}

void SharedSpritesHolder::LoadArenaTexture(std::string_view name, std::shared_ptr<Material> material) {
    // An empty name leads to "3D/Arena/Arena_Default_D".
    const std::string path = fmt::format("3D/Arena/{}", name.empty() ? defaultArenaTexture : name);
    QelResourceManager::Instance()->LoadOnDemandLooseTextureToMaterial(path, std::move(material));
}

SpritePtr SharedSpritesHolder::GetPowerupIcon(std::string_view id) const {
    const auto found = powerupIconImages.find(id);
    return found == powerupIconImages.end() ? nullptr : found->second;
}

void SharedSpritesHolder::SetPowerupIcon(std::string id, SpritePtr icon) {
    // Null icons are not stored, so a null from `GetPowerupIcon` means that the id is unknown. The
    // first icon for an id stays; a later one is ignored.
    if (icon) powerupIconImages.try_emplace(std::move(id), std::move(icon));
}
