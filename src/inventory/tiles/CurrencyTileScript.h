#pragma once

#include "engine/base/Callback.h"
#include "profile/tiles/RewardTile.h"

class Image;
class Label;

/// A currency with its amount on a small card of paper, 108 x 120.
class CurrencyTileScript : public RewardTile {
public:
    /// `Populate` sets this to describe the item, or clears it during a reveal.
    Callback<Ref<CurrencyTileScript>> OnClickCallback;

    void Describe(Fields& f) override;

    void Populate(const RewardEntry& newReward, const RewardTileOptions& options) override;
    void ShowCurrencyText(bool show);
    void ButtonActive(bool isActive);

private:
    void OnClick();
    void OnClickDefault(Ref<CurrencyTileScript>);

    Ref<Image> icon;
    Ref<Label> amount;
};
