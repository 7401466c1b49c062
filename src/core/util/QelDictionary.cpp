/*
 * Stores a reply's texts in a plain list that is searched from the front, because the order of the
 * keys carries meaning: IsValid looks at the first two places. FromReply and the number setters
 * all end in the one SetValue that changes the list, and the number getters parse the stored text
 * on each call.
 */
#include "core/util/QelDictionary.h"

#include <fmt/core.h>

#include "core/json/TextValues.h"

QelDictionary QelDictionary::FromReply(const JsonObject& reply) {
    QelDictionary dictionary;
    for (const auto& member : reply) {
        const auto* text = member.value().if_string();
        // A number or other non-text value leaves the key without a value, so an "ERROR_ID" sent
        // as a bare 0 does not pass IsValid.
        dictionary.SetValue(member.key(), text ? std::optional(std::string(*text)) : std::nullopt);
    }
    return dictionary;
}

void QelDictionary::SetValue(std::string_view key, std::optional<std::string> value) {
    auto entry = std::ranges::find(entries, key, &Entry::key);
    // A known key keeps its place and only changes its value. The iterator is taken anew, since
    // inserting may move the list.
    if (entry == entries.end()) entry = entries.insert(entry, {std::string(key)});
    entry->value = std::move(value);
}

void QelDictionary::SetValue(std::string_view key, int value) {
    SetValue(key, std::to_string(value));
}

void QelDictionary::SetValue(std::string_view key, float value) {
    SetValue(key, fmt::format("{:.16f}", value));
}

bool QelDictionary::ContainsKey(std::string_view key) const {
    return std::ranges::find(entries, key, &Entry::key) != entries.end();
}

std::optional<std::string> QelDictionary::GetValue(std::string_view key) const {
    const auto entry = std::ranges::find(entries, key, &Entry::key);
    // A missing key and a key without a value look the same here; ContainsKey tells them apart.
    return entry == entries.end() ? std::nullopt : entry->value;
}

int QelDictionary::GetValueAsInt(std::string_view key) const {
    return QZUtils::ParseInvariantDefault<int>(GetValueAsString(key));
}

float QelDictionary::GetValueAsFloat(std::string_view key) const {
    return QZUtils::ParseInvariantDefault<float>(GetValueAsString(key));
}

bool QelDictionary::IsValid() const {
    if (entries.size() < 2 || entries[0].key != "ERROR_ID" || entries[1].key != "ERROR_MSG") return false;
    // An unreadable id parses to none, which does not equal 0.
    return QZUtils::TryParseInvariant<int>(entries[0].value.value_or("")) == 0;
}
