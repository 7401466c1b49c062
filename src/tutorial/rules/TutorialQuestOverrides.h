#pragma once

#include <map>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/EnumNames.h"

/// How the fight of a lesson's quest differs from a usual one, as the tutorial table writes it:
/// "StartingTeam:1;UsrTurnOrder:0,2,1;SkipServer:true". They are read with the table, but no fight acts on them yet.
struct TutorialQuestOverrides {
    enum class Key {
        FirstToXPoints,
        GemValuePer,
        GemMultiplier,
        StartingTeam,
        StartingAbilityPoints,
        StartingUsrActionBarPer,
        StartingOppActionBarPer,
        UsrAbilityCosts,
        OppAbilityCosts,
        SkipServer,
        UsrTurnOrder,
        OppTurnOrder,
        DisableUsrAbility,
        DisableOppAbility,
        DisableGemMultiplier,
        AbilityTargetCoords,
        HideBattleCharacter,
        UsrBattleCharacter,
        ForceUserLuck,
        OppTeam,
        RandOppTeam,
        DisableBanner,
        HideNextMatchup,
        StartingScores
    };
    using Value = std::variant<int, float, bool, std::string, std::vector<int>, std::vector<std::string>>;

    std::map<Key, Value> values;

    /// Leaves out what it cannot read. Only a switch that is neither "true" nor "false" throws.
    static TutorialQuestOverrides Parse(std::string_view text);

    /// Throws if the value is of another type.
    template <class T>
    T Get(Key key, T fallback) const {
        const auto found = values.find(key);
        return found == values.end() ? fallback : std::get<T>(found->second);
    }
};
ENUM_NAMES(TutorialQuestOverrides::Key, FirstToXPoints, GemValuePer, GemMultiplier, StartingTeam, StartingAbilityPoints,
           StartingUsrActionBarPer, StartingOppActionBarPer, UsrAbilityCosts, OppAbilityCosts, SkipServer, UsrTurnOrder,
           OppTurnOrder, DisableUsrAbility, DisableOppAbility, DisableGemMultiplier, AbilityTargetCoords,
           HideBattleCharacter, UsrBattleCharacter, ForceUserLuck, OppTeam, RandOppTeam, DisableBanner, HideNextMatchup,
           StartingScores);
