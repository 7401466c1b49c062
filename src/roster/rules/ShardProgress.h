#pragma once

#include <string>

class IWrestlerOwner;
class WrestlerData;
class WrestlerItem;

/// How many shards a player holds of those that recruit a form or, if he owns that form, promote it.
struct ShardProgress {
    int held = 0;
    int needed = 0;
    bool isOwned = false;

    ShardProgress(const WrestlerData& form, const IWrestlerOwner& player);

    bool IsComplete() const { return held >= needed; }
    /// This lies between 0 and 1.
    float GetFraction() const;
    /// Returns a text such as "12 / 50".
    std::string GetText() const;
};

/// Whether the player has the shards for an owned wrestler's next star. The coins are asked for later.
bool HasShardsToPromote(const WrestlerItem& wrestler);
