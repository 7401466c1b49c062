#include "battle/rules/tables/TriggerValue.h"

TriggerValue ParseValData(std::string_view text) {
    if (const std::optional<int> number = QZUtils::TryParseInvariant<int>(text)) return *number;
    const std::string_view name = Trim(text);
    if (const auto gem = ParseEnum<GemType>(name)) return *gem;
    if (const auto modifier = ParseEnum<GemModifier>(name)) return *modifier;
    if (const auto player = ParseEnum<AffectedPlayer>(name)) return *player;
    if (const auto selection = ParseEnum<GemSelectionType>(name)) return *selection;
    return std::string(text);
}

int ToNumber(const TriggerValue& value) {
    const auto toNumber = []<class Kind>(const Kind& held) {
        if constexpr (std::is_same_v<Kind, std::string>) {
            return 0;
        } else {
            return static_cast<int>(held);
        }
    };
    return std::visit(toNumber, value);
}

std::string ToText(const TriggerValue& value) {
    const auto toText = []<class Kind>(const Kind& held) {
        if constexpr (std::is_same_v<Kind, std::string>) {
            return held;
        } else if constexpr (std::is_same_v<Kind, int>) {
            return std::to_string(held);
        } else {
            return std::string(GetEnumName(held));
        }
    };
    return std::visit(toText, value);
}

BoxedValue ToBoxedValue(const TriggerValue& value) {
    if (const auto* number = std::get_if<int>(&value)) return *number;
    if (const auto* gem = std::get_if<GemType>(&value)) return *gem;
    if (const auto* modifier = std::get_if<GemModifier>(&value)) return *modifier;
    return ToText(value);
}

std::string LowerAfterFirstLetter(std::string_view text) {
    return text.empty() ? std::string() : text.front() + ToLower(text.substr(1));
}
