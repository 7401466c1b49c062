/*
 * Reads typed values out of JSON objects in two layers. The public readers find a field and settle
 * what an absent key, a null or an empty text means; the helpers above them convert what is left,
 * according to its stored kind. Helpers named `TryTo...` return none for what they can't convert,
 * and their partners without `Try` throw `FieldError` with the key and the value. A reader's exact
 * rule comes from the finder and the converter that it pairs, so exchanging either one changes how
 * stored data is read.
 */
#include "core/json/FieldReaders.h"

#include <cmath>
#include <limits>
#include <utility>

#include "core/json/FindField.h"
#include "engine/base/Log.h"

namespace QZUtils {
namespace {

using Fault = FieldError::Kind;
using boost::json::kind;

// Being `[[noreturn]]`, this can stand last in a function that returns a value.
[[noreturn]] void Refuse(Fault fault, std::string_view key, const JsonValue& value) {
    throw FieldError(fault, key, WriteJson(value));
}

// For readers that treat a null like an absent key.
const JsonValue* FindUnlessNull(const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindField(object, key);
    return value && !value->is_null() ? value : nullptr;
}

// Only a text of length zero counts as absent. A null is still returned, and the number converters
// then make 0 of it.
const JsonValue* FindUnlessEmptyText(const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindField(object, key);
    return value && !(value->is_string() && value->get_string().empty()) ? value : nullptr;
}

std::string ToText(const JsonValue& value, std::string_view key) {
    if (!value.is_string()) Refuse(Fault::WrongKind, key, value);
    return std::string(value.get_string());
}

// A null passes the check, and `if_object` then turns it into a null pointer. Other kinds that
// aren't objects throw.
const JsonObject* ToObject(const JsonValue& value, std::string_view key) {
    if (!value.is_object() && !value.is_null()) Refuse(Fault::WrongKind, key, value);
    return value.if_object();
}

const JsonArray& ToArray(const JsonValue& value, std::string_view key) {
    if (!value.is_array()) Refuse(Fault::WrongKind, key, value);
    return value.get_array();
}

// Objects and lists give none, as does a text that doesn't parse. Integers beyond 2^53 may lose
// their last digits in the double.
std::optional<double> TryToNumber(const JsonValue& value) {
    switch (value.kind()) {
    case kind::int64: return static_cast<double>(value.get_int64());
    case kind::uint64: return static_cast<double>(value.get_uint64());
    case kind::double_: return value.get_double();
    case kind::string: return TryParseInvariant<double>(value.get_string());
    case kind::bool_: return value.get_bool() ? 1 : 0;
    case kind::null: return 0;
    default: return std::nullopt;
    }
}

double ToNumber(const JsonValue& value, std::string_view key) {
    if (const std::optional<double> number = TryToNumber(value)) return *number;
    // Only a text can have the right kind and still be unreadable, so what else fails here is of
    // the wrong kind.
    Refuse(value.is_string() ? Fault::BadText : Fault::WrongKind, key, value);
}

// Rounds in float precision, which differs from `RoundHalfUp` on the double for large numbers:
// 16777217 becomes 16777216. Halves go up, so 2.5 gives 3 and -2.5 gives -2.
int RoundHalfUpAsFloat(double number) {
    return RoundHalfUp(std::floor(static_cast<float>(number) + 0.5f));
}

template <class T, class Wide>
std::optional<T> Narrow(Wide number) {
    // `std::in_range` compares by value across signedness, so -1 is refused for an unsigned T and
    // not wrapped.
    if (!std::in_range<T>(number)) return std::nullopt;
    return static_cast<T>(number);
}

template <class T>
std::optional<T> RoundToEven(double number) {
    const double rounded = std::nearbyint(number);
    // This is one more than the highest T, 2^31 for int. A power of two is exact in a double,
    // whereas the highest int64_t is not, hence the strict comparison below. NaN fails both
    // comparisons and gives none.
    const double aboveHighest = std::ldexp(1.0, std::numeric_limits<T>::digits);
    const bool fits = rounded >= static_cast<double>(std::numeric_limits<T>::min()) && rounded < aboveHighest;
    return fits ? std::optional<T>(static_cast<T>(rounded)) : std::nullopt;
}

// Integers are never passed through a double, so 64-bit values keep all their digits.
template <class T>
std::optional<T> TryToInteger(const JsonValue& value) {
    switch (value.kind()) {
    case kind::int64: return Narrow<T>(value.get_int64());
    case kind::uint64: return Narrow<T>(value.get_uint64());
    case kind::double_: return RoundToEven<T>(value.get_double());
    case kind::string: return TryParseInvariant<T>(value.get_string());
    case kind::bool_: return value.get_bool() ? 1 : 0;
    case kind::null: return 0;
    default: return std::nullopt;
    }
}

template <class T>
T ToInteger(const JsonValue& value, std::string_view key) {
    if (const std::optional<T> number = TryToInteger<T>(value)) return *number;
    // A number fails only by not fitting into T, so the fault is its range and not its kind.
    if (value.is_number()) Refuse(Fault::OutOfRange, key, value);
    Refuse(value.is_string() ? Fault::BadText : Fault::WrongKind, key, value);
}

template <class T>
std::optional<T> ToIntegerIfPresent(const JsonValue* value, std::string_view key) {
    if (!value) return std::nullopt;
    return ToInteger<T>(*value, key);
}

// Writes scalars out as text, with flags as "True" and "False" and a null as an empty text. Nested
// objects and lists reach `ToText`, which refuses them.
std::string ToElementText(const JsonValue& element, std::string_view key) {
    switch (element.kind()) {
    case kind::null: return {};
    case kind::bool_: return element.get_bool() ? "True" : "False";
    case kind::double_: return fmt::format("{}", element.get_double());
    case kind::int64:
    case kind::uint64: return WriteJson(element);
    default: return ToText(element, key);
    }
}

// A null element becomes an empty text or a null pointer, depending on T, but is refused for
// numbers.
template <class T>
T ToElement(const JsonValue& element, std::string_view key) {
    if constexpr (std::is_same_v<T, std::string>) {
        return ToElementText(element, key);
    } else if constexpr (std::is_same_v<T, const JsonObject*>) {
        return ToObject(element, key);
    } else if constexpr (std::is_same_v<T, const JsonArray*>) {
        return element.is_null() ? nullptr : &ToArray(element, key);
    } else {
        // Without this check the converters below would read the null as 0.
        if (element.is_null()) Refuse(Fault::WrongKind, key, element);
        if constexpr (std::is_integral_v<T>) return ToInteger<T>(element, key);
        return static_cast<T>(ToNumber(element, key));
    }
}

// `LoadDict` throws for an absent key and returns null for a stored null, so only the latter gets
// to `Refuse`.
const JsonObject& RequireObject(const JsonObject& object, std::string_view key) {
    if (const JsonObject* nested = LoadDict(object, key)) return *nested;
    Refuse(Fault::WrongKind, key, nullptr);
}

// The fallback covers an absent coordinate only. An empty text goes to `LoadFloat` with its
// default fallback and gives 0.
float LoadCoordinate(const JsonObject& vector, std::string_view name, float fallback) {
    return FindField(vector, name) ? LoadFloat(vector, name) : fallback;
}

}  // namespace

[[gnu::weak]] const JsonValue* FindField(const JsonObject& object, std::string_view key) {
    return object.if_contains(key);
}

const JsonValue& RequireField(const JsonObject& object, std::string_view key) {
    if (const JsonValue* value = FindField(object, key)) return *value;
    throw FieldError(Fault::MissingKey, key);
}

std::optional<std::string> FindText(const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindUnlessNull(object, key);
    if (!value) return std::nullopt;
    // Here a number or a flag is written out, where `LoadString` would throw.
    return value->is_string() ? std::string(value->get_string()) : WriteJson(*value);
}

std::string LoadString(const JsonObject& object, std::string_view key) {
    const JsonValue& value = RequireField(object, key);
    return value.is_null() ? std::string() : ToText(value, key);
}

std::string LoadString(const JsonObject& object, std::string_view key, std::string_view fallback) {
    const JsonValue* value = FindUnlessNull(object, key);
    return value ? ToText(*value, key) : std::string(fallback);
}

// Tells an absent text from an empty one, which `LoadString` with an empty fallback can't.
std::optional<std::string> TryLoadString(const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindUnlessNull(object, key);
    if (!value) return std::nullopt;
    return ToText(*value, key);
}

const JsonObject* LoadDict(const JsonObject& object, std::string_view key) {
    return ToObject(RequireField(object, key), key);
}

const JsonObject* TryLoadDict(const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindField(object, key);
    return value ? ToObject(*value, key) : nullptr;
}

const JsonArray& LoadList(const JsonObject& object, std::string_view key) {
    return ToArray(RequireField(object, key), key);
}

const JsonArray* TryLoadList(const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindField(object, key);
    return value ? &ToArray(*value, key) : nullptr;
}

// Errors name the list's key, not the element's position. With a pointer type, the elements point
// into `object`, which must outlive the list.
template <class T>
std::vector<T> LoadList(const JsonObject& object, std::string_view key) {
    const JsonArray& elements = LoadList(object, key);
    std::vector<T> list;
    list.reserve(elements.size());
    for (const JsonValue& element : elements) list.push_back(ToElement<T>(element, key));
    return list;
}

// The template's body is visible only in this file, so a further T needs its own line here or
// callers won't link.
template std::vector<int> LoadList(const JsonObject&, std::string_view);
template std::vector<float> LoadList(const JsonObject&, std::string_view);
template std::vector<std::string> LoadList(const JsonObject&, std::string_view);
template std::vector<const JsonObject*> LoadList(const JsonObject&, std::string_view);
template std::vector<const JsonArray*> LoadList(const JsonObject&, std::string_view);

// Rounds half up, so 2.5 gives 3, where `LoadUint` gives 2.
int LoadInt(const JsonObject& object, std::string_view key) {
    return RoundHalfUp(ToNumber(RequireField(object, key), key));
}

int LoadInt(const JsonObject& object, std::string_view key, int fallback) {
    const JsonValue* value = FindUnlessEmptyText(object, key);
    return value ? RoundHalfUp(ToNumber(*value, key)) : fallback;
}

// Only absence gives none. A present value follows `LoadInt`, which may throw.
std::optional<int> TryLoadInt(const JsonObject& object, std::string_view key) {
    if (!FindField(object, key)) return std::nullopt;
    return LoadInt(object, key);
}

// The detour through float costs precision above 2^24, unlike `LoadInt`. A null arrives as 0, not
// as none.
std::optional<int> TryLoadNullableInt(const JsonObject& object, std::string_view key) {
    const std::optional<float> number = TryLoadNullableFloat(object, key);
    if (!number) return std::nullopt;
    return RoundHalfUpAsFloat(*number);
}

// The number is rounded before the test, so 0.4 is false and 0.5 is true.
bool LoadBoolAsInt(const JsonObject& object, std::string_view key) {
    return LoadInt(object, key) != 0;
}

bool LoadBoolAsInt(const JsonObject& object, std::string_view key, bool fallback) {
    return LoadInt(object, key, fallback ? 1 : 0) != 0;
}

int16_t LoadShort(const JsonObject& object, std::string_view key, int16_t fallback) {
    const JsonValue* value = FindUnlessEmptyText(object, key);
    // The cast keeps the low 16 bits, so 40000 gives -25536. The overload without a fallback
    // throws for it.
    return value ? static_cast<int16_t>(RoundHalfUpAsFloat(ToNumber(*value, key))) : fallback;
}

std::optional<int> LoadNullableInt(const JsonObject& object, std::string_view key) {
    const JsonValue& value = RequireField(object, key);
    if (value.is_null()) return std::nullopt;
    // The stored kind decides, so 5.0 is refused although it is whole.
    if (!value.is_int64() && !value.is_uint64()) Refuse(Fault::WrongKind, key, value);
    return ToInteger<int>(value, key);
}

bool TryLoadInt(int& result, const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindField(object, key);
    std::optional<int> number;
    // The cast keeps the low 32 bits: 4294967297 gives 1. Doubles, flags and nulls match neither
    // line and leave `result` untouched.
    if (value && value->is_int64()) number = static_cast<int>(value->get_int64());
    if (value && value->is_string()) number = TryParseInvariant<int>(value->get_string());
    if (number) result = *number;
    return number.has_value();
}

uint32_t LoadUint(const JsonObject& object, std::string_view key) {
    return ToInteger<uint32_t>(RequireField(object, key), key);
}

uint32_t LoadUint(const JsonObject& object, std::string_view key, uint32_t fallback) {
    const JsonValue* value = FindUnlessEmptyText(object, key);
    // Reading 64 bits first lets larger numbers through to the cast, so 4294967301 gives 5. A
    // negative number still throws.
    return value ? static_cast<uint32_t>(ToInteger<uint64_t>(*value, key)) : fallback;
}

std::optional<uint32_t> TryLoadUint(const JsonObject& object, std::string_view key) {
    return ToIntegerIfPresent<uint32_t>(FindField(object, key), key);
}

std::optional<uint32_t> LoadNullableUInt(const JsonObject& object, std::string_view key) {
    // Called only to throw for an absent key, which the next call would report as none.
    RequireField(object, key);
    return TryLoadNullableUInt(object, key);
}

// A null gives none here, but 0 in `TryLoadUint`; the finder is the only difference.
std::optional<uint32_t> TryLoadNullableUInt(const JsonObject& object, std::string_view key) {
    return ToIntegerIfPresent<uint32_t>(FindUnlessNull(object, key), key);
}

// A stored null gives 0, not `fallback`, because the converter sees it as a value.
int64_t LoadLong(const JsonObject& object, std::string_view key, int64_t fallback) {
    return ToIntegerIfPresent<int64_t>(FindField(object, key), key).value_or(fallback);
}

uint64_t LoadULong(const JsonObject& object, std::string_view key, uint64_t fallback) {
    const JsonValue* value = FindField(object, key);
    // `TryToInteger` reports failure without throwing, so -1 gives `fallback`. A null still counts
    // as 0.
    return value ? TryToInteger<uint64_t>(*value).value_or(fallback) : fallback;
}

int16_t LoadShort(const JsonObject& object, std::string_view key) {
    return ToInteger<int16_t>(RequireField(object, key), key);
}

std::optional<int16_t> TryLoadShort(const JsonObject& object, std::string_view key) {
    return ToIntegerIfPresent<int16_t>(FindField(object, key), key);
}

float LoadFloat(const JsonObject& object, std::string_view key, float fallback) {
    const JsonValue* value = FindUnlessEmptyText(object, key);
    // Two defaults apply: `fallback` for what is absent or empty, and 0 for what is there but
    // unreadable.
    return value ? static_cast<float>(TryToNumber(*value).value_or(0)) : fallback;
}

std::optional<float> TryLoadNullableFloat(const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindField(object, key);
    return value ? TryToNumber(*value) : std::nullopt;
}

std::optional<float> TryLoadFloat(const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindField(object, key);
    if (!value) return std::nullopt;
    if (!value->is_double()) Refuse(Fault::WrongKind, key, *value);
    return static_cast<float>(value->get_double());
}

bool LoadBool(const JsonObject& object, std::string_view key, bool fallback) {
    const JsonValue* value = FindField(object, key);
    if (!value) return fallback;
    if (value->is_bool()) return value->get_bool();
    // Any integer but 0 is true, so the number 2 is true while the text "2" gives `fallback`.
    if (value->is_int64() || value->is_uint64()) return TryToNumber(*value) != 0;
    // Nulls, doubles, objects and lists end here.
    if (!value->is_string()) return fallback;

    const std::string_view text = value->get_string();
    if (text == "0" || text == "1") return text == "1";
    return GetBoolValue(text, fallback);
}

std::optional<bool> LoadNullableBool(const JsonObject& object, std::string_view key) {
    const JsonValue& value = RequireField(object, key);
    if (value.is_null()) return std::nullopt;
    if (!value.is_bool()) Refuse(Fault::WrongKind, key, value);
    return value.get_bool();
}

std::optional<bool> TryLoadNullableBool(const JsonObject& object, std::string_view key) {
    const JsonValue* value = FindField(object, key);
    if (!value || !value->is_string()) return std::nullopt;
    return TryParseInvariant<bool>(value->get_string());
}

Vec3 LoadVector3(const JsonObject& object, std::string_view key, float fallback) {
    const JsonObject& vector = RequireObject(object, key);
    return {LoadCoordinate(vector, "x", fallback), LoadCoordinate(vector, "y", fallback),
            LoadCoordinate(vector, "z", fallback)};
}

Vec2 LoadVector2(const JsonObject& object, std::string_view key, float fallback) {
    // The key alone counts, so even a null "z" is refused.
    if (RequireObject(object, key).contains("z")) {
        Throw("Don't call LoadVector2 on something that has a z value! (do you want to use LoadVector3?)");
    }
    // With no "z" present, the third coordinate is just `fallback`, and the conversion to `Vec2`
    // drops it.
    return LoadVector3(object, key, fallback);
}

void SaveVector3(Vec3 vector, JsonObject& object, std::string_view key) {
    // Replaces whatever `key` held before.
    object[key] = JsonObject{{"x", vector.x}, {"y", vector.y}, {"z", vector.z}};
}

JsonObject& ConcatenateDictionaryInPlace(JsonObject& destination, const JsonObject& source) {
    for (const auto& member : source) {
        // `insert` leaves an existing key as it was and reports false. Pairs added before the
        // clash stay in `destination` when this throws.
        if (destination.insert(member).second) continue;
        Throw("Destination dictionary already contains key {}", std::string_view(member.key()));
    }
    return destination;
}

}  // namespace QZUtils
