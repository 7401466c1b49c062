#pragma once

#include <cstdint>

#include "ui/framework/widgets/UIButtonArt.h"

/// A plate with a price on one line, behind an optional caption. It takes the styles and the `on` of any button.
///
///     {"id": "levelUp", "use": "ui/price-plate", "style": "gold", "caption": "!!LEVEL_UP", "on": "OnClickLevelUp"}
class PricePlate : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Shows the currency's icon and the amount. An amount that the player cannot pay is red, and the plate still
    /// answers, so that it can lead to the store.
    void SetPrice(std::string_view currencyId, int64_t amount, bool canPay = true);
    /// Shows a price without an icon, such as "€ 9.99" or "!!FREE".
    void SetPriceText(std::string_view text);
    void SetCaption(std::string_view keyOrText);
    /// Changes the plate's colour: `Special` is teal, for diamonds, and `Positive` green, for money.
    void SetRank(UIButtonAction rank) { art->UpdateButtonBackground(rank); }

private:
    std::string caption;
    Ref<UIButtonArt> art;
};
