/*
 * Picks the recipe to offer for the last layer and climbs back once enough is held. Both ask
 * `held` anew on each call and keep no amounts of their own.
 */
#include "roster/rules/RecipeTrail.h"

#include "profile/tables/RecipeData.h"

const RecipeData* RecipeTrail::GetRecipe() const {
    if (!IsShort(layers.back())) return nullptr;
    const RecipeDataManager& recipes = RecipeDataManager::Instance();
    for (const RecipeData* recipe : recipes.GetRecipeFromOutputID(layers.back().CurrencyID)) {
        if (recipe->AreInputsHeld(held)) return recipe;
    }
    return recipes.GetRecipe(layers.back().CurrencyID);
}

void RecipeTrail::LeaveCompleted() {
    while (!IsAtRoot() && !IsShort(layers.back())) layers.pop_back();
}
