#pragma once

#include <vector>

#include "loot/rules/GrabBag.h"

class StoredPlayer;

namespace Bags {

/// Rolls the contents of a bag, grants them, and describes them for the reply. The bag itself is already paid.
std::vector<GrabBagOpenData> Open(StoredPlayer& player, const GrabBagData& bag, int bagIndex, ObtainMethodType method);

}  // namespace Bags
