#pragma once

#include <vector>

#include "loot/tables/SSPreviewData.h"

class GachaEventData;
class SkinData;

/// A superstar whom the preview shows.
struct SSPreviewEntry {
    /// What is said about him. It may be a row that no table holds.
    SSPreviewData row;
    /// A skin of his that the same loot machine can give, or null. He wears it.
    const SkinData* skin = nullptr;

    /// Returns null for a group that has no such form.
    const WrestlerData* FindForm() const;
};

/// Whom the preview shows, and in which order.
namespace SSPreviewList {

/// The first set of the preview table that runs now, or else its default set. During the first-time tutorial, the
/// superstars of the tutorial.
std::vector<SSPreviewEntry> GetAdvertised(bool isTutorialComplete);
/// The superstars whose posters the event features, with what the preview table says of them.
std::vector<SSPreviewEntry> GetFeatured(const GachaEventData& event);

}  // namespace SSPreviewList
