#pragma once

#include <string>

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"

class ItemTileScript;
class Label;
class UITweenController;

/// An item that an upgrade or a recipe takes, with how many of it the player holds and needs.
class NeededItemTile : public Component {
public:
    void Describe(Fields& f) override;

    /// Without `onClick`, a tap describes the item.
    void Show(const std::string& currencyId, int needed, Callback<> onClick = {});
    /// Hops as the item is used up.
    void PlaySpend();

private:
    Ref<ItemTileScript> item;
    Ref<Label> amounts;
    Ref<UITweenController> spendTween;
};
