/*
 * Looks up the translated text, then walks it once from left to right and swaps each bracketed
 * piece that stands for a value.
 */
#include "core/text/FillText.h"

#include <fmt/core.h>

#include "core/text/QelLocalization.h"

namespace {

/// `placeholder` comes with its brackets. The result is null when no value is meant.
const TextValue* FindValue(std::string_view placeholder, std::initializer_list<TextValue> values) {
    int index = 0;
    for (const TextValue& value : values) {
        // Without the check for an empty name, an unnamed value would match "<>".
        const bool isNamed = !value.name.empty() && placeholder == fmt::format("<{}>", value.name);
        const bool isCounted =
            placeholder == fmt::format("{{{}}}", index) || placeholder == fmt::format("<val{}>", index + 1);
        if (isNamed || isCounted) return &value;
        ++index;
    }
    return nullptr;
}

}  // namespace

std::string TextValue::FormatNumber(int64_t number) {
    return QelLocalization::GetFormattedNumber(number);
}

std::string FillText(std::string_view key, std::initializer_list<TextValue> values) {
    std::string text = QelLocalization::Get(key);
    for (size_t at = text.find_first_of("{<"); at != text.npos; at = text.find_first_of("{<", at)) {
        const size_t closing = text.find_first_of("}>", at);
        if (closing == text.npos) break;
        const size_t length = closing + 1 - at;
        const TextValue* value = FindValue(std::string_view(text).substr(at, length), values);
        if (value) text.replace(at, length, value->text);
        // The search goes on behind an inserted value, so brackets inside it stay as they are.
        // Without a match it moves on by one character: "<{0}>" first gives "<{0}", which matches
        // nothing, and then "{0}".
        at += value ? value->text.size() : 1;
    }
    return text;
}
