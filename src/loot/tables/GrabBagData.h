#pragma once

#include <span>

#include "core/tables/DataManager.h"
#include "loot/tables/SaleWindow.h"
#include "profile/rules/InventoryItem.h"

/// A stocked bag of random items, bought with a currency or opened with a bag token.
class GrabBagData : public LoadableData {
public:
    /// A number of items that the bag may yield. A count below 1 is no choice.
    struct PullCount {
        int count = 0;
        int weight = 0;
    };

    // These are text keys.
    std::string DisplayName;
    std::string Description;
    std::string DescriptionStore;

    /// A bag is on sale only if the server also offers it. Its offer may name other dates.
    SaleWindow Sale;
    const CurrencyData* Currency = nullptr;
    int Cost = 0;
    int Stock = 0;
    std::string BagTexture;
    std::string BagTextureOpen;
    std::string BagTextureStore;
    std::string BackgroundTexture;
    std::array<PullCount, 3> PullCounts{};
    int PullCountMin = 0;
    int PullCountMax = 0;
    std::string EventCarouselID;
    bool ShowInStore = false;
    std::vector<std::string> BagPoolIDs;

    void Populate(const JsonObject& row) override;

    /// A token opens it, and its cost is no price.
    bool IsTokenBag() const;

private:
    void ReadCost(const std::string& text);
    void ReadPullCounts(const JsonObject& row);
};

class GrabBagDataManager : public DataManager<GrabBagDataManager, GrabBagData> {
public:
    GrabBagDataManager();

    /// The first bag that costs this currency: the one that a bag token opens.
    const GrabBagData* GetGrabBagDataByCurrency(std::string_view currencyId) const;
};

/// An item that bags can yield. Its id is the item's id, with ":" and an amount or without.
class GrabBagPoolData : public LoadableData {
public:
    void Populate(const JsonObject& row) override;

    std::string GetItemID() const;
    /// 1 for an id without an amount.
    int GetAmount() const;
    /// A poster, a currency or a skin; `Empty` for anything else.
    InventoryItem GenerateInventoryItem() const;
};

struct GrabBagPoolWeight {
    const GrabBagPoolData* data = nullptr;
    int weight = 0;
};

/// One row for each item, with a column for each pool that holds it.
class GrabBagPoolDataManager : public DataManager<GrabBagPoolDataManager, GrabBagPoolData> {
public:
    GrabBagPoolDataManager() : DataManager("db_BagPools.json") {}

    /// In file order; empty for an unknown pool.
    std::span<const GrabBagPoolWeight> GetPoolDataListByWeightID(std::string_view poolId) const;

private:
    void OnDataAdded(GrabBagPoolData& row, const JsonObject& json) override;
    void OnUnload() override { pools.clear(); }

    StringMap<std::vector<GrabBagPoolWeight>> pools;
};

/// The kinds by which a bag's contents are presented. Their names are the ids of the mystery rows.
enum class PoolItemType {
    Invalid = -1,
    PosterWrestler,
    PosterWrestlerAcrobat,
    PosterWrestlerPowerhouse,
    PosterWrestlerShowboat,
    PosterWrestlerStriker,
    PosterWrestlerTechnician,
    PosterWrestlerTrickster,
    Token,
    Currency,
    CurrencySoft,
    CurrencyHard,
    Skin,
    Weapon,
    Consumable
};
ENUM_NAMES(PoolItemType, Invalid, PosterWrestler, PosterWrestlerAcrobat, PosterWrestlerPowerhouse,
           PosterWrestlerShowboat, PosterWrestlerStriker, PosterWrestlerTechnician, PosterWrestlerTrickster, Token,
           Currency, CurrencySoft, CurrencyHard, Skin, Weapon, Consumable);

/// The picture, title and text of one kind of a bag's contents, in the language in which the table was loaded.
class GrabBagMysteryData : public LoadableData {
public:
    std::string TextureName;
    std::string Title;
    std::string Description;

    void Populate(const JsonObject& row) override;
};

class GrabBagMysteryDataManager : public DataManager<GrabBagMysteryDataManager, GrabBagMysteryData> {
public:
    GrabBagMysteryDataManager() : DataManager("db_GrabBagMysteryData.json") {}

    const GrabBagMysteryData* GetMysteryData(PoolItemType type) const { return GetData(GetEnumName(type), AllowNull); }
};
