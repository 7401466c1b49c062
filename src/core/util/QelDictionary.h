#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/json/Json.h"

/// Texts by key, in the order in which they were first set: the form in which a plain web request's reply is
/// handed on. A key may be there without a value.
class QelDictionary {
public:
    struct Entry {
        std::string key;
        std::optional<std::string> value;
    };

    /// Every key of the reply; only those that hold a text get a value.
    static QelDictionary FromReply(const JsonObject& reply);

    void SetValue(std::string_view key, std::optional<std::string> value);
    void SetValue(std::string_view key, int value);
    void SetValue(std::string_view key, float value);

    const std::vector<Entry>& GetEntries() const { return entries; }
    bool ContainsKey(std::string_view key) const;
    std::optional<std::string> GetValue(std::string_view key) const;
    // These give an empty text or 0 for what is missing or unreadable.
    std::string GetValueAsString(std::string_view key) const { return GetValue(key).value_or(""); }
    int GetValueAsInt(std::string_view key) const;
    float GetValueAsFloat(std::string_view key) const;

    /// Whether it begins as a successful reply does: "ERROR_ID" with 0, then "ERROR_MSG".
    bool IsValid() const;

private:
    std::vector<Entry> entries;
};
