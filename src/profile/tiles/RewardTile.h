#pragma once

#include "engine/scene/Component.h"
#include "loot/rules/RewardEntry.h"

/// Where a poster's tile is shown.
enum class PosterTileMode { Recruit, DisplayOnly, Swap, PostMatch, MoveUpgrade, RecruitFromGachaList, PosterReveal };
enum class CurrencyTileMode { WithAmount, WithoutAmount };

/// How the screen around a reward's tile wants it.
struct RewardTileOptions {
    PosterTileMode posterMode = PosterTileMode::DisplayOnly;
    CurrencyTileMode currencyMode = CurrencyTileMode::WithAmount;
    /// During a reveal a tap does not describe the item, unless `showInvPopup` is set too.
    bool isGachaReveal = false;
    bool showInvPopup = false;
};

/// The base of the tiles for a currency, a poster and a skin, which `ItemManager` makes.
class RewardTile : public Component {
public:
    /// An override calls this first.
    virtual void Populate(const RewardEntry& newReward, const RewardTileOptions&) { reward = newReward; }
    const RewardEntry& GetReward() const { return reward; }

private:
    RewardEntry reward;
};
