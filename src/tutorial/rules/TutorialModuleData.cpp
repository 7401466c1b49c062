/*
 * Reads the location, condition and dependency texts of a table row into lists, and counts a
 * lesson's repeats in TutorialProgress. The constructor uses up "Menu" and "Repeat" itself; the
 * other bracketed conditions are looked up among the triggers only when Holds is called. The
 * object keeps a pointer to the row, which must outlive it.
 */
#include "tutorial/rules/TutorialModuleData.h"

#include <algorithm>

#include "core/util/Strings.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "tutorial/rules/TutorialProgress.h"
#include "tutorial/tables/TutorialState.h"

namespace {

/// The texts in brackets. `rest` gets what stands outside them.
std::vector<std::string> FindBracketed(std::string_view text, std::string* rest = nullptr) {
    std::vector<std::string> items;
    while (true) {
        const size_t open = text.find('[');
        // Starting at open + 2 gives every item at least one character, so "[]" alone is no item.
        // Without "[" the search starts at npos and finds nothing.
        const size_t close = text.find(']', open == text.npos ? open : open + 2);
        // Without a complete pair of brackets, all the remaining text goes to `rest`.
        if (rest) rest->append(text.substr(0, close == text.npos ? text.npos : open));
        if (close == text.npos) return items;
        items.emplace_back(text.substr(open + 1, close - open - 1));
        text.remove_prefix(close + 1);
    }
}

std::vector<std::string> SplitIds(std::string text) {
    std::ranges::replace(text, ':', ',');
    std::vector<std::string> ids = SplitTrimmed(text, ',');
    // Taking "[B:1]" out of "a,[B:1],c" leaves "a,,c", whose empty id must go.
    std::erase(ids, "");
    return ids;
}

}  // namespace

std::vector<TutorialModuleData::TriggerCondition> TutorialModuleData::TriggerCondition::Parse(std::string_view text) {
    std::vector<TriggerCondition> conditions;
    for (const std::string& item : FindBracketed(text)) {
        // Only the first separator ends the name: "A:1,2" gives "A" and "1,2".
        const size_t end = std::min(item.find_first_of(":,"), item.size());
        const std::string arguments = end < item.size() ? item.substr(end + 1) : "";
        conditions.push_back({std::string(Trim(item.substr(0, end))), arguments});
    }
    return conditions;
}

bool TutorialModuleData::TriggerCondition::Holds() const {
    const TutorialFunctions::Condition function = TutorialFunctions::FindTrigger(name);
    return function && function(TutorialArguments(arguments, true));
}

TutorialModuleData::TutorialModuleData(const TutorialState& state)
    : Locations(SplitIds(state.PlayerLocation)), state(&state) {
    for (TriggerCondition& condition : TriggerCondition::Parse(state.Condition)) {
        const std::vector<std::string> values = SplitIds(condition.arguments);
        if (condition.name == "Menu") {
            // An empty "Menu" leaves the row's own location in force.
            if (!values.empty()) Locations = values;
        } else if (condition.name == "Repeat") {
            Repeat = values.empty() ? unlimited : QZUtils::ParseInvariantDefault<int>(values[0]);
        } else {
            Conditions.push_back(std::move(condition));
        }
    }
    std::string rest;
    FindBracketed(state.Dependency, &rest);
    DependencyConditions = TriggerCondition::Parse(state.Dependency);
    Dependencies = SplitIds(rest);
}

bool TutorialModuleData::IsAt(std::string_view location) const {
    return std::ranges::count(Locations, location) > 0;
}

bool TutorialModuleData::CheckTrigger(const std::vector<TriggerCondition>& conditions) {
    // An empty list holds, which is why IsObsolete first checks that there are conditions.
    return std::ranges::all_of(conditions, &TriggerCondition::Holds);
}

bool TutorialModuleData::IsRepeatDone(const TutorialProgress& progress) const {
    if (Repeat == unlimited) return false;
    const auto count = progress.TutorialsRepeated.find(GetKey());
    // No count means done, which fits Repeat 0, as IncrementRepeat stores nothing for it. With
    // Repeat 1, the first IncrementRepeat stores 0 and the lesson may return; the second stores 1
    // and it is done.
    return count == progress.TutorialsRepeated.end() || count->second >= Repeat;
}

// The first time is none, so the count begins at 0.
void TutorialModuleData::IncrementRepeat(TutorialProgress& progress) const {
    if (Repeat <= 0) return;
    const auto [count, isFirst] = progress.TutorialsRepeated.emplace(GetKey(), 0);
    if (!isFirst) ++count->second;
}

std::string TutorialModuleData::GetKey() const {
    return state->BlockId + state->ID;
}
