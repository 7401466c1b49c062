#pragma once

#include "net/protocol/InventoryUpdate.h"
#include "net/protocol/Message.h"

// Amounts, their timers, rank XP and posters. An amount in a message is always the new total.

using AmountsById = std::map<std::string, int>;

/// The usual answer to anything that gives or takes. It stands before the reply's awaited message.
struct InventoryUpdateMessage {
    static constexpr MessageType type = "9000";
    /// What `InventoryUpdate` reads and writes.
    JsonObject update;
    /// What `GRAnalyticsTransaction` reads and writes.
    std::optional<JsonObject> transaction;

    void Describe(WireFields& f) {
        f("update", update);
        f("transaction", transaction);
    }
};

struct FullInventoryUpdateMessage : InventoryUpdateMessage {
    static constexpr MessageType type = "9001";
};

// Currencies

struct CurrencyMessage {
    static constexpr MessageType type = "3015";
    AmountsById amounts;

    void Describe(WireFields& f) { f.Rest("amounts", amounts); }
};

struct AddCurrencyMessage : CurrencyMessage {
    static constexpr MessageType type = "3010";
};

struct SetCurrencyMessage : CurrencyMessage {
    static constexpr MessageType type = "3011";
};

struct GetCurrencyRequest {
    static constexpr std::string_view path = "gr_userdata/get_user_currency/";
    static constexpr bool isQuery = true;
    using Reply = CurrencyMessage;
    std::vector<std::string> currencyIds;

    void Describe(WireFields& f) { f.JsonText("currency_ids", currencyIds); }
};

/// A currency that it does not list is at 0.
struct AllCurrencyMessage {
    static constexpr MessageType type = "3016";
    AmountsById amounts;

    void Describe(WireFields& f) { f.JsonText("amounts", amounts); }
};

struct GetAllCurrencyRequest {
    static constexpr std::string_view path = "gr_userdata/get_all_user_currency/";
    static constexpr bool isQuery = true;
    using Reply = AllCurrencyMessage;
};

/// It carries no amounts: those are in the reply's inventory update.
struct CurrencyConvertedMessage {
    static constexpr MessageType type = "3012";
    std::string packageId;
    std::string transactionId;
    /// It is empty or "None" for a package that was not bought through an offer.
    std::string offerId;

    void Describe(WireFields& f) {
        f("package_id", packageId);
        f("transaction_id", transactionId);
        f("offer_id", offerId);
    }
};

struct ConvertCurrencyRequest {
    static constexpr std::string_view path = "gr_userdata/convert_user_currency/";
    using Reply = CurrencyConvertedMessage;
    std::string packageId;
    /// Above 0, it replaces the amount that the package gives, and the price follows.
    int overrideToAmount = 0;
    std::string offerId;

    void Describe(WireFields& f) {
        f("package_id", packageId);
        f.Optional("override_to_amount", overrideToAmount);
        f.Optional("offer_id", offerId);
    }
};

struct CraftRequest {
    static constexpr std::string_view path = "gr_userdata/create_from_recipe/";
    using Reply = InventoryUpdateMessage;
    std::string recipeId;

    void Describe(WireFields& f) { f("recipe_id", recipeId); }
};

// Regeneration

struct RegenerationTimersMessage {
    static constexpr MessageType type = "3083";
    /// When each currency last grew, in Unix seconds; 0 while its bank is full.
    std::map<std::string, uint32_t> times;
    AmountsById amounts;

    void Describe(WireFields& f) {
        f.IfFits("times", times);
        f.Rest("amounts", amounts);
    }
};

struct AllRegenerationTimersMessage : RegenerationTimersMessage {
    static constexpr MessageType type = "3084";
};

struct GetRegenerationTimersRequest {
    static constexpr std::string_view path = "gr_inventory/get_currency_regen_timers/";
    static constexpr bool isQuery = true;
    using Reply = RegenerationTimersMessage;
    std::vector<std::string> currencyIds;

    void Describe(WireFields& f) { f.JsonText("currency_ids", currencyIds); }
};

struct GetAllRegenerationTimersRequest {
    static constexpr std::string_view path = "gr_inventory/get_all_currency_regen_timers/";
    static constexpr bool isQuery = true;
    using Reply = AllRegenerationTimersMessage;
};

struct HealthPackTimestampMessage {
    static constexpr MessageType type = "9002";
    uint32_t time = 0;

    void Describe(WireFields& f) { f("time", time); }
};

// Rank XP

struct RankXPMessage {
    static constexpr MessageType type = "3050";
    int xp = 0;

    void Describe(WireFields& f) { f("xp", xp); }
};

struct GetRankXPRequest {
    static constexpr std::string_view path = "gr_userdata/get_user_xp/";
    static constexpr bool isQuery = true;
    using Reply = RankXPMessage;
};

// Posters. One that a message does not list keeps its count.

struct PostersMessage {
    static constexpr MessageType type = "3025";
    AmountsById counts;

    void Describe(WireFields& f) { f.Rest("counts", counts); }
};

struct AddPostersMessage : PostersMessage {
    static constexpr MessageType type = "3020";
};

struct AllPostersMessage {
    static constexpr MessageType type = "3026";
    AmountsById counts;

    void Describe(WireFields& f) { f.JsonText("counts", counts); }
};

struct GetAllPostersRequest {
    static constexpr std::string_view path = "gr_userdata/get_all_user_posters/";
    static constexpr bool isQuery = true;
    using Reply = AllPostersMessage;
};
