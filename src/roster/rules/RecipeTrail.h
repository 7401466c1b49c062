#pragma once

#include <string>
#include <vector>

#include "profile/rules/ItemDataStrings.h"

class RecipeData;

/// The player's way down the recipes of a gear item. The first layer is that item, each further one an input of the
/// layer before it, and the last one is shown.
class RecipeTrail {
public:
    RecipeTrail(ItemDataStrings item, CurrencyAmounts held) : layers{std::move(item)}, held(std::move(held)) {}

    const std::vector<ItemDataStrings>& GetLayers() const { return layers; }
    bool IsAtRoot() const { return layers.size() == 1; }
    bool IsShort(const ItemDataStrings& item) const { return held(item.CurrencyID) < item.CurrencyAmount; }

    /// The recipe to offer for the last layer: one that can be crafted now, or else the first. It is null while enough
    /// of the item is held, and for an item without a recipe.
    const RecipeData* GetRecipe() const;

    void Explore(ItemDataStrings input) { layers.push_back(std::move(input)); }
    void ReturnTo(size_t layer) { layers.resize(layer + 1); }
    /// Goes up past the inputs of which enough is held by now.
    void LeaveCompleted();

private:
    std::vector<ItemDataStrings> layers;
    CurrencyAmounts held;
};
