#pragma once

#include "engine/base/Callback.h"
#include "profile/tiles/RewardTile.h"

class Image;
class Label;
class UITweenController;

/// A skin among rewards. For a second copy, a reveal has it turn into the currency that the player got instead.
class SkinTileScript : public RewardTile {
public:
    Callback<Ref<SkinTileScript>> OnClickCallback;

    void Describe(Fields& f) override;
    void Populate(const RewardEntry& newReward, const RewardTileOptions& options) override;

    // A reveal calls these three in this order.
    /// Stamps the tile as a second copy.
    void PlayDuplicateTweens();
    /// Turns the tile over to the currency.
    void PlayDuplicateFlipOverTweens();
    void PlayDuplicateHideTweens();

    /// Keeps the skin's picture and says below it what it became.
    void ShowCurrencyBanner();
    /// Shows the currency at once.
    void ShowConvertedToCurrency();

private:
    Routine FlipOver();
    void ShowItemPopup(Ref<SkinTileScript>);
    void OnClickTile() { OnClickCallback(this); }

    Ref<Image> skinImage, currencyImage;
    Ref<Label> skinCurrencyAmount, currencyBannerLabel;
    Ref<SceneObject> skinSide, currencySide, currencyBanner, duplicateStamp, shine;
    Ref<UITweenController> showDupTween, flipAwayTween, flipBackTween;
};
