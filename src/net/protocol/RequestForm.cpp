/*
 * Turns request fields into texts by key, and those into a URL-encoded body and back. `Sign` must
 * come before `Encode`, because the signature travels as one more field. Both `Sign` and
 * `IsSignedWith` compute it over the unescaped texts in the map's key order, so neither the
 * escaping nor the order of arrival changes it.
 */
#include "net/protocol/RequestForm.h"

#include <unicode/ustring.h>

#include <charconv>

#include "core/codecs/Hmac.h"
#include "core/util/Strings.h"

namespace {

void AppendEscaped(std::string& encoded, std::string_view text) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    for (const unsigned char byte : text) {
        // The bound is needed because `isalnum` depends on the locale and could pass bytes of a
        // longer UTF-8 character.
        if (byte < 0x80 && (std::isalnum(byte) || byte == '-' || byte == '_' || byte == '.')) {
            encoded += static_cast<char>(byte);
        } else {
            // A space, byte 32, becomes "%20": 32 / 16 is 2, and 32 % 16 is 0.
            encoded += {'%', digits[byte / 16], digits[byte % 16]};
        }
    }
}

bool IsUtf8(std::string_view text) {
    UErrorCode status = U_ZERO_ERROR;
    // Without a buffer ICU only measures, so valid text ends with an overflow status. Only the
    // status for invalid text counts.
    u_strFromUTF8(nullptr, 0, nullptr, text.data(), static_cast<int32_t>(text.size()), &status);
    return status != U_INVALID_CHAR_FOUND;
}

std::optional<std::string> Unescape(std::string_view encoded) {
    std::string text;
    text.reserve(encoded.size());
    for (size_t i = 0; i < encoded.size(); ++i) {
        if (encoded[i] != '%') {
            text += encoded[i] == '+' ? ' ' : encoded[i];
            continue;
        }
        const std::string_view digits = encoded.substr(i + 1, 2);
        unsigned char byte = 0;
        // Both digits must be read: "%4" at the end stops after one, and "%zz" after none.
        if (std::from_chars(digits.data(), digits.data() + digits.size(), byte, 16).ptr - digits.data() != 2) return {};
        text += static_cast<char>(byte);
        i += 2;
    }
    return IsUtf8(text) ? std::optional(std::move(text)) : std::nullopt;
}

std::string ToFormText(const JsonValue& value) {
    if (value.is_bool()) return value.get_bool() ? "1" : "0";
    // A string goes in without the quotes that JSON would add.
    return value.is_string() ? std::string(value.get_string()) : WriteJson(value);
}

}  // namespace

RequestForm RequestForm::FromJson(const JsonObject& object) {
    RequestForm form;
    for (const auto& field : object) form.fields.emplace(field.key(), ToFormText(field.value()));
    return form;
}

std::string RequestForm::Get(const std::string& key) const {
    const auto found = fields.find(key);
    return found == fields.end() ? "" : found->second;
}

std::optional<RequestForm> RequestForm::Decode(std::string_view urlEncoded) {
    RequestForm form;
    if (urlEncoded.empty()) return form;
    for (const std::string_view pair : Split(urlEncoded, '&')) {
        // Only the first "=" parts them: "a=b=c" gives the value "b=c".
        const size_t equals = pair.find('=');
        if (equals == pair.npos) return std::nullopt;
        std::optional<std::string> key = Unescape(pair.substr(0, equals));
        std::optional<std::string> value = Unescape(pair.substr(equals + 1));
        if (!key || !value || !form.fields.emplace(std::move(*key), std::move(*value)).second) return std::nullopt;
    }
    return form;
}

std::string RequestForm::Encode() const {
    std::string encoded;
    for (const auto& [key, value] : fields) {
        if (!encoded.empty()) encoded += '&';
        AppendEscaped(encoded, key);
        encoded += '=';
        AppendEscaped(encoded, value);
    }
    return encoded;
}

void RequestForm::Sign(std::string_view signingKey, std::string_view sessionNonce) {
    fields[signatureKey] = ComputeSignature(signingKey, sessionNonce);
}

bool RequestForm::IsSignedWith(std::string_view signingKey, std::string_view sessionNonce) const {
    const std::string expected = ComputeSignature(signingKey, sessionNonce);
    const std::string given = Get(signatureKey);
    return Hmac::AreEqual(given, expected);
}

std::string RequestForm::ComputeSignature(std::string_view signingKey, std::string_view sessionNonce) const {
    std::string text;
    for (const auto& [key, value] : fields) {
        // The signature cannot cover itself, and a received form already holds one when it is
        // computed again.
        if (key != signatureKey && key != requestIdKey) text.append(key).append(value);
    }
    // With a=1, b=2 and the nonce "n", the text is "a1b2n".
    text += sessionNonce;

    return ReplaceAll(ReplaceAll(Hmac::Sign(text, signingKey), "+", "-"), "/", "_");
}
