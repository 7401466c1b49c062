#pragma once

#include <optional>
#include <string>

class WireFields;

/// What the game asks the platform's store to write into a receipt: what is bought, and for whom.
struct DeveloperPayload {
    std::string packageId;
    std::string offerId = {};
    std::string playerId = {};

    std::string ToText() const;
    /// None for a text that is no payload.
    static std::optional<DeveloperPayload> FromText(std::string_view text);
    void Describe(WireFields& f);
};

/// The record of one payment, as the platform's store writes it and the server checks it. It travels as a text beside
/// the signature of exactly that text.
struct Receipt {
    enum class State { Purchased, Canceled, Refunded };

    std::string orderId;
    std::string bundleId;
    std::string productId;
    std::string developerPayload;
    State state = State::Purchased;

    std::string ToText() const;
    /// None for a text that is no receipt. It checks no signature.
    static std::optional<Receipt> FromText(std::string_view text);
    void Describe(WireFields& f);

    static std::string Sign(std::string_view text, std::string_view storeKey);
    static bool IsSigned(std::string_view text, std::string_view signature, std::string_view storeKey);
};
