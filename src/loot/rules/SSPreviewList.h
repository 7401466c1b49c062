#pragma once

#include <memory>
#include <vector>

#include "loot/tables/GachaFeaturedItem.h"
#include "loot/tables/SSPreviewData.h"

class GachaEventData;
class SkinData;
class WrestlerItem;

/// A superstar whom the preview shows.
struct SSPreviewEntry {
    /// What is said about him. It may be a row that no table holds.
    SSPreviewData row;
    /// A skin of his that the same loot machine can give, or null. He wears it.
    const SkinData* skin = nullptr;
    /// What that machine points out about him.
    std::vector<GachaFeaturedFeature> features = {};

    /// Returns null for a group that has no such form.
    const WrestlerData* FindForm() const;
    /// Makes him at level 1, in that skin. He must have a form.
    std::shared_ptr<WrestlerItem> MakeWrestler() const;
    /// His sales lines, one below the other.
    std::string GetSalesText() const;
};

/// Whom the preview shows, and in which order.
namespace SSPreviewList {

/// The first set of the preview table that runs now, or else its default set. During the first-time tutorial, the
/// superstars of the tutorial.
std::vector<SSPreviewEntry> GetAdvertised(bool isTutorialComplete);
/// The superstars whose posters the event features, with what the preview table says of them.
std::vector<SSPreviewEntry> GetFeatured(const GachaEventData& event);

}  // namespace SSPreviewList
