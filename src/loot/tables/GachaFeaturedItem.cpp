/*
 * Turns the text of a featured item into the item and the features to point out. The constructor
 * reads the first piece as the item and passes it along with each further piece to ParseFeature.
 * The item is needed there because a link or a boost gets its logo only if the superstar of the
 * item's poster has it.
 */
#include "loot/tables/GachaFeaturedItem.h"

#include "core/json/EnumReaders.h"
#include "inventory/tables/BoostData.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"

namespace {

// Without a list of groups for this boost type the answer is false, and the list is not touched.
bool IsBoosted(const std::string& groupId, std::string_view boostType) {
    const auto groups = BoostDataManager::Instance().CheckActiveLTBoost(boostType);
    return groups && std::ranges::find(*groups, groupId) != groups->end();
}

/// The logo of a link or of a family of boosts, if the poster's superstar has it.
std::string FindLogo(const InventoryItem& item, FeatureType type, const std::string& id) {
    const WrestlerData* wrestler = item.Poster ? item.Poster->WrestlerToRecruit : nullptr;
    // An unknown id gives null here, and the next line turns that into an empty logo, as it does
    // for an item without a poster.
    const EraAndStableData* membership = EraAndStableDataManager::Instance().GetData(id, AllowNull);
    if (!wrestler || !membership) return {};
    const bool applies = type == FeatureType::SS_LINK
                             ? WrestlerLinksDataManager::Instance().IsSSHasLink(wrestler->SSGroupID, id)
                             : IsBoosted(wrestler->SSGroupID, id);
    return applies ? membership->LogoTexture : "";
}

std::optional<GachaFeaturedFeature> ParseFeature(const InventoryItem& item, std::string_view text) {
    const std::vector<std::string> parts = SplitTrimmed(text, ':');
    const std::string value = parts.size() > 1 ? parts[1] : "";
    GachaFeaturedFeature feature;
    // An unknown name is read as MOVE: "FOO:3" becomes move 3, while "FOO" is dropped at the end
    // for want of a value.
    feature.type = QZUtils::TryParseEnum<FeatureType>(parts[0]).value_or(FeatureType::MOVE);
    switch (feature.type) {
    case FeatureType::MOVE: feature.move_index = QZUtils::ParseInvariantDefault<int>(value); break;
    case FeatureType::TRAINER_SKILL: feature.trainer_talent = QZUtils::ParseInvariantDefault<int>(value); break;
    case FeatureType::GEM: feature.stats_type = QZUtils::TryParseEnum<GemType>(value).value_or(GemType::None); break;
    case FeatureType::SS_LINK:
    case FeatureType::LT_BOOST: feature.logo_texture = FindLogo(item, feature.type, value); break;
    // The other types, such as TITLE, need no value and are kept as they are.
    default: return feature;
    }
    // Only a missing value drops a feature. One with an unknown gem stays with None, and a link
    // that does not apply stays with an empty logo.
    return parts.size() > 1 ? std::optional(feature) : std::nullopt;
}

}  // namespace

GachaFeaturedItem::GachaFeaturedItem(std::string_view text) {
    const std::vector<std::string> pieces = SplitTrimmed(text, ',');
    // The item has to be set before the loop, since ParseFeature looks at its poster.
    item = InventoryItem(pieces[0]);
    for (size_t i = 1; i < pieces.size(); ++i) {
        if (auto feature = ParseFeature(item, pieces[i])) feature_list.push_back(std::move(*feature));
    }
}
