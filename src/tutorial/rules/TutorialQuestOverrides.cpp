/*
 * Turns "key:value" entries separated by ";" into a map of typed values. Parse finds the key, and
 * ReadValue picks the type by that key alone. The type chosen there must match the one callers
 * pass to Get, because std::get throws on any other.
 */
#include "tutorial/rules/TutorialQuestOverrides.h"

#include "core/json/EnumReaders.h"
#include "core/util/Strings.h"

namespace {

using Key = TutorialQuestOverrides::Key;
using Value = TutorialQuestOverrides::Value;

std::vector<int> ReadNumbers(const std::string& text) {
    std::vector<int> numbers;
    // An unreadable number still takes its place as 0, so the later ones keep their positions:
    // "0,x,1" gives 0, 0, 1.
    for (const std::string& number : Split(text, ',')) numbers.push_back(QZUtils::ParseInvariantDefault<int>(number));
    return numbers;
}

std::optional<Value> ReadValue(Key key, const std::string& text) {
    switch (key) {
    case Key::FirstToXPoints:
    case Key::GemValuePer:
    case Key::StartingTeam:
    case Key::StartingUsrActionBarPer:
    // A failed parse gives an empty optional, and Parse then drops the entry.
    case Key::StartingOppActionBarPer: return QZUtils::TryParseInvariant<int>(text);
    case Key::GemMultiplier: return QZUtils::TryParseInvariant<float>(text);
    case Key::SkipServer:
    case Key::DisableUsrAbility:
    case Key::DisableOppAbility:
    case Key::DisableGemMultiplier:
    case Key::ForceUserLuck:
    case Key::RandOppTeam:
    case Key::DisableBanner:
    case Key::HideNextMatchup: return QZUtils::ParseInvariant<bool>(text);
    case Key::StartingAbilityPoints:
    case Key::UsrAbilityCosts:
    case Key::OppAbilityCosts:
    case Key::UsrTurnOrder:
    case Key::OppTurnOrder:
    case Key::HideBattleCharacter:
    case Key::StartingScores: return ReadNumbers(text);
    case Key::UsrBattleCharacter: return Split(text, ',');
    case Key::OppTeam: return text;
    case Key::AbilityTargetCoords: break;
    }
    return std::nullopt;
}

}  // namespace

TutorialQuestOverrides TutorialQuestOverrides::Parse(std::string_view text) {
    TutorialQuestOverrides overrides;
    for (const std::string& entry : Split(text, ';')) {
        const std::vector<std::string> parts = SplitTrimmed(entry, ':');
        // An entry needs exactly two parts, so the empty one behind a final ";" is passed over.
        const std::optional<Key> key = parts.size() == 2 ? QZUtils::TryParseEnum<Key>(parts[0]) : std::nullopt;
        const std::optional<Value> value = key ? ReadValue(*key, parts[1]) : std::nullopt;
        // A later entry with the same key replaces the earlier one.
        if (value) overrides.values[*key] = *value;
    }
    return overrides;
}
