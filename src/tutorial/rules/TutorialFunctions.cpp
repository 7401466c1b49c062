/*
 * Maps names to plain functions in three registries, which the constructors of TutorialConditions,
 * TutorialActions and TutorialTriggers fill and the Find functions search. Step conditions and
 * lesson triggers share a signature but not a map, so one name can stand for a different function
 * in each. TutorialArguments cuts the text of a call into the values that such a function reads by
 * index.
 */
#include "tutorial/rules/TutorialFunctions.h"

#include <algorithm>
#include <map>

#include "core/util/Strings.h"
#include "tutorial/rules/TutorialModuleData.h"
#include "tutorial/tables/TutorialState.h"

namespace {

// The transparent std::less<> lets find take a string_view without building a string.
template <class Function>
using TutorialRegistry = std::map<std::string, Function, std::less<>>;

// The map is made on first use, because constants in other source files may register their lines
// before the statics of this file are initialised.
TutorialRegistry<TutorialFunctions::Condition>& Conditions() {
    static TutorialRegistry<TutorialFunctions::Condition> conditions;
    return conditions;
}

TutorialRegistry<TutorialFunctions::Action>& Actions() {
    static TutorialRegistry<TutorialFunctions::Action> actions;
    return actions;
}

TutorialRegistry<TutorialFunctions::Condition>& Triggers() {
    static TutorialRegistry<TutorialFunctions::Condition> triggers;
    return triggers;
}

template <class Function>
Function FindIn(const TutorialRegistry<Function>& registry, std::string_view name) {
    const auto found = registry.find(name);
    return found == registry.end() ? nullptr : found->second;
}

}  // namespace

TutorialArguments::TutorialArguments(std::string_view text, bool alsoSplitsAtColons) : text(text) {
    std::string separated(text);
    // Only the copy changes: "2:5" gives the values "2" and "5", while GetText still returns
    // "2:5".
    if (alsoSplitsAtColons) std::ranges::replace(separated, ':', ',');
    // Blank text leaves no values, so GetCount is 0 and the getters return their fallbacks.
    if (!Trim(separated).empty()) values = SplitTrimmed(separated, ',');
}

// `index` counts from 0 and must not be negative. Null past the end is what makes the getters use
// their fallback.
const std::string* TutorialArguments::Find(int index) const {
    return index < GetCount() ? &values[index] : nullptr;
}

std::string TutorialArguments::GetString(int index, std::string_view fallback) const {
    const std::string* value = Find(index);
    return value ? *value : std::string(fallback);
}

int TutorialArguments::GetInt(int index, int fallback) const {
    const std::string* value = Find(index);
    return value ? QZUtils::ParseInvariantDefault<int>(*value) : fallback;
}

float TutorialArguments::GetFloat(int index, float fallback) const {
    const std::string* value = Find(index);
    return value ? QZUtils::ParseInvariantDefault<float>(*value) : fallback;
}

bool TutorialArguments::GetBool(int index, bool fallback) const {
    const std::string* value = Find(index);
    return value ? QZUtils::GetBoolValue(*value, fallback) : fallback;
}

TutorialFunctions::Condition TutorialFunctions::FindCondition(std::string_view name) {
    return FindIn(Conditions(), name);
}

TutorialFunctions::Action TutorialFunctions::FindAction(std::string_view name) {
    return FindIn(Actions(), name);
}

TutorialFunctions::Condition TutorialFunctions::FindTrigger(std::string_view name) {
    return FindIn(Triggers(), name);
}

// A name is listed once for each call that uses it, so the result can hold duplicates.
std::vector<std::string> TutorialFunctions::FindUnknownNames(const TutorialState& state) {
    std::vector<std::string> unknown;
    const auto check = [&](const auto& names, auto find) {
        for (const auto& call : names) {
            if (!find(call.name)) unknown.push_back(call.name);
        }
    };
    check(state.ShouldStartFunctionCalls, FindCondition);
    check(state.ShouldSkipFunctionCalls, FindCondition);
    check(state.ShouldEndFunctionCalls, FindCondition);
    check(state.EntryFunctionCalls, FindAction);
    check(state.DisplayFunctionCalls, FindAction);
    check(state.ExitFunctionCalls, FindAction);
    check(state.SkipFunctionCalls, FindAction);
    // The module takes "Menu" and "Repeat" out of its Conditions, so these two are not reported
    // there although they need no registered trigger.
    const TutorialModuleData module(state);
    check(module.Conditions, FindTrigger);
    check(module.DependencyConditions, FindTrigger);
    return unknown;
}

TutorialConditions::TutorialConditions(std::initializer_list<Line> lines) {
    // emplace keeps an entry that is already there, so the first function registered under a name
    // stays. The same goes for actions and triggers.
    for (const Line& line : lines) Conditions().emplace(line.name, line.function);
}

TutorialActions::TutorialActions(std::initializer_list<Line> lines) {
    for (const Line& line : lines) Actions().emplace(line.name, line.function);
}

TutorialTriggers::TutorialTriggers(std::initializer_list<Line> lines) {
    for (const Line& line : lines) Triggers().emplace(line.name, line.function);
}
