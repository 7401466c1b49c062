#include "server/testing/JsonDamage.h"

#include <fmt/core.h>

#include "core/util/Strings.h"
#include "engine/base/ParseNumber.h"

namespace {

constexpr int copiesOfLongList = 4;
constexpr char longerName[] = "four times as long";
constexpr int percentDeeper = 85;
constexpr int percentLeftOut = 15;
constexpr size_t longestQuote = 60;

/// What may take the place of a value.
struct Change {
    JsonValue value;
    /// Empty for a value that is short enough to be told.
    std::string name = {};
};

size_t Roll(std::mt19937& dice, size_t count) {
    return dice() % count;
}

JsonArray Lengthen(const JsonArray& list) {
    JsonArray longer;
    for (int copy = 0; copy < copiesOfLongList; ++copy) longer.insert(longer.end(), list.begin(), list.end());
    return longer;
}

void AddChangesOfText(const std::string& text, std::vector<Change>& changes) {
    const bool isNumber = ParseNumber<double>(text).has_value();
    changes.push_back({7});
    changes.push_back({""});
    changes.push_back({JsonValue(isNumber ? "-" + text : "nobody_knows_this")});
    changes.push_back({"99999999999"});
    if (text.find(',') == text.npos) return;
    std::string longer = text;
    for (int copy = 1; copy < copiesOfLongList; ++copy) longer += "," + text;
    changes.push_back({JsonValue(longer), longerName});
}

std::vector<Change> ListChanges(const JsonValue& value) {
    std::vector<Change> changes{{nullptr}};
    if (const JsonArray* list = value.if_array()) {
        changes.push_back({"odd"});
        changes.push_back({JsonArray()});
        changes.push_back({Lengthen(*list), longerName});
    } else if (value.is_object()) {
        changes.push_back({"odd"});
        changes.push_back({JsonObject()});
        changes.push_back({JsonArray()});
    } else if (value.is_string()) {
        AddChangesOfText(std::string(value.get_string()), changes);
    } else if (value.is_bool()) {
        changes.push_back({!value.get_bool()});
        changes.push_back({"odd"});
    } else {
        for (const JsonValue& number : {JsonValue("odd"), JsonValue(0), JsonValue(-3), JsonValue(2'147'483'647),
                                        JsonValue(1'000'000'000'000'000)})
            changes.push_back({number});
    }
    return changes;
}

bool HasElements(const JsonValue& value) {
    return (value.is_array() && !value.get_array().empty()) || (value.is_object() && !value.get_object().empty());
}

/// A row is named by its first text, which mostly is its id.
std::string NameElement(const JsonArray& list, size_t index) {
    const JsonObject* row = list[index].if_object();
    const bool hasId = row && !row->empty() && row->begin()->value().is_string();
    return hasId ? fmt::format("[{:.40}]", std::string_view(row->begin()->value().get_string()))
                 : fmt::format("[{}]", index);
}

/// Many values travel as a text that holds JSON.
std::optional<JsonValue> ReadNested(const JsonValue& value) {
    const auto* text = value.if_string();
    std::optional<JsonValue> nested = text ? ParseJson(*text) : std::nullopt;
    return nested && HasElements(*nested) ? nested : std::nullopt;
}

std::string Quote(const JsonValue& value) {
    return value.is_structured() ? "" : fmt::format(" (was {:.{}})", WriteJson(value), longestQuote);
}

std::string Replace(JsonValue& value, std::mt19937& dice) {
    const std::vector<Change> changes = ListChanges(value);
    const Change& change = changes[Roll(dice, changes.size())];
    const std::string before = Quote(value);
    value = change.value;
    return fmt::format(" {}{}", change.name.empty() ? "= " + WriteJson(value) : change.name, before);
}

}  // namespace

std::string DamageJson(JsonValue& json, std::mt19937& dice) {
    if (!HasElements(json)) return "";
    JsonArray* list = json.if_array();
    JsonObject* object = json.if_object();
    const size_t index = Roll(dice, list ? list->size() : object->size());
    JsonValue& value = list ? (*list)[index] : (object->begin() + index)->value();
    const std::string name =
        list ? NameElement(*list, index) : fmt::format(".{}", std::string_view((object->begin() + index)->key()));

    // Mostly it goes down to a single value, because those are spoiled most often.
    if (Roll(dice, 100) < percentDeeper) {
        if (HasElements(value)) return name + DamageJson(value, dice);
        if (std::optional<JsonValue> nested = ReadNested(value)) {
            const std::string damage = DamageJson(*nested, dice);
            value = WriteJson(*nested);
            return name + damage;
        }
    }
    if (Roll(dice, 100) >= percentLeftOut) return name + Replace(value, dice);
    const std::string damage = fmt::format("{} left out{}", name, Quote(value));
    if (list) list->erase(list->begin() + index);
    if (object) object->stable_erase(object->begin() + index);
    return damage;
}
