#pragma once

#include "core/tables/DataManager.h"
#include "core/util/NamedEnum.h"

class SkinVisualData;

NAMED_ENUM(BodyGroup, Small, Medium, Large);
NAMED_ENUM(CharacterType, None, Human, Zombie);

/// One wrestler across all rarities: everything that a promotion leaves as it is.
class SSGroupData : public LoadableData {
public:
    enum class Style { Focused, Chaotic, Aggressive, Defensive, None };
    /// How the roster shows a wrestler whom the player does not own.
    enum class PortraitState { Grey, Unknown, Excluded };

    std::string Name;
    std::string Title;
    /// This is a text key, unlike the name, the title and the two lines.
    std::string Bio;
    std::string dialogueIntro;
    std::string dialogueVictory;

    ::CharacterType CharacterType = ::CharacterType::None;
    std::string SuperstarStyle;
    int BaseRarity = 0;
    int CollectionID = 0;
    bool CanBeTrainer = false;
    /// The weapon that is shown when none is equipped.
    std::string StockWeapon;
    std::string SkinBoostGroupID;

    /// The folder of the wrestler's models.
    std::string WrestlerGroup;
    ::BodyGroup BodyGroup = ::BodyGroup::Small;
    float SizeScale = 1;
    /// The animation triggers of the entrance, on the player's side and on the opponent's.
    std::string IntroP1Trigger;
    std::string IntroP2Trigger;
    PortraitState InventoryPortraitState = PortraitState::Grey;
    std::string RosterBG;
    std::string AllInOnePackageName;
    std::string StrikePackageName;

    std::string DefaultSkinVisualID;
    /// This is null when the default look has no row.
    const SkinVisualData* DefaultSkinData = nullptr;
    /// The default look, and then that of each skin.
    std::vector<const SkinVisualData*> SkinVisuals;
    /// The portraits of the default look.
    std::string PortraitTexture;
    std::string PortraitTextureBig;

    void Populate(const JsonObject& row) override;

    /// An empty id means the default look. A look of another group gives null.
    const SkinVisualData* GetSkinVisualData(std::string_view visualId) const;
    /// The style that this one is strong against.
    Style GetAgainstStyle() const;
    /// The path of a model that belongs to one of the group's looks.
    std::string GetModelPath(const SkinVisualData& look, std::string_view model) const;

private:
    void FindLooks();
};
ENUM_NAMES(SSGroupData::Style, Focused, Chaotic, Aggressive, Defensive, None);
ENUM_NAMES(SSGroupData::PortraitState, Grey, Unknown, Excluded);

class SSGroupDataManager : public DataManager<SSGroupDataManager, SSGroupData> {
public:
    SSGroupDataManager();
};
