/*
 * Reads the crafting recipes and indexes them by what they produce and by the shard that they use
 * up. Populate splits the cells into items, and PostLoad builds both indexes once the rows are
 * there. The lookups then read the indexes without searching the table. Both indexes are emptied
 * on unload, since one of them points at the rows.
 */
#include "profile/tables/RecipeData.h"

#include "profile/tables/Cells.h"
#include "profile/tables/CurrencyData.h"

TABLE(RecipeDataManager);

namespace {

constexpr std::array<std::string_view, 2> unlockPrefixes = {"Poster_", "CH_"};

std::vector<ItemDataStrings> LoadItems(const RecipeData& recipe, const JsonObject& row, std::string_view key) {
    std::vector<ItemDataStrings> items;
    for (const std::string& piece : Cells::SplitList(QZUtils::LoadString(row, key, ""), ','))
        items.emplace_back(recipe, piece, unlockPrefixes);
    return items;
}

}  // namespace

void RecipeData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    Output = LoadItems(*this, row, "out");
    Input = LoadItems(*this, row, "in");
}

// An input whose currency is unknown makes the recipe impossible, whatever is held. A recipe
// without inputs passes.
bool RecipeData::AreInputsHeld(const CurrencyAmounts& held) const {
    return std::ranges::all_of(Input, [&](const ItemDataStrings& input) {
        return input.GetCurrencyData() && held(input.CurrencyID) >= input.CurrencyAmount;
    });
}

RecipeDataManager::RecipeDataManager() : DataManager("db_Recipes.json") {
    // The currencies have to be loaded first, because PostLoad looks up the category of a recipe's
    // input.
    AddDependency(CurrencyDataManager::Instance());
}

bool RecipeDataManager::CanCraftNow(std::string_view outputId, const CurrencyAmounts& held) const {
    return std::ranges::any_of(GetRecipeFromOutputID(outputId),
                               [&](const RecipeData* recipe) { return recipe->AreInputsHeld(held); });
}

const RecipeData* RecipeDataManager::GetRecipe(std::string_view outputId) const {
    const auto recipes = GetRecipeFromOutputID(outputId);
    return recipes.empty() ? nullptr : recipes.front();
}

// The span looks into the index itself, so it must not be kept beyond an unload. An unknown id
// gives an empty span.
std::span<const RecipeData* const> RecipeDataManager::GetRecipeFromOutputID(std::string_view outputId) const {
    const auto found = recipesByOutput.find(outputId);
    if (found == recipesByOutput.end()) return {};
    return found->second;
}

ShardUnlock RecipeDataManager::GetRecipeFromCurrency(std::string_view currencyId) const {
    const auto found = unlocksByShard.find(currencyId);
    return found == unlocksByShard.end() ? ShardUnlock{} : found->second;
}

void RecipeDataManager::PostLoad() {
    for (const RecipeData* recipe : GetDatabase()) {
        for (const ItemDataStrings& output : recipe->Output) {
            // Recipes are added in table order, which is what makes the front one the first in the
            // file.
            recipesByOutput[output.CurrencyID].push_back(recipe);
            RegisterShardUnlock(*recipe, output);
        }
    }
}

void RecipeDataManager::RegisterShardUnlock(const RecipeData& recipe, const ItemDataStrings& output) {
    // An unlock is an output of the additional type that is paid for with a single kind of input.
    // The check also keeps the access to `Input[0]` below within bounds.
    if (!output.isAdditionalType || recipe.Input.size() != 1) return;
    const CurrencyData* shard = recipe.Input[0].GetCurrencyData();
    // If several recipes use the same shard, the first one stays, because try_emplace does not
    // replace an entry.
    if (shard && shard->CurrencyCategory == CurrencyCategoryEnum::CharacterShard)
        unlocksByShard.try_emplace(shard->ID, ShardUnlock{output.CurrencyID, recipe.Input[0].CurrencyAmount});
}

// Without this a second load would append to the old lists, whose pointers belong to unloaded
// rows, and try_emplace would keep the old unlocks.
void RecipeDataManager::OnUnload() {
    recipesByOutput.clear();
    unlocksByShard.clear();
}
