#pragma once

#include <vector>

#include "battle/board/rules/core/GemType.h"
#include "core/util/NamedEnum.h"
#include "profile/rules/InventoryItem.h"

NAMED_ENUM(FeatureType, MOVE, SS_LINK, TITLE, HP, TALENT, GEM, CLASS, ERA, IMAGE, TRAINER_SKILL, LT_BOOST);

/// Something about a featured item that a gacha's screens point out.
struct GachaFeaturedFeature {
    FeatureType type = FeatureType::MOVE;
    /// For `MOVE`.
    int move_index = 0;
    /// For `TRAINER_SKILL`.
    int trainer_talent = 300;
    /// For `SS_LINK` and `LT_BOOST`; empty when the superstar does not have that link or boost.
    std::string logo_texture;
    /// For `GEM`.
    GemType stats_type = GemType::None;
};

/// An item that a gacha event advertises.
struct GachaFeaturedItem {
    InventoryItem item;
    std::vector<GachaFeaturedFeature> feature_list;

    /// From "Poster_diva, MOVE:4, TITLE". A feature that needs a value and has none is left out.
    explicit GachaFeaturedItem(std::string_view text);
};
