#include "battle/fight/rules/abilities/computer/MoveScorer.h"

#include <algorithm>

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/abilities/ScriptCall.h"
#include "battle/fight/rules/abilities/computer/AbilityTriggerScriptPriorities.h"

using namespace AbilityTriggerScriptPriorities;

namespace {

bool HasPlainMoveReady(const PlayerState& player) {
    return std::ranges::any_of(player.AbilitySet, [&](const std::optional<AbilityState>& move) {
        return move && !move->IsFinisher() && player.CanUseAbility(*move);
    });
}

}  // namespace

const Scorer* AbilityTriggerScriptPriorities::Find(std::string_view name) {
    for (const auto family : {GetFormulaScorers(), GetBoardScorers()}) {
        const auto found = std::ranges::find(family, name, &Scorer::name);
        if (found != family.end()) return &*found;
    }
    return nullptr;
}

int MoveScorer::Rate(Fight& fight, PlayerState& owner, const AbilityState& ability) {
    if (!ability.Item.Form->triggerScriptData) return 0;
    const ScriptCall call = ScriptCall::Of(fight, owner, ability);
    int64_t priority = ability.Item.Damage();
    if (ability.IsFinisher()) {
        // A finisher that does not floor the target waits until the other moves have been used.
        const bool floors = priority >= call.GetTarget().HP;
        if (!floors && HasPlainMoveReady(owner)) return 0;
        if (floors) priority += PIN_PRIORITY;
    }
    if (const Scorer* scorer = Find(ability.Item.Form->TriggerScript())) priority += scorer->score(call);
    return static_cast<int>(
        std::clamp<int64_t>(priority, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
