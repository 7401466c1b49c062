#pragma once

class TileList;

/// The cards of what other features offer in the store's lists. Each appends nothing while its feature offers nothing.
namespace FurtherWays {

/// The grab bags that are on sale, by their ids.
void AddGrabBags(TileList& list);
/// A rewarded video.
void AddAdverts(TileList& list);

}  // namespace FurtherWays
