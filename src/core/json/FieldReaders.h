#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/json/Json.h"
#include "core/json/TextValues.h"
#include "engine/base/Math.h"

// Table rows, server messages and the save are all read through these. They differ on purpose in what they make of
// an absent key, a null and an empty text. Unless a comment says otherwise, a reader without a fallback throws
// `FieldError` for an absent key, and every reader throws for a value that it cannot read.
//
// New code needs only `LoadString`, `LoadInt`, `LoadLong`, `LoadFloat` and `LoadBool` with a fallback, `TryLoadDict`
// and `TryLoadList`. The others are for stored formats that depend on their particular rule.
namespace QZUtils {

// These read texts, and turn no other kind of value into one.

/// Null gives an empty text.
std::string LoadString(const JsonObject& object, std::string_view key);
/// An absent key and a null give `fallback`; an empty text stays empty.
std::string LoadString(const JsonObject& object, std::string_view key, std::string_view fallback);
/// An absent key and a null give none.
std::optional<std::string> TryLoadString(const JsonObject& object, std::string_view key);

// These read nested objects and lists. A pointer or reference leads to the stored one, not to a copy.

/// A null value gives a null pointer.
const JsonObject* LoadDict(const JsonObject& object, std::string_view key);
/// An absent key and a null give none.
const JsonObject* TryLoadDict(const JsonObject& object, std::string_view key);
const JsonArray& LoadList(const JsonObject& object, std::string_view key);
/// An absent key gives none; null throws.
const JsonArray* TryLoadList(const JsonObject& object, std::string_view key);

/// T is int (ties go to the even number), float, std::string (numbers are written out), `const JsonObject*` or
/// `const JsonArray*`.
template <class T>
std::vector<T> LoadList(const JsonObject& object, std::string_view key);

template <class T>
std::optional<std::vector<T>> TryLoadList(const JsonObject& object, std::string_view key) {
    if (!object.contains(key)) return std::nullopt;
    return LoadList<T>(object, key);
}

// These read an int from a number, its text or a flag. Fractions are rounded half up, and null is 0 even with a
// fallback.

int LoadInt(const JsonObject& object, std::string_view key);
/// An absent key and an empty text give `fallback`.
int LoadInt(const JsonObject& object, std::string_view key, int fallback);
/// An absent key gives none.
std::optional<int> TryLoadInt(const JsonObject& object, std::string_view key);
/// This never throws: an absent key and an unreadable value give none.
std::optional<int> TryLoadNullableInt(const JsonObject& object, std::string_view key);
bool LoadBoolAsInt(const JsonObject& object, std::string_view key);
bool LoadBoolAsInt(const JsonObject& object, std::string_view key, bool fallback);
/// An absent key and an empty text give `fallback`.
int16_t LoadShort(const JsonObject& object, std::string_view key, int16_t fallback);

// These read an int only if it is written as an integer.

/// Null gives none; a text is refused.
std::optional<int> LoadNullableInt(const JsonObject& object, std::string_view key);
/// This never throws: it takes an integer (its low 32 bits) or the text of one, and else leaves `result` alone.
bool TryLoadInt(int& result, const JsonObject& object, std::string_view key);

// These read integers of other widths. Ties go to the even number, a text must be that of an integer, and null is 0
// unless the name says "Nullable".

uint32_t LoadUint(const JsonObject& object, std::string_view key);
/// An absent key and an empty text give `fallback`; a larger number gives its low 32 bits.
uint32_t LoadUint(const JsonObject& object, std::string_view key, uint32_t fallback);
std::optional<uint32_t> TryLoadUint(const JsonObject& object, std::string_view key);
std::optional<uint32_t> LoadNullableUInt(const JsonObject& object, std::string_view key);
std::optional<uint32_t> TryLoadNullableUInt(const JsonObject& object, std::string_view key);
/// An absent key gives `fallback`.
int64_t LoadLong(const JsonObject& object, std::string_view key, int64_t fallback = 0);
/// This never throws: an absent key and an unreadable value give `fallback`.
uint64_t LoadULong(const JsonObject& object, std::string_view key, uint64_t fallback);
int16_t LoadShort(const JsonObject& object, std::string_view key);
std::optional<int16_t> TryLoadShort(const JsonObject& object, std::string_view key);

// These read fractions.

/// This never throws: an absent key and an empty text give `fallback`; null and anything unreadable give 0.
float LoadFloat(const JsonObject& object, std::string_view key, float fallback = 0);
/// This never throws: an absent key and an unreadable value give none, null gives 0.
std::optional<float> TryLoadNullableFloat(const JsonObject& object, std::string_view key);
/// An absent key gives none. It takes 5.0 and refuses 5.
std::optional<float> TryLoadFloat(const JsonObject& object, std::string_view key);

// These read flags.

/// This never throws: it takes a flag, an integer, and the texts "true", "false", "1" and "0"; else gives `fallback`.
bool LoadBool(const JsonObject& object, std::string_view key, bool fallback);
/// This takes a flag only; null gives none.
std::optional<bool> LoadNullableBool(const JsonObject& object, std::string_view key);
/// This never throws: it takes the texts "true" and "false" only, not even a flag.
std::optional<bool> TryLoadNullableBool(const JsonObject& object, std::string_view key);

// These read and write vectors as objects with "x", "y" and "z". An absent coordinate is `fallback`.

Vec3 LoadVector3(const JsonObject& object, std::string_view key, float fallback = 0);
/// This refuses an object with a "z".
Vec2 LoadVector2(const JsonObject& object, std::string_view key, float fallback = 0);
void SaveVector3(Vec3 vector, JsonObject& object, std::string_view key);

/// Adds the pairs of `source` in their order, and throws at the first key that `destination` already holds.
JsonObject& ConcatenateDictionaryInPlace(JsonObject& destination, const JsonObject& source);

}  // namespace QZUtils
