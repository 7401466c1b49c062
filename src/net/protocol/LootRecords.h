#pragma once

#include "net/protocol/Message.h"
#include "net/protocol/RequestForm.h"

// Pulls from the gacha events, grab bags, and the two chests of the home screen. The server rolls them all.

/// What the server knows of a gacha event beyond its row.
struct GachaDetailInfo {
    struct Bonus {
        std::string item;
        int amount = 0;

        void Describe(WireFields& f) {
            f("item", item);
            f("amount", amount);
        }
    };

    std::string ID;
    /// The player has not pulled from it yet, nor looked at it in this session.
    bool isNew = false;
    /// The player can still earn the bonus.
    bool isAvailable = false;
    /// The pulls after which the bonus is handed out, and how many of them the player has made.
    int requiredSpins = 0;
    int claimed = 0;
    /// When the player got the bonus, in Unix seconds; else 0.
    int64_t timestamp = 0;
    std::vector<Bonus> rewardList = {};

    void Describe(WireFields& f) {
        f("ID", ID);
        f("New", isNew);
        f("Available", isAvailable);
        f("Value", requiredSpins);
        f("Claimed", claimed);
        f.Optional("Timestamp", timestamp);
        f("Rewards", rewardList);
    }
};

struct GachaDetailsMessage {
    static constexpr MessageType type = "6005";
    std::vector<GachaDetailInfo> events;

    void Describe(WireFields& f) { f("events", events); }
};

struct GetGachaDetailsRequest {
    static constexpr std::string_view path = "gr_gacha/r7/get_gacha_details/";
    static constexpr bool isQuery = true;
    using Reply = GachaDetailsMessage;
};

struct GachaOpenedMessage {
    static constexpr MessageType type = "6000";
    /// Each is the JSON text of what `RewardRecords::Write` gives.
    std::vector<std::string> rewards;
    /// What `GRAnalyticsTransaction` reads and writes.
    std::optional<JsonObject> transaction;

    void Describe(WireFields& f) {
        f("rewards", rewards);
        f("transaction", transaction);
    }
};

struct OpenGachaRequest {
    static constexpr std::string_view path = "gr_gacha/r7/open_gacha/";
    using Reply = GachaOpenedMessage;
    std::string eventId;
    /// Pays with the event's own currency, not with the one that buys packs.
    bool useToken = false;
    /// The number of pulls.
    int amount = 1;
    int amountGuaranteed = 0;
    bool isStarChest = false;
    /// A GUID. Some servers know a repeated pull by it; ours has the nonce for that.
    std::string requestId = {};

    void Describe(WireFields& f) {
        f("event_type_id", eventId);
        f("use_token", useToken);
        f("amount", amount);
        f("amount_guaranteed", amountGuaranteed);
        f.Optional("is_star_chest", isStarChest);
        f.Optional(RequestForm::requestIdKey, requestId);
    }
};

struct PurchasableBagsMessage {
    static constexpr MessageType type = "6505";
    /// Each is the JSON text of a `GrabBagPurchasableData`.
    std::vector<std::string> bags;

    void Describe(WireFields& f) { f("bags", bags); }
};

struct GetPurchasableBagsRequest {
    static constexpr std::string_view path = "gr_grabbag/get_purchasable_bags/";
    static constexpr bool isQuery = true;
    using Reply = PurchasableBagsMessage;
    /// Asks for the bags that tokens open, not for those that are sold for a currency.
    bool useToken = false;
    bool isStore = false;

    void Describe(WireFields& f) {
        f("use_token", useToken);
        f("is_store", isStore);
    }
};

struct BagsOpenedMessage {
    static constexpr MessageType type = "6500";
    /// Each is the JSON text of a `GrabBagOpenData`.
    std::vector<std::string> items;
    /// What `GRAnalyticsTransaction` reads and writes.
    std::optional<JsonObject> transaction;

    void Describe(WireFields& f) {
        f("items", items);
        f("transaction", transaction);
    }
};

struct OpenBagRequest {
    static constexpr std::string_view path = "gr_grabbag/open_bag/";
    using Reply = BagsOpenedMessage;
    /// The server opens no more with one request.
    static constexpr int mostBags = 500;
    std::string bagId;
    /// Pays with one token a bag, not with its price.
    bool useToken = false;
    int amount = 1;
    bool isBuy = false;

    void Describe(WireFields& f) {
        f("bag_id", bagId);
        f("use_token", useToken);
        f("amount", amount);
        f("is_buy", isBuy);
    }
};

struct StarChestMessage {
    static constexpr MessageType type = "3087";
    /// A number that nobody reads, and then reward texts such as "SoftCurrency:100".
    JsonArray contents;

    void Describe(WireFields& f) { f("contents", contents); }
};

/// Takes the stars that the chest costs: see `StarChest`.
struct GetStarChestRequest {
    static constexpr std::string_view path = "gr_userdata/get_star_chest/";
    using Reply = StarChestMessage;
};

struct LevelChestMessage : StarChestMessage {
    static constexpr MessageType type = "3088";
};

/// Takes one key.
struct GetLevelChestRequest {
    static constexpr std::string_view path = "gr_userdata/get_level_chest/";
    using Reply = LevelChestMessage;
};
