#pragma once

#include <string_view>

class InventoryItem;

/// Returns the group of the superstar whose poster or shards the item is. It is empty for any other item.
std::string_view GetSuperstarGroup(const InventoryItem& item);
