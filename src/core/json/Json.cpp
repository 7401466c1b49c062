#include "core/json/Json.h"

#include <fmt/core.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

constexpr size_t escapeLength = 6;

std::string RepairUtf8(std::string text) {
    std::string repaired;
    size_t copied = 0;
    for (size_t next = 0; next < text.size();) {
        const size_t start = next;
        UChar32 character = 0;
        U8_NEXT(text.data(), next, text.size(), character);
        if (character >= 0) continue;
        repaired.append(text, copied, start - copied).append("\uFFFD");
        copied = next;
    }
    return copied == 0 ? std::move(text) : repaired.append(text, copied);
}

void Write(const JsonValue& value, std::string& out);

void WriteFraction(double number, std::string& out) {
    if (!std::isfinite(number)) {
        out += "null";
        return;
    }
    std::string text = fmt::format("{}", number);
    if (text.find('.') == std::string::npos) text.insert(std::min(text.find('e'), text.size()), ".0");
    out += text;
}

void WriteArray(const JsonArray& array, std::string& out) {
    out += '[';
    for (const JsonValue& element : array) {
        if (&element != array.begin()) out += ',';
        Write(element, out);
    }
    out += ']';
}

void WriteObject(const JsonObject& object, std::string& out) {
    out += '{';
    for (const auto& member : object) {
        if (&member != object.begin()) out += ',';
        out += boost::json::serialize(member.key());
        out += ':';
        Write(member.value(), out);
    }
    out += '}';
}

void Write(const JsonValue& value, std::string& out) {
    switch (value.kind()) {
    case boost::json::kind::double_: return WriteFraction(value.get_double(), out);
    case boost::json::kind::array: return WriteArray(value.get_array(), out);
    case boost::json::kind::object: return WriteObject(value.get_object(), out);
    default: out += boost::json::serialize(value);
    }
}

/// The UTF-16 unit of the escape "\\uXXXX" at `position`; 0 where there is none.
uint16_t ReadEscapedUnit(std::string_view text, size_t position) {
    if (text.size() < position + escapeLength || text.substr(position, 2) != "\\u") return 0;
    uint16_t unit = 0;
    std::from_chars(text.data() + position + 2, text.data() + position + escapeLength, unit, 16);
    return unit;
}

std::string ReplaceLoneSurrogates(std::string text) {
    for (size_t at = text.find('\\'); at != text.npos; at = text.find('\\', at + 2)) {
        const uint16_t unit = ReadEscapedUnit(text, at);
        if (U16_IS_LEAD(unit) && U16_IS_TRAIL(ReadEscapedUnit(text, at + escapeLength))) {
            at += escapeLength;
        } else if (U16_IS_SURROGATE(unit)) {
            text.replace(at, escapeLength, "\\uFFFD");
        }
    }
    return text;
}

struct Parsed {
    JsonValue value;
    /// Empty after success.
    std::string error;
};

Parsed ParseStrictly(std::string_view text, boost::json::storage_ptr storage) {
    boost::json::parser parser;
    parser.reset(std::move(storage));
    boost::json::error_code error;
    const std::string_view read = text.substr(0, parser.write(text, error));
    if (!error) return {parser.release()};
    const size_t column = read.size() - (read.rfind('\n') + 1) + 1;
    return {.error =
                fmt::format("line {}, column {}: {}", std::ranges::count(read, '\n') + 1, column, error.message())};
}

Parsed Parse(std::string_view text, const boost::json::storage_ptr& storage) {
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());
    Parsed parsed = ParseStrictly(text, storage);
    if (parsed.error.empty()) return parsed;
    return ParseStrictly(ReplaceLoneSurrogates(RepairUtf8(std::string(text))), storage);
}

}  // namespace

JsonValue ParseJsonOrThrow(std::string_view text, boost::json::storage_ptr storage) {
    Parsed parsed = Parse(text, storage);
    if (!parsed.error.empty()) throw std::runtime_error(parsed.error);
    return std::move(parsed.value);
}

std::optional<JsonValue> ParseJson(std::string_view text, boost::json::storage_ptr storage) {
    Parsed parsed = Parse(text, storage);
    if (!parsed.error.empty()) return std::nullopt;
    return std::move(parsed.value);
}

std::string WriteJson(const JsonValue& value) {
    std::string text;
    Write(value, text);
    return RepairUtf8(std::move(text));
}
