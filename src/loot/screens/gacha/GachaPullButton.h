#pragma once

#include "engine/scene/Component.h"

class Label;
class UIButtonArtSpawner;
struct PullOffer;

/// A plate that offers some pulls at a price: `{"use": "loot/pull-button", "on": "OnCurrencyGachaGetClicked($i)"}`.
class GachaPullButton : public Component {
public:
    void Describe(Fields& f) override;

    /// The first plate of a screen is its next step. A plate without pulls, and one that is closed, turns grey.
    void Show(const PullOffer& offer, bool isFirst, bool isOpen);

private:
    Ref<UIButtonArtSpawner> plate;
    Ref<Label> percentOff;
};
