#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

/// Thrown by a reader that cannot make the value it was asked for. The message names the key.
class FieldError : public std::runtime_error {
public:
    enum class Kind { MissingKey, WrongKind, BadText, OutOfRange };

    /// `found` is the offending value as it is written; `key` is empty for a text that stands alone.
    FieldError(Kind kind, std::string_view key, std::string_view found = {});
    Kind GetKind() const { return kind; }

private:
    Kind kind;
};

// Numbers and flags that are written as text. They read the same in every language.
namespace QZUtils {

/// T is bool ("true" or "false" in any case), an integer type (digits only), float or double (may also have ","
/// between groups, a fraction and an exponent). White space around the value is allowed.
template <class T>
std::optional<T> TryParseInvariant(std::string_view text);

template <class T>
T ParseInvariant(std::string_view text) {
    if (const std::optional<T> value = TryParseInvariant<T>(text)) return *value;
    throw FieldError(FieldError::Kind::BadText, {}, text);
}

template <class T>
T ParseInvariantDefault(std::string_view text) {
    return TryParseInvariant<T>(text).value_or(T{});
}

/// An empty text gives `fallback`, bad text throws. A fraction is rounded half up.
int GetIntValue(std::string_view text, int fallback);
/// An empty text gives `fallback`, bad text throws.
float GetFloatValue(std::string_view text, float fallback);
/// Anything but "true" and "false" gives `fallback`.
bool GetBoolValue(std::string_view text, bool fallback);

/// 2.5 gives 3 and -2.5 gives -2. What does not fit gives the nearest int.
int RoundHalfUp(double number);

}  // namespace QZUtils
