#pragma once

#include "engine/scene/Component.h"
#include "loot/rules/RewardEntry.h"

class Button;
class Image;
class Label;
class Stars;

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

/// A reward's picture with its amount, or with a poster's stars. `ItemManager` makes these; a tile that shows more
/// for one kind of item derives from this one.
class RewardTile : public Component {
public:
    void Describe(Fields& f) override;

    virtual void Populate(const RewardEntry& newReward, const RewardTileOptions& options);
    const RewardEntry& GetReward() const { return reward; }

private:
    void OnClick();

    Ref<Button> button;
    Ref<Image> icon;
    Ref<Label> amount;
    Ref<Stars> stars;

    RewardEntry reward;
};
