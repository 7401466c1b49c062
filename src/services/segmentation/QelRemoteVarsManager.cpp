/*
 * Serves segmentation variables from a JSON file in the user's folder, with rules that depend on
 * the player's attributes. `Start` has to come first, because it sets the key under which
 * attributes are stored and loads those that the rules look at. `ForceContentUpdate` then reads
 * the file and passes the values on to the registered variables. Tracked events are appended to a
 * file of lines.
 */
#include "services/segmentation/QelRemoteVarsManager.h"

#include "core/json/FieldReaders.h"
#include "core/platform/Platform.h"
#include "engine/base/Log.h"
#include "engine/files/ReadFile.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/UserFolder.h"

namespace {

constexpr std::string_view fileName = "segmentation.json";

void CopyVariables(const JsonObject& section, JsonObject& values) {
    const JsonObject* variables = QZUtils::TryLoadDict(section, "vars");
    if (!variables) return;
    // Overwrites values of the same name, so a later section wins over an earlier one.
    for (const auto& [name, value] : *variables) values[name] = value;
}

}  // namespace

void QelRemoteVarsManager::AddVariable(std::string_view name, std::string_view defaultValue) {
    // The first registration wins; a repeated one does not change the default.
    if (std::ranges::count(variableCache, name, &QelSegmentationVariable::name) > 0) return;
    // A variable added after a fetch gets its fetched value at once.
    variableCache.push_back({std::string(name), std::string(defaultValue), GetFetchedText(name)});
}

void QelRemoteVarsManager::Start(const std::string& userId, const std::string& deviceToken) {
    storageKey = "segmentation.attributes." + userId;
    // Missing or unreadable text counts as no attributes. What was stored earlier is kept, and new
    // values replace those of the same name.
    const JsonValue known = ParseJson(Preferences::GetString(storageKey)).value_or(JsonValue());
    userAttributes = known.is_object() ? known.get_object() : JsonObject();
    SetUserAttributes({{"user_id", userId}, {"device_token", deviceToken}});
}

void QelRemoteVarsManager::SetUserAttributes(const JsonObject& attributes) {
    for (const auto& [name, value] : attributes) userAttributes[name] = value;
    Preferences::SetString(storageKey, WriteJson(userAttributes));
}

void QelRemoteVarsManager::ForceContentUpdate(Completion fetched) {
    Outcome outcome = Outcome::Done;
    try {
        fetchedValues = ReadValues();
    } catch (const std::exception& error) {
        Log::Warning("{} is ignored: {}", fileName, error.what());
        fetchedValues.clear();
        outcome = Outcome::Failed;
    }
    // Runs after a failure too, which empties the old values, and before `fetched` is answered, so
    // that its receiver sees the new state.
    for (QelSegmentationVariable& variable : variableCache) variable.valueFromProvider = GetFetchedText(variable.name);
    fetched.Finish(outcome);
}

JsonObject QelRemoteVarsManager::ReadValues() const {
    const std::optional<std::string> text = ReadWholeFile(UserFolder::Locate(fileName));
    // Having no file is a success without values, unlike a file that cannot be parsed.
    if (!text) return {};
    const std::optional<JsonValue> file = ParseJson(*text);
    if (!file || !file->is_object()) Throw("it does not hold a JSON object");

    JsonObject values;
    CopyVariables(file->get_object(), values);
    if (const JsonArray* rules = QZUtils::TryLoadList(file->get_object(), "rules")) {
        for (const JsonValue& rule : *rules) {
            if (AppliesToPlayer(rule.as_object())) CopyVariables(rule.as_object(), values);
        }
    }
    return values;
}

bool QelRemoteVarsManager::AppliesToPlayer(const JsonObject& rule) const {
    const JsonValue* attribute = userAttributes.if_contains(QZUtils::LoadString(rule, "attribute"));
    if (!attribute) return false;
    // "equals" takes precedence over "atLeast". With "atLeast" 10, the number 12 applies, but 9
    // and the text "12" do not.
    if (const JsonValue* wanted = rule.if_contains("equals")) return *attribute == *wanted;
    return attribute->is_number() && attribute->to_number<double>() >= rule.at("atLeast").to_number<double>();
}

std::string QelRemoteVarsManager::GetFetchedText(std::string_view name) const {
    const JsonValue* value = fetchedValues.if_contains(name);
    if (!value || value->is_null()) return {};
    // Texts come without quotes, other values as JSON, such as 5 or true.
    return value->is_string() ? std::string(value->get_string()) : WriteJson(*value);
}

void QelRemoteVarsManager::Track(const SegmentationEvent& event) {
    events.AppendLine(WriteJson(JsonObject{
        {"event", event.name}, {"value", event.value}, {"info", event.info}, {"parameters", event.parameters}}));
}

void QelRemoteVarsManager::TrackPayment(double usDollars, std::string_view sku) {
    if (!Platform::iapIgnoreMode) Track({.name = "Purchase", .value = usDollars, .info = std::string(sku)});
}
