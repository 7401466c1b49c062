#include "store/rules/Receipt.h"

#include "core/codecs/Hmac.h"
#include "net/protocol/WireFields.h"

namespace {

template <class Record>
std::optional<Record> Parse(std::string_view text) {
    try {
        return FromWire<Record>(ParseJsonOrThrow(text));
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

}  // namespace

void DeveloperPayload::Describe(WireFields& f) {
    f("packageID", packageId);
    f("offerID", offerId);
    f("playerID", playerId);
}

std::string DeveloperPayload::ToText() const {
    return WriteJson(ToWire(*this));
}

std::optional<DeveloperPayload> DeveloperPayload::FromText(std::string_view text) {
    return Parse<DeveloperPayload>(text);
}

void Receipt::Describe(WireFields& f) {
    f("orderId", orderId);
    f("packageName", bundleId);
    f("productId", productId);
    f("developerPayload", developerPayload);
    f("purchaseState", state);
}

std::string Receipt::ToText() const {
    return WriteJson(ToWire(*this));
}

std::optional<Receipt> Receipt::FromText(std::string_view text) {
    return Parse<Receipt>(text);
}

std::string Receipt::Sign(std::string_view text, std::string_view storeKey) {
    return Hmac::Sign(text, storeKey);
}

bool Receipt::IsSigned(std::string_view text, std::string_view signature, std::string_view storeKey) {
    return Hmac::AreEqual(signature, Sign(text, storeKey));
}
