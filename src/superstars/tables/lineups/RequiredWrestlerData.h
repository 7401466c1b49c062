#pragma once

#include "core/tables/DataManager.h"
#include "core/util/NamedEnum.h"

class WrestlerData;

NAMED_ENUM(AssetBundleAssetType, None, Character, Poster, PortraitBig, Ability, AllInOne, Character_Tex, AllInOne_Tex,
           Weapon, Weapon_Tex, Weapon_Model, Weapon_Model_Tex);

/// A bundle of a wrestler that stays loaded after a fight. The id is that of the wrestler's group.
class RequiredWrestlerData : public LoadableData {
public:
    AssetBundleAssetType AssetBundleType = AssetBundleAssetType::None;

    void Populate(const JsonObject& row) override;
};

class RequiredWrestlerDataManager : public DataManager<RequiredWrestlerDataManager, RequiredWrestlerData> {
public:
    RequiredWrestlerDataManager() : DataManager("db_RequiredWrestlers.json") {}

    /// Whether the wrestler's model stays loaded.
    bool IsRequiredWrestler(const WrestlerData& form) const;
};
