#pragma once

#include "net/protocol/Message.h"

// Purchases for money, the offers, and cash contracts. An offer travels as the object that `OffersData` reads.

/// The server has just granted what a receipt has paid for. It does not come for a receipt that is sent again.
struct PurchaseAwardedMessage {
    static constexpr MessageType type = "98";
    std::string analyticsId;

    void Describe(WireFields& f) { f("analytics_id", analyticsId); }
};

struct VerifyAndAwardPurchaseRequest {
    static constexpr std::string_view path = "yk_billing/r7/verify_and_award_purchase/";
    static constexpr bool isQuery = true;
    /// Its "result" is "okay", "rejected" or "retry". Without it, the receipt is kept and sent again.
    using Reply = ResultMessage;
    std::string store;
    std::string productId;
    std::string packageId;
    std::string offerId = {};
    std::string receipt;
    std::string signature;
    /// It is 1 for a fresh purchase, and 0 for one that is sent again.
    int isCurrent = 1;
    std::string bundleId = {};
    // These only serve the analytics.
    std::string currencyLocal = "USD";
    int amountLocal = 0;
    int amountUsd = 0;
    std::string analyticsId = {};

    void Describe(WireFields& f) {
        f("store", store);
        f("product_id", productId);
        f("package_id", packageId);
        f.Optional("offer_id", offerId);
        f("receipt", receipt);
        f("iap_signature", signature);
        f("is_current", isCurrent);
        f("bundle_id", bundleId);
        f("currency_local", currencyLocal);
        f("amount_local", amountLocal);
        f("amount_usd", amountUsd);
        f("analytics_id", analyticsId);
    }
};

struct OffersMessage {
    static constexpr MessageType type = "7050";
    JsonArray offers;
    /// The seconds until the season store changes its stock.
    std::optional<int> seasonSeconds = {};

    void Describe(WireFields& f) {
        f("offers", offers);
        f("season_seconds", seasonSeconds);
    }
};

struct GetOffersRequest {
    static constexpr std::string_view path = "offers/get_offers/";
    static constexpr bool isQuery = true;
    using Reply = OffersMessage;
};

/// Either says that the offers were seen and which of them tapped, or sets the fill of piggy banks.
struct StoreOfferStateRequest {
    static constexpr std::string_view path = "offers/store_offer_state/";
    std::vector<std::string> offerIds;
    std::optional<std::vector<bool>> isClicked = {};
    std::optional<int> fillAmount = {};

    struct Reply {
        static constexpr MessageType type = "7051";
    };

    void Describe(WireFields& f) {
        f("offer_ids", offerIds);
        f("is_clicked", isClicked);
        f("fill_amount", fillAmount);
    }
};

struct ResetOfferStateRequest {
    static constexpr std::string_view path = "offers/reset_offer_state/";
    std::vector<std::string> offerIds;

    struct Reply {
        static constexpr MessageType type = "7052";
    };

    void Describe(WireFields& f) { f("offer_ids", offerIds); }
};

struct LimitedOffersMessage {
    static constexpr MessageType type = "7053";
    JsonArray offers;
    /// The Unix second at which the period of this stock began.
    int refreshTime = -1;

    void Describe(WireFields& f) {
        f("offers", offers);
        f.Optional("refresh_time", refreshTime, -1);
    }
};

struct GetLimitedOffersRequest {
    static constexpr std::string_view path = "offers/get_limited_offers/";
    static constexpr bool isQuery = true;
    using Reply = LimitedOffersMessage;
    std::string offerType = "SeasonStore";

    void Describe(WireFields& f) { f("offer_type", offerType); }
};

struct LimitedOffersRefreshedMessage {
    static constexpr MessageType type = "7054";
    JsonArray offers;

    void Describe(WireFields& f) { f("offers", offers); }
};

/// Pays for a new stock before the period is over.
struct RefreshLimitedOffersRequest {
    static constexpr std::string_view path = "offers/refresh_limited_offers/";
    using Reply = LimitedOffersRefreshedMessage;
    std::string offerType = "SeasonStore";

    void Describe(WireFields& f) { f("offer_type", offerType); }
};

/// A contract that has been started. Times are Unix seconds.
struct ContractRecord {
    std::string contractId;
    int64_t start = 0;
    int claims = 0;
    /// It is 0 until the first claim.
    int64_t lastClaim = 0;
    bool isActive = true;

    void Describe(WireFields& f) {
        f.Optional("contract", contractId);
        f.Optional("start", start);
        f.Optional("claims", claims);
        f.Optional("time", lastClaim);
        f.Optional("active", isActive, false);
    }
};

/// A contract that the player may buy.
struct ContractOfferRecord {
    bool isRenewal = false;
    /// In Unix seconds; 0 for never.
    int64_t expires = 0;

    void Describe(WireFields& f) {
        f.Optional("renewal", isRenewal);
        f.Optional("expires", expires);
    }
};

/// By the contract's id.
using ContractOfferRecords = std::map<std::string, ContractOfferRecord>;

struct ContractInfoMessage {
    static constexpr MessageType type = "3300";
    std::vector<ContractRecord> contracts;
    std::optional<ContractOfferRecords> offers = {};

    void Describe(WireFields& f) {
        f("contracts", contracts);
        f("offers", offers);
    }
};

struct ContractsDeletedMessage : ContractInfoMessage {
    static constexpr MessageType type = "3304";
};

struct ContractsFinishedMessage : ContractInfoMessage {
    static constexpr MessageType type = "3305";
};

struct ContractExpeditedMessage {
    static constexpr MessageType type = "3303";
    ContractRecord contract;
    std::optional<ContractOfferRecords> offers = {};

    void Describe(WireFields& f) {
        f("contract", contract);
        f("offers", offers);
    }
};

struct GetPlayerCashContractsRequest {
    static constexpr std::string_view path = "gr_cashcontract/get_player_contract_info/";
    static constexpr bool isQuery = true;
    using Reply = ContractInfoMessage;
};

struct ContractStartedMessage {
    static constexpr MessageType type = "3301";
    ContractRecord contract;

    void Describe(WireFields& f) { f("contract", contract); }
};

struct StartCashContractRequest {
    static constexpr std::string_view path = "gr_cashcontract/start_contract/";
    using Reply = ContractStartedMessage;
    /// The token that is spent.
    std::string currencyId;

    void Describe(WireFields& f) { f("currency_id", currencyId); }
};

/// What the bag has held and the step's extra items come before it, in a `BagsOpenedMessage`.
struct ContractClaimedMessage {
    static constexpr MessageType type = "3302";
    ContractRecord contract;

    void Describe(WireFields& f) {
        JsonValue unused;
        f("unused", unused);
        f("contract", contract);
    }
};

struct ClaimCashContractRewardsRequest {
    static constexpr std::string_view path = "gr_cashcontract/claim_contract_rewards/";
    using Reply = ContractClaimedMessage;
    std::string contractId;

    void Describe(WireFields& f) { f("contract_id", contractId); }
};
