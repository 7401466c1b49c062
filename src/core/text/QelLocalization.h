#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/json/Json.h"

/// Everything that the game shows passes through here, to come out in the current language.
class QelLocalization {
public:
    /// The text of a key such as "!!RANK_UP". What has no text, plain words too, comes back as it is.
    static std::string Get(std::string_view key);
    static std::string Get(std::string_view key, std::string_view fallback);

    /// 1,234,567 in English, 1.234.567 in German.
    static std::string GetFormattedNumber(int64_t number);
    /// 22nd in English, 22. in German.
    static std::string GetOrdinalNumber(int number);
};

/// A key whose text is looked up once, when it is first needed, and kept even if the language changes.
class QelLocalizedString {
public:
    QelLocalizedString(std::string key = {}) : key(std::move(key)) {}

    const std::string& GetKey() const { return key; }
    const std::string& GetLocalized() const;

    bool operator==(const QelLocalizedString& other) const { return key == other.key; }
    auto operator<=>(const QelLocalizedString& other) const { return key <=> other.key; }

private:
    std::string key;
    mutable std::optional<std::string> localized;
};

// The text readers, with their result passed through `QelLocalization::Get`.
namespace QZUtils {
std::string LoadLocalizedString(const JsonObject& object, std::string_view key);
std::string LoadLocalizedString(const JsonObject& object, std::string_view key, std::string_view fallback);
}  // namespace QZUtils
