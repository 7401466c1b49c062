#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/json/Json.h"
#include "core/json/TextValues.h"

/// Where a record is read from, which decides how strictly.
enum class WireSource {
    /// A server sent it, or it was stored, perhaps by another version than ours. An absent field keeps its value. What
    /// cannot be read costs as little as possible, and the log names it: an element of a list or map is left out, and a
    /// field that may be absent counts as such.
    Reply,
    /// The same, but an element that cannot be read leaves an empty place in its list.
    ReplyInPlace,
    /// A client sent it: no field may be absent, and every number, also a nested one, must lie between 0 and a limit
    /// that sums cannot overflow.
    Form,
};

/// Reads or writes the fields of a payload record. A record lists them once, for both directions and both sides:
///
///     void Describe(WireFields& f) {
///         f("package_id", packageId);
///         f.Optional("offer_id", offerId);
///     }
///
/// A field is a bool, a number, an enum, a text, a JSON value, another record, or a `std::optional`, `std::vector` or
/// `std::map` (with text keys) of these. The fields of a message travel by position, all others by key. Reading throws
/// `FieldError` for any other field that cannot be read.
class WireFields {
public:
    /// Both take an object, or an array for fields that travel by position.
    explicit WireFields(JsonValue& target) : target(&target) {}
    WireFields(const JsonValue& origin, WireSource source) : origin(&origin), source(source) {}

    /// A form must have the field, unless it is a `std::optional`.
    template <class T>
    void operator()(std::string_view key, T& value);
    /// The field is left out while it equals `fallback`.
    template <class T>
    void Optional(std::string_view key, T& value, const std::type_identity_t<T>& fallback = {});
    /// The field travels as a text that holds its JSON.
    template <class T>
    void JsonText(std::string_view key, T& value);
    /// A value of another kind is left to the next field. Servers send different things in such a place.
    template <class T>
    void IfFits(std::string_view key, T& value);
    /// For a list whose positions mean something: `f.InPlace()("slots", slots)`. The fields must travel by key.
    WireFields InPlace() const;
    /// The number has limits of its own, which may be negative.
    void Within(std::string_view key, int& value, int min, int max);
    void Within(std::string_view key, std::optional<int>& value, int min, int max);
    /// The fields that `describe` lists travel in an object of their own.
    void Group(std::string_view key, const std::function<void(WireFields&)>& describe);

    /// The last field of a message may take all remaining positions: one for each element of a list, or a key and a
    /// value for each entry of a map. If it is the only field, it may also arrive as one list, and a list is sent so.
    template <class T>
    void Rest(std::string_view key, std::vector<T>& values);
    template <class T>
    void Rest(std::string_view key, std::map<std::string, T>& values);

private:
    /// Gives null for a field that is absent or null.
    const JsonValue* Take(std::string_view key);
    /// Throws for a field that a form lacks.
    const JsonValue* TakeRequired(std::string_view key);
    /// If one list is the whole message, its elements take the place of the positions.
    void OpenOnlyList();
    bool HasMorePositions() const;
    /// Null leaves the key out.
    void Put(std::string_view key, JsonValue value);

    JsonValue* target = nullptr;
    const JsonValue* origin = nullptr;
    WireSource source = WireSource::Reply;
    size_t position = 0;
};

namespace WireValues {

// Each of these also takes its value written as a text, which is how all values of a form arrive.
bool ReadBool(const JsonValue& json, std::string_view key);
/// A fraction is rounded half up, and true counts as 1.
int64_t ReadInteger(const JsonValue& json, std::string_view key, int64_t min, int64_t max);
double ReadFraction(const JsonValue& json, std::string_view key, WireSource source);
std::string ReadText(const JsonValue& json, std::string_view key);
/// `parsed` keeps the result if it had to be parsed from a text. An empty text stands for an empty list or object.
const JsonValue& ReadNested(const JsonValue& json, std::string_view key, boost::json::kind kind, JsonValue& parsed);

inline constexpr int largestFormInt = 1'000'000'000;
inline constexpr int64_t largestFormLong = int64_t{1} << 53;

template <class T, template <class...> class Template>
inline constexpr bool isA = false;
template <template <class...> class Template, class... Args>
inline constexpr bool isA<Template<Args...>, Template> = true;

/// Says of what the log tells that something cannot be read, such as the type of a message.
class Document {
public:
    explicit Document(std::string_view name) : name(name), outer(std::exchange(current, this)) {}
    ~Document() { current = outer; }
    Document(const Document&) = delete;

    /// Nothing that it held was left out so far.
    bool IsWhole() const { return isWhole; }
    /// Call it while an exception is handled. It is logged once for each field of a document.
    static void LeaveOut(std::string_view key);

private:
    static thread_local Document* current;

    const std::string_view name;
    Document* const outer;
    bool isWhole = true;
};

/// Runs `read` and tells whether it has succeeded. A failure is only passed on for a form.
template <class Read>
bool TryRead(WireSource source, std::string_view key, const Read& read) {
    try {
        read();
        return true;
    } catch (const std::exception&) {
        if (source == WireSource::Form) throw;
        Document::LeaveOut(key);
        return false;
    }
}

template <class T>
void Describe(T& record, WireFields fields) {
    if constexpr (!std::is_empty_v<T>) record.Describe(fields);
}

}  // namespace WireValues

template <class T>
JsonValue ToWire(const T& value) {
    using namespace WireValues;
    if constexpr (std::is_enum_v<T>) {
        return static_cast<int>(value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        return JsonValue(std::string_view(value));
    } else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, JsonValue> || std::is_same_v<T, JsonObject> ||
                         std::is_same_v<T, JsonArray>) {
        return JsonValue(value);
    } else if constexpr (isA<T, std::optional>) {
        return value ? ToWire(*value) : JsonValue();
    } else if constexpr (isA<T, std::vector>) {
        JsonArray list;
        for (const typename T::value_type& element : value) list.push_back(ToWire(element));
        return list;
    } else if constexpr (isA<T, std::map>) {
        JsonObject object;
        for (const auto& [key, element] : value) object[key] = ToWire(element);
        return object;
    } else {
        JsonValue object = JsonObject();
        Describe(const_cast<T&>(value), WireFields(object));  // Writing changes no field.
        return object;
    }
}

/// `key` names the value in an error.
template <class T>
T FromWire(const JsonValue& json, WireSource source = WireSource::Reply, std::string_view key = {}) {
    using namespace WireValues;
    using Kind = boost::json::kind;
    JsonValue parsed;
    if constexpr (std::is_same_v<T, bool>) {
        return ReadBool(json, key);
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(FromWire<int>(json, source, key));
    } else if constexpr (std::is_integral_v<T>) {
        static_assert(sizeof(T) >= sizeof(int) && !std::is_same_v<T, uint64_t>, "Use int, uint32_t or int64_t");
        constexpr int64_t largest = std::is_same_v<T, int> ? largestFormInt : largestFormLong;
        constexpr int64_t max = std::numeric_limits<T>::max();
        return static_cast<T>(source == WireSource::Form ? ReadInteger(json, key, 0, std::min(largest, max))
                                                         : ReadInteger(json, key, std::numeric_limits<T>::min(), max));
    } else if constexpr (std::is_floating_point_v<T>) {
        return static_cast<T>(ReadFraction(json, key, source));
    } else if constexpr (std::is_same_v<T, std::string>) {
        return ReadText(json, key);
    } else if constexpr (std::is_same_v<T, JsonValue>) {
        return json;
    } else if constexpr (std::is_same_v<T, JsonObject>) {
        return ReadNested(json, key, Kind::object, parsed).get_object();
    } else if constexpr (std::is_same_v<T, JsonArray>) {
        return ReadNested(json, key, Kind::array, parsed).get_array();
    } else if constexpr (isA<T, std::optional>) {
        return json.is_null() ? T() : T(FromWire<typename T::value_type>(json, source, key));
    } else if constexpr (isA<T, std::vector>) {
        T list;
        for (const JsonValue& element : ReadNested(json, key, Kind::array, parsed).get_array()) {
            const auto read = [&] { list.push_back(FromWire<typename T::value_type>(element, source, key)); };
            if (!TryRead(source, key, read) && source == WireSource::ReplyInPlace) list.emplace_back();
        }
        return list;
    } else if constexpr (isA<T, std::map>) {
        T map;
        for (const auto& entry : ReadNested(json, key, Kind::object, parsed).get_object()) {
            TryRead(source, key, [&] {
                auto value = FromWire<typename T::mapped_type>(entry.value(), source, key);
                map[std::string(entry.key())] = std::move(value);
            });
        }
        return map;
    } else {
        T record{};
        Describe(record, WireFields(ReadNested(json, key, Kind::object, parsed), source));
        return record;
    }
}

template <class T>
void WireFields::operator()(std::string_view key, T& value) {
    if (target) return Put(key, ToWire(value));
    constexpr bool isOptional = WireValues::isA<T, std::optional>;
    const JsonValue* json = isOptional ? Take(key) : TakeRequired(key);
    if (!json) return;
    const auto read = [&] { value = FromWire<T>(*json, source, key); };
    isOptional ? void(WireValues::TryRead(source, key, read)) : read();
}

template <class T>
void WireFields::Optional(std::string_view key, T& value, const std::type_identity_t<T>& fallback) {
    if (target) {
        JsonValue json = ToWire(value);
        return Put(key, json == ToWire(fallback) ? JsonValue() : std::move(json));
    }
    value = fallback;
    if (const JsonValue* json = Take(key))
        WireValues::TryRead(source, key, [&] { value = FromWire<T>(*json, source, key); });
}

template <class T>
void WireFields::JsonText(std::string_view key, T& value) {
    if (target) return Put(key, ToWire(WriteJson(ToWire(value))));
    (*this)(key, value);
}

template <class T>
void WireFields::IfFits(std::string_view key, T& value) {
    if (target) return Put(key, ToWire(value));
    const size_t start = position;
    try {
        if (const JsonValue* json = TakeRequired(key)) value = FromWire<T>(*json, source, key);
    } catch (const FieldError&) {
        position = start;
    }
}

template <class T>
void WireFields::Rest(std::string_view key, std::vector<T>& values) {
    if (target && target->as_array().empty()) return Put(key, ToWire(values));
    OpenOnlyList();
    while (HasMorePositions()) {
        const JsonValue& element = origin->at(position++);
        WireValues::TryRead(source, key, [&] { values.push_back(FromWire<T>(element, source, key)); });
    }
    if (!target) return;
    for (const T& value : values) Put(key, ToWire(value));
}

template <class T>
void WireFields::Rest(std::string_view key, std::map<std::string, T>& values) {
    OpenOnlyList();
    while (HasMorePositions()) {
        const JsonValue* name = Take(key);
        const JsonValue* value = Take(key);
        WireValues::TryRead(source, key, [&] {
            T read = value ? FromWire<T>(*value, source, key) : T();
            if (name) values[FromWire<std::string>(*name, source, key)] = std::move(read);
        });
    }
    if (!target) return;
    for (const auto& [name, value] : values) {
        Put(key, ToWire(name));
        Put(key, ToWire(value));
    }
}
