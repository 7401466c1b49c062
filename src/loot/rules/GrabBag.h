#pragma once

#include <span>
#include <vector>

#include "loot/rules/RewardEntry.h"
#include "loot/tables/SaleWindow.h"

class GrabBagData;

/// A bag as the server offers it.
struct GrabBagPurchasableData {
    std::string bagID;
    int remainingStock = 0;
    bool isToken = false;
    std::optional<DateTime> StartDate = {};
    std::optional<DateTime> EndDate = {};

    static GrabBagPurchasableData FromJson(const JsonObject& json);
    JsonObject ToJson() const;
};

/// One item that came out of an opened bag.
struct GrabBagOpenData {
    std::string bagID;
    /// Which of the bags of one request it came from.
    int bagIndex = 0;
    /// It may carry ":" and an amount.
    std::string itemID = {};
    int amount = 0;
    int remainingStock = 0;
    bool isToken = false;
    /// What a duplicate was turned into; empty for nothing.
    std::string convertedToItemID = {};
    int convertedToAmount = 0;
    PosterUsageType posterUsage = PosterUsageType::New;
    int balance = 0;
    ObtainMethodType obtainMethod = ObtainMethodType::Unknown;

    static GrabBagOpenData FromJson(const JsonObject& json);
    JsonObject ToJson() const;

    /// The reward with its poster usage, balance and conversion; none when the tables lack one of its ids.
    std::optional<RewardEntry> ToRewardEntry() const;
};

/// The items of one opened bag.
struct GrabBagReassembled {
    std::string bagID;
    int bagIndex = 0;
    ObtainMethodType obtainMethod = ObtainMethodType::Unknown;
    std::vector<GrabBagOpenData> grabBagOpenDataList = {};

    /// Groups a reply's items by bag, in the order of each bag's first item.
    static std::vector<GrabBagReassembled> ReassembleBags(std::span<const GrabBagOpenData> items);
    /// Item and amount only. Items that the tables lack are left out.
    std::vector<RewardEntry> GetRewardList() const;

    /// Compares which bag it is, not what it holds.
    bool operator==(const GrabBagReassembled& other) const;
};

/// A bag as the client knows it now: an offer of the server, or bags that the player holds as tokens.
class GrabBag {
public:
    std::string ID;
    /// None for an offer of a bag that the table lacks.
    const GrabBagData* Data = nullptr;
    /// How many more can be bought or opened.
    int Stock = 0;
    bool useToken = false;
    /// The row's, with the dates that the server's offer has.
    SaleWindow Sale;

    GrabBag() = default;
    /// With the row's full stock. A null row gives an empty bag.
    GrabBag(const GrabBagData* data, bool useToken);
    /// Makes a bag that is only looked into, as when a screen asks whether a token's bag can hold an item.
    GrabBag(std::string id, const GrabBagData* data, int count);
    explicit GrabBag(const GrabBagPurchasableData& offer);

    // The stock never falls below 0.
    void SetStock(int64_t stock);
    void AddStock(int delta) { SetStock(int64_t{Stock} + delta); }
    void RemoveStock(int delta) { SetStock(int64_t{Stock} - delta); }
};
