#pragma once

#include "engine/scene/Component.h"

class CurrencyData;

/// Has the label beside it count down to the next unit of a currency that grows back. The label reads "Max" while the
/// player can hold no more, and nothing for any other currency.
class RegrowthCountdown : public Component {
public:
    /// The currency may be null.
    void Show(const CurrencyData* newCurrency);
    void OnFrame() override;

private:
    void Write();

    const CurrencyData* currency = nullptr;
    int64_t shownTime = 0;
};
