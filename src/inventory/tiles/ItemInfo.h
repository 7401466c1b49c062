#pragma once

#include <string>

class InventoryItem;
class RewardEntry;
class SceneObject;

/// What all tiles of items have in common.
namespace ItemInfo {

/// Tells the player what the item is: in its popup, or for an item without one in a tip at `tile`.
void Show(const RewardEntry& reward, SceneObject& tile, bool noRedirect = false);
/// Shows the item's name and description in a tip at `tile`.
void ShowTip(const RewardEntry& reward, SceneObject& tile);
/// Returns the item's description with its numbers filled in.
std::string Describe(const InventoryItem& item);
/// Writes an amount for a narrow tile: "12,000", and from 100,000 on shortened.
std::string FormatAmount(int amount);
/// Writes "x5", or for a boost the time that it lasts.
std::string FormatCount(const RewardEntry& reward);
/// Says what a reward is that does not go into the bag. It is empty for any other.
std::string GetNote(const RewardEntry& reward);

}  // namespace ItemInfo
