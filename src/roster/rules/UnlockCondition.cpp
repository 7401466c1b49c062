/*
 * Turns an unlock text into an optional group and a list of minimums, and tests a subject against
 * them. The constructor logs what it can't read and goes on, so a faulty text still yields an
 * object that can be asked. `listedKeys` ties a key to the subject's field and to its label, and
 * both the tests and the display text look keys up there. The weapon's level is left out of that
 * table, so it counts in the full test but is neither ticked nor described.
 */
#include "roster/rules/UnlockCondition.h"

#include <fmt/core.h>

#include <algorithm>

#include "core/json/TextValues.h"
#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/tables/XPTableData.h"

namespace {

/// A key that screens list, with the figure that it compares.
struct ListedKey {
    std::string_view key;
    // A pointer to the member lets IsMet read the right field for any listed key without a case
    // for each.
    int UnlockSubject::*figure;
    std::string_view label;
};

constexpr std::string_view weaponLevelKey = "wlevel";
constexpr std::string_view playerRankKey = "plevel";
// The keys must be in lower case, as ParseRequirement lowers the name before it is looked up.
constexpr ListedKey listedKeys[] = {
    {"level", &UnlockSubject::level, "!!MOVES_REQ_VORN_LEVEL"},
    {"gear", &UnlockSubject::gearLevel, "!!MOVES_REQ_GEAR_LEVEL"},
    {"rarity", &UnlockSubject::rarity, "!!MOVES_REQ_VORN_RARITY"},
    {playerRankKey, &UnlockSubject::playerLevel, "!!MOVES_REQ_PLAYER_LEVEL"},
};

const ListedKey* FindListedKey(std::string_view key) {
    const ListedKey* found = std::ranges::find(listedKeys, key, &ListedKey::key);
    return found == std::end(listedKeys) ? nullptr : found;
}

bool IsMet(const UnlockCondition::Requirement& requirement, const UnlockSubject& subject) {
    if (const ListedKey* listed = FindListedKey(requirement.key)) return subject.*listed->figure >= requirement.minimum;
    // Without a weapon, a weapon level is never met, not even a minimum of 0.
    return requirement.key == weaponLevelKey && subject.weaponLevel && *subject.weaponLevel >= requirement.minimum;
}

/// The player knows this rank only by the stars that he has won.
int GetShownMinimum(const UnlockCondition::Requirement& requirement) {
    const XPTableData* ranks = XPTableDataManager::Instance().GetData(0);
    // Only the displayed figure is converted; IsMet compares the rank itself. Without the table,
    // the rank is displayed as it stands.
    return requirement.key == playerRankKey && ranks ? ranks->GetXpForCurrentLevel(requirement.minimum)
                                                     : requirement.minimum;
}

void ReportFault(std::string_view condition, std::string_view fault) {
    Log::Error("Unlock condition \"{}\": {}", condition, fault);
}

UnlockCondition::Requirement ParseRequirement(std::string_view condition, std::string_view name,
                                              std::string_view value) {
    std::string key = ToLower(name);
    const std::optional<int> minimum = QZUtils::TryParseInvariant<int>(value);
    if (!FindListedKey(key) && key != weaponLevelKey) ReportFault(condition, "a key is unknown, so it is never met");
    if (!minimum) ReportFault(condition, "a minimum is no number and counts as 0");
    return {std::move(key), minimum.value_or(0)};
}

}  // namespace

UnlockCondition::UnlockCondition(std::string_view text) : data(text) {
    if (text.empty()) return;
    for (const std::string& item : SplitTrimmed(text, ',')) {
        const std::vector<std::string> parts = Split(item, ':');
        // "SS_comet" has one part and becomes the group, while "level:30" gives the key "level"
        // and the minimum 30. If several items lack a colon, the last one is the group.
        if (parts.size() == 1) {
            groupID = item;
            if (item.empty()) ReportFault(text, "an item is empty, so it is never met");
        } else {
            requirements.push_back(ParseRequirement(text, parts[0], parts[1]));
        }
    }
}

bool UnlockCondition::IsOfGroup(const UnlockSubject& subject) const {
    // An empty group name fails even for a subject whose own group is empty.
    return !groupID || (!groupID->empty() && *groupID == subject.groupID);
}

bool UnlockCondition::IsUnlocked(const UnlockSubject& subject) const {
    return IsOfGroup(subject) &&
           std::ranges::all_of(requirements, [&](const Requirement& required) { return IsMet(required, subject); });
}

bool UnlockCondition::IsUnlocked(const UnlockSubject& subject, std::string_view key) const {
    // This needs its own test, since any_of finds nothing in an empty list and would answer false.
    if (data.empty()) return true;
    return IsOfGroup(subject) && FindListedKey(key) && std::ranges::any_of(requirements, [&](const auto& required) {
               return required.key == key && IsMet(required, subject);
           });
}

std::string UnlockCondition::GetConditionText() const {
    std::string text;
    for (const Requirement& requirement : requirements) {
        if (const ListedKey* listed = FindListedKey(requirement.key))
            text += fmt::format("{}{} {}", text.empty() ? "" : " & ", QelLocalization::Get(listed->label),
                                GetShownMinimum(requirement));
    }
    // The group's name stands in only if no listed key gave any text, so "SS_comet, wlevel:5"
    // shows the name alone.
    return text.empty() && groupID ? GetRequirementName(*groupID) : text;
}

int UnlockCondition::GetConditionCharacterLevel() const {
    const auto found = std::ranges::find(requirements, "level", &Requirement::key);
    return found == requirements.end() ? -1 : found->minimum;
}
