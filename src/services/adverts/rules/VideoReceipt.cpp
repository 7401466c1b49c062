/*
 * Writes a receipt as JSON and reads it back through one list of fields, so a renamed field would
 * no longer match receipts that are already stored.
 */
#include "services/adverts/rules/VideoReceipt.h"

#include "net/protocol/WireFields.h"

void VideoCustomData::Describe(WireFields& f) {
    f("userId", playerId);
    f("custom_subdomain", subdomain);
    f("placement_name", placement);
    f("variant_ids", variantIds);
}

void VideoReceipt::Describe(WireFields& f) {
    f("view_id", viewId);
    f("custom_data", customData);
}

std::string VideoReceipt::ToText() const {
    return WriteJson(ToWire(*this));
}

std::optional<VideoReceipt> VideoReceipt::FromText(std::string_view text) {
    // A failure in the parsing or in the reading of the fields becomes an empty result, so callers
    // need no handler of their own.
    try {
        return FromWire<VideoReceipt>(ParseJsonOrThrow(text));
    } catch (const std::exception&) {
        return std::nullopt;
    }
}
