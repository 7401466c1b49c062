#pragma once

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

/// The parts of one of a loot screen's purchase buttons, and the offer that it stands for.
struct ButtonSet {
    Ref<SceneObject> buttonParent;
    Ref<Label> purchaseLabel;
    Ref<Label> costLabel;
    Ref<Label> countLabel;
    Ref<Image> currencyIcon;
    std::string currencyId;
    Ref<SceneObject> percentOffParent;
    Ref<Label> percentOffLabel;
    int cost = 0;
    int gachaPullOption = 0;
    /// -1 for none; `cost` is then counted.
    int gachaPackCount = -1;
    bool useToken = false;

    void Describe(Fields& f) {
        FIELDS(f, buttonParent, purchaseLabel, costLabel, countLabel, currencyIcon, currencyId, percentOffParent);
        FIELDS(f, percentOffLabel, cost, gachaPullOption, gachaPackCount, useToken);
    }
};
