#pragma once

#include "core/tables/DataManager.h"
#include "core/text/QelLocalization.h"

class PosterData;
class SkinData;
class SSGroupData;

enum class SkinRarity { Common = 1, Uncommon, Rare };

/// How a wrestler looks in one skin: model, portraits, icon and entrance.
class SkinVisualData : public LoadableData {
public:
    /// The folder word in the name of the model's bundle.
    std::string SkinGroup;
    std::string Template;
    std::string EntranceTemplate;
    /// The set of colours that the model wears.
    std::string SkinVariant;
    std::string PortraitTexture;
    std::string PortraitAbilityTexture;
    std::string PortraitCriticalTexture;
    std::string PortraitTextureBig;
    std::string SkinIcon;
    QelLocalizedString SkinName;
    SkinRarity Rarity = SkinRarity::Common;
    std::string IntroProp;
    /// The clip of `CharacterModelScript` with which he enters the roster's stage; the stage's own if empty.
    std::string IntroWrestlerAnimator;
    std::string IntroFX;

    void Populate(const JsonObject& row) override;

    /// The skin that shows this look. A wrestler's default look needs none.
    const SkinData* GetSkinData() const;
    std::string GetSkinDataID() const;
    /// The group that wears this look by default, or else the group of its skin.
    const SSGroupData* GetSSGroupData() const;
    /// The first poster whose default look this is.
    const PosterData* GetPoster() const;
};

class SkinVisualDataManager : public DataManager<SkinVisualDataManager, SkinVisualData> {
public:
    SkinVisualDataManager() : DataManager("db_SkinVisual.json") {}
};
