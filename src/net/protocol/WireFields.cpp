#include "net/protocol/WireFields.h"

#include <set>

#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"

namespace {

[[noreturn]] void Reject(FieldError::Kind kind, std::string_view key, const JsonValue& found) {
    constexpr size_t mostShown = 60;
    throw FieldError(kind, key, WriteJson(found).substr(0, mostShown));
}

template <class Number>
std::optional<Number> ToNumber(const JsonValue& json) {
    if (json.is_string()) return ParseNumber<Number>(json.get_string());
    boost::json::error_code error;
    const Number number = json.to_number<Number>(error);
    return error ? std::nullopt : std::optional(number);
}

std::optional<int64_t> ToInteger(const JsonValue& json) {
    if (json.is_bool()) return json.get_bool();
    if (!json.is_double()) return ToNumber<int64_t>(json);
    constexpr double limit = 0x1p62;
    const double rounded = std::floor(json.get_double() + 0.5);
    return std::abs(rounded) < limit ? std::optional(static_cast<int64_t>(rounded)) : std::nullopt;
}

}  // namespace

void WireFields::Within(std::string_view key, int& value, int min, int max) {
    if (target) return Put(key, value);
    if (const JsonValue* json = TakeRequired(key)) {
        value = static_cast<int>(WireValues::ReadInteger(*json, key, min, max));
    }
}

void WireFields::Within(std::string_view key, std::optional<int>& value, int min, int max) {
    if (target) return Put(key, ToWire(value));
    const JsonValue* json = Take(key);
    value = json ? std::optional(static_cast<int>(WireValues::ReadInteger(*json, key, min, max))) : std::nullopt;
}

WireFields WireFields::InPlace() const {
    WireFields fields = *this;
    if (source == WireSource::Reply) fields.source = WireSource::ReplyInPlace;
    return fields;
}

void WireFields::Group(std::string_view key, const std::function<void(WireFields&)>& describe) {
    JsonValue group = JsonObject();
    if (target) {
        WireFields inner(group);
        describe(inner);
        Put(key, std::move(group));
    } else if (const JsonValue* json = TakeRequired(key)) {
        WireFields inner(WireValues::ReadNested(*json, key, boost::json::kind::object, group), source);
        describe(inner);
    }
}

const JsonValue* WireFields::Take(std::string_view key) {
    const JsonValue* json =
        origin->is_array() ? origin->get_array().if_contains(position++) : origin->as_object().if_contains(key);
    return json && !json->is_null() ? json : nullptr;
}

const JsonValue* WireFields::TakeRequired(std::string_view key) {
    const JsonValue* json = Take(key);
    if (!json && source == WireSource::Form) throw FieldError(FieldError::Kind::MissingKey, key);
    return json;
}

void WireFields::OpenOnlyList() {
    if (origin && position == 0 && origin->as_array().size() == 1 && origin->at(0).is_array()) origin = &origin->at(0);
}

bool WireFields::HasMorePositions() const {
    return origin && position < origin->as_array().size();
}

void WireFields::Put(std::string_view key, JsonValue value) {
    if (target->is_array()) {
        target->get_array().push_back(std::move(value));
    } else if (!value.is_null()) {
        target->as_object()[key] = std::move(value);
    }
}

namespace WireValues {

thread_local Document* Document::current = nullptr;

void Document::LeaveOut(std::string_view key) {
    thread_local std::set<std::string> told;
    for (Document* document = current; document; document = document->outer) document->isWhole = false;
    std::string place(current ? current->name : "a record");
    if (!key.empty()) place = fmt::format("\"{}\" of {}", key, place);
    if (!told.insert(place).second) return;
    try {
        throw;
    } catch (const std::exception& error) {
        Log::Warning("What cannot be read in {} is left out: {}", place, error.what());
    }
}

bool ReadBool(const JsonValue& json, std::string_view key) {
    return json.is_bool() ? json.get_bool() : ReadInteger(json, key, 0, 1) == 1;
}

int64_t ReadInteger(const JsonValue& json, std::string_view key, int64_t min, int64_t max) {
    const std::optional<int64_t> number = ToInteger(json);
    if (!number) Reject(FieldError::Kind::WrongKind, key, json);
    if (*number < min || *number > max) Reject(FieldError::Kind::OutOfRange, key, json);
    return *number;
}

double ReadFraction(const JsonValue& json, std::string_view key, WireSource source) {
    const std::optional<double> number = ToNumber<double>(json);
    if (!number || !std::isfinite(*number)) Reject(FieldError::Kind::WrongKind, key, json);
    if (source == WireSource::Form && (*number < 0 || *number > largestFormInt)) {
        Reject(FieldError::Kind::OutOfRange, key, json);
    }
    return *number;
}

std::string ReadText(const JsonValue& json, std::string_view key) {
    if (!json.is_string()) Reject(FieldError::Kind::WrongKind, key, json);
    return std::string(json.get_string());
}

const JsonValue& ReadNested(const JsonValue& json, std::string_view key, boost::json::kind kind, JsonValue& parsed) {
    if (json.kind() == kind) return json;
    if (json == "") return parsed = kind == boost::json::kind::array ? JsonValue(JsonArray()) : JsonValue(JsonObject());
    if (json.is_string()) parsed = ParseJson(json.get_string()).value_or(JsonValue());
    if (parsed.kind() != kind) Reject(FieldError::Kind::WrongKind, key, json);
    return parsed;
}

}  // namespace WireValues
