#include "core/json/Json.h"

#include <fmt/core.h>

#include <cmath>

namespace {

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

}  // namespace

std::optional<JsonValue> ParseJson(std::string_view text, boost::json::storage_ptr storage) {
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());

    boost::json::error_code error;
    JsonValue value = boost::json::parse(text, error, std::move(storage));
    if (error) return std::nullopt;
    return value;
}

std::string WriteJson(const JsonValue& value) {
    std::string text;
    Write(value, text);
    return text;
}
