#pragma once

#include <string_view>

#include "engine/base/Color.h"
#include "engine/scene/Component.h"

class EraAndStableData;
class Image;
class Label;
class SkinBoostsData;
class SkinData;
class SkinVisualData;
class WrestlerItem;
enum class SkinStackType;

/// One of a wrestler's looks, with a padlock or a "new" badge: "screens/frontEnd_tile_poster_skin", 108 x 108.
class PosterSkinTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const WrestlerItem& wrestler, const SkinVisualData& look);

private:
    void ShowState(SkinStackType state);

    Ref<Image> skinImage;
    Ref<SceneObject> lockIcon, stackIcon;
    /// The tile follows this skin's changes.
    const SkinData* skin = nullptr;
};

/// A line on paper that says how many looks a wrestler has, and what a number of them earns:
/// "screens/frontEnd_tile_skin_boost".
class PosterSkinBoostTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const WrestlerItem& wrestler, const SkinBoostsData& skinBoost);

private:
    Ref<Label> BoostLabel;
    Color IncompleteColor, CompleteColor;
};

/// A row with a link's crest, name and bonus: "screens/frontEnd_tile_link".
class LinkInfoTileScript : public Component {
public:
    void Describe(Fields& f) override;
    /// The texts may be keys. An icon that is missing leaves its place empty.
    void Populate(std::string_view linkName, std::string_view linkDesc, std::string_view linkIcon);

private:
    Ref<Label> LinkName, LinkDesc;
    Ref<Image> LinkIcon;
};

/// The crest of an era or a stable: "screens/frontEnd_tile_era", 56 x 56.
class EraAndStableTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const EraAndStableData& row);

private:
    Ref<Image> Icon;
};
