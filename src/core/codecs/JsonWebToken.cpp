/*
 * Turns a token's text into its header and payload, and writes them out again. `Decode` checks the
 * shape first, then takes each set of claims from Base64 to JSON and copies a few of them into
 * fields of their own. `ToString` writes from the whole sets alone, so a change to those separate
 * fields does not show in its text.
 */
#include "core/codecs/JsonWebToken.h"

#include "core/codecs/Base64.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"

namespace {

bool IsSegment(std::string_view text) {
    constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
    // An empty text has no wrong character for the search to find, so it needs its own test.
    return !text.empty() && text.find_first_not_of(alphabet) == std::string_view::npos;
}

JsonObject DecodeClaims(std::string_view segment) {
    const std::optional<JsonValue> claims = ParseJson(Base64Url::Decode(segment));
    if (!claims || !claims->is_object()) Throw("The token's claims are not a JSON object");
    return claims->get_object();
}

std::string GetTextClaim(const JsonObject& claims, std::string_view name) {
    const JsonValue* claim = claims.if_contains(name);
    // A missing claim and one that is not a string both give an empty text.
    return claim && claim->is_string() ? std::string(claim->get_string()) : std::string();
}

DateTime GetIssueTime(const JsonObject& claims) {
    const JsonValue* claim = claims.if_contains("iat");
    if (!claim) return zeroDateTime;
    // A number in quotes throws here, while a missing claim gives `zeroDateTime`.
    if (!claim->is_int64()) Throw("The token's \"iat\" is not an integer");
    return QZUtils::EpochToDateTime(claim->get_int64());
}

}  // namespace

bool JsonWebToken::IsValidFormat(std::string_view token) {
    const std::vector<std::string> segments = Split(Trim(token), '.');
    return segments.size() == 3 && std::ranges::all_of(segments, IsSegment);
}

bool JsonWebToken::Decode(std::string_view token) {
    if (!IsValidFormat(token)) return false;
    // The check has split the same trimmed text, so the indexes 0 to 2 exist.
    const std::vector<std::string> segments = Split(Trim(token), '.');
    Base64Url::Decode(segments[2]);  // throws if it is not even Base64

    const JsonObject headerClaims = DecodeClaims(segments[0]);
    header = {headerClaims, GetTextClaim(headerClaims, "alg"), GetTextClaim(headerClaims, "kid")};
    const JsonObject payloadClaims = DecodeClaims(segments[1]);
    // Read before `payload` is assigned, so an unreadable time leaves the former payload as it
    // was.
    const DateTime issueTime = GetIssueTime(payloadClaims);
    payload = {payloadClaims, issueTime, GetTextClaim(payloadClaims, "sub")};
    return true;
}

std::string JsonWebToken::ToString() const {
    return fmt::format("{}.{}.unsigned", Base64Url::Encode(WriteJson(header.claims)),
                       Base64Url::Encode(WriteJson(payload.claims)));
}
