#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/json/Json.h"

/// Ties together every change of the player's economy that one action causes, such as a gacha pull or a battle's
/// rewards. The events of that action quote its id. The server sends one along with the changes that it makes.
class GRAnalyticsTransaction {
public:
    /// For changes that are not to be reported.
    static const GRAnalyticsTransaction IGNORE;

    std::string id = "0";
    /// In Unix seconds of the server's clock; 0 for a transaction that was never started.
    int64_t startTime = 0;
    std::string type = "unknown";
    std::string description = "unknown";
    /// What the action was about, such as the id of a bag or an offer. It may be empty.
    std::string subType;
    bool ignoreGameTransactions = false;
    JsonObject extraInfo;

    GRAnalyticsTransaction() = default;
    /// Starts a transaction now, with a new id. A word outside the vocabularies is used with a warning.
    GRAnalyticsTransaction(std::string type, std::string description, JsonObject extra = {});

    /// Reads the analytics object of a server message. Texts among its extras that begin with "!!" are localised.
    static GRAnalyticsTransaction FromServer(const JsonObject& serverAnalytics);
    /// The object that `FromServer` reads.
    JsonObject ToJson() const;

    static GRAnalyticsTransaction CreateGachaGameTransaction(std::string_view eventId, std::string_view eventName,
                                                             bool isLimitedTime, int spinCount);

    /// Never negative, and 0 for a transaction that was never started.
    int64_t GetElapsedSeconds() const;
};
