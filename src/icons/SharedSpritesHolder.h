#pragma once

#include "battle/board/rules/core/GemType.h"
#include "core/Singleton.h"
#include "core/util/Strings.h"
#include "engine/base/Callback.h"
#include "engine/canvas/Sprite.h"
#include "engine/templates/TemplateRef.h"

class Image;
class Material;
class RewardEntry;

/// The icons that many screens share, as "ui/shared-sprites" lists them. A look-up that finds nothing gives none.
class SharedSpritesHolder : public Singleton<SharedSpritesHolder> {
public:
    struct BoostIcon {
        std::string id;
        SpritePtr sprite;

        void Describe(Fields& f);
    };

    SpritePtr noTierContainerIcon;
    SpritePtr noTierContainerTemplateTexture;
    SpritePtr noTierRarityStarSprite;
    SpritePtr emptyStarSprite;
    SpritePtr mapStarFilledSprite;
    SpritePtr mapStarEmptySprite;
    SpritePtr goldLootIcon;
    SpritePtr iconMissionMenu;

    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Colours 0 to 6, power gems 7 to 16. Loot and Rainbow are 7 too, and so is anything else unless -1 is asked for.
    /// The board counts differently: see `SharedSpritesHolderDW`.
    static int GetGemTypeIndex(GemType type, bool returnNegativeIfInvalid = false);

    /// The frame of a move's card; none for a colour that is no class.
    SpritePtr GetCardFrame(GemType color) const;
    SpritePtr GetClassIcon(GemType color) const;
    /// For `<sprite=...>` in a text; empty for a colour that is no class.
    std::string GetInlineClassIconName(GemType color) const;
    /// The logo of a class's membership row, by the gem index of its colour; empty for another index. A style adds "_"
    /// and its first letter.
    static std::string GetClassIconNameFromEra(int colorIndex, std::string_view style = {});
    static void SetClassGemSpriteODL(Ref<Image> image, int colorIndex, std::string_view style = {});
    /// Rarities count from 1; one beyond the frames gets the nearest.
    SpritePtr GetRarityFrameSprite(int rarity) const;
    /// 0 is the plain star, 1 the upgraded one.
    SpritePtr GetRarityStarSprite(int index) const;
    Color GetQuestStarColor(std::string_view type) const;
    SpritePtr GetFactionMileStoneSprite(std::string_view textureName) const;
    SpritePtr GetFactionMileStoneIconSprite(int type) const;
    SpritePtr GetSSEnhanceTypeIcon(int infoType) const;
    SpritePtr GetInventorySectionIcon(int section) const;
    SpritePtr GetGearStateIcon(int slotState) const;
    Ref<SceneObject> GetGemModifierInitiateFXTemplate(GemModifier modifier) const;
    Ref<SceneObject> GetGemModifierIdleFXTemplate() const;

    /// A map shows currencies and posters only; for any other reward `loaded` hears none.
    static void LoadMapRewardSpriteToImage(Ref<Image> image, const RewardEntry& reward,
                                           Callback<SpritePtr> loaded = {});
    /// Puts the named picture on an arena's screens; without a name, the house's own.
    static void LoadArenaTexture(std::string_view name, std::shared_ptr<Material> material);

    /// One of the holder's own, or one that was set.
    SpritePtr GetPowerupIcon(std::string_view id) const;
    /// Keeps a downloaded icon for an id that has none yet.
    void SetPowerupIcon(std::string id, SpritePtr icon);

private:
    std::vector<SpritePtr> cardFrames;
    std::vector<SpritePtr> classIcons;
    std::vector<SpritePtr> rarityFrames;
    std::vector<SpritePtr> rarityStarSprites;
    Color questStarCompleteColor;
    Color questStarOpenColor;
    std::vector<SpritePtr> factionMileStones;
    std::vector<SpritePtr> factionMileStoneIcons;
    std::vector<SpritePtr> ssEnhanceIcons;
    std::vector<SpritePtr> rosterSectionIcons;
    std::vector<SpritePtr> gearSlotStateIcons;
    std::vector<BoostIcon> boostIconsNonODL;
    std::vector<TemplateRef<>> gemModifierInitiateFXTemplates;
    TemplateRef<> gemTypeIdleFXTemplate;

    StringMap<SpritePtr> powerupIconImages;
};
