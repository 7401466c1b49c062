#pragma once

#include "core/tables/DataManager.h"
#include "profile/rules/ItemDataStrings.h"

/// Turns held currencies into an item: gear from materials, a superstar's poster from shards. The server crafts.
class RecipeData : public LoadableData {
public:
    /// A bare id that begins with "Poster_" or "CH_" counts as an item, not as a currency.
    std::vector<ItemDataStrings> Output;
    std::vector<ItemDataStrings> Input;

    void Populate(const JsonObject& row) override;

    bool AreInputsHeld(const CurrencyAmounts& held) const;
};

/// The poster or superstar that a kind of shard unlocks, and how many shards that takes.
struct ShardUnlock {
    std::string outputId;
    int shardCount = 0;

    bool operator==(const ShardUnlock&) const = default;
};

class RecipeDataManager : public DataManager<RecipeDataManager, RecipeData> {
public:
    RecipeDataManager();

    /// Whether any recipe produces the id.
    bool CanCraft(std::string_view outputId) const { return recipesByOutput.contains(outputId); }
    bool CanCraftNow(std::string_view outputId, const CurrencyAmounts& held) const;
    /// The first recipe in the file that produces the id, or none.
    const RecipeData* GetRecipe(std::string_view outputId) const;
    std::span<const RecipeData* const> GetRecipeFromOutputID(std::string_view outputId) const;
    /// An empty id and 0 for a currency that unlocks nobody.
    ShardUnlock GetRecipeFromCurrency(std::string_view currencyId) const;

private:
    void PostLoad() override;
    void OnUnload() override;
    void RegisterShardUnlock(const RecipeData& recipe, const ItemDataStrings& output);

    StringMap<std::vector<const RecipeData*>> recipesByOutput;
    StringMap<ShardUnlock> unlocksByShard;
};
