#pragma once

#include <span>
#include <string_view>

#include "battle/fight/rules/abilities/GemPlan.h"
#include "battle/fight/rules/abilities/ScriptCall.h"

struct TriggerScriptDataVariant;

/// One operation of the library that moves, passives, consumables, countdowns and traps name in their script rows.
/// `MoveRunner` calls its steps in the order in which they stand here, and does all the waiting; any may be missing.
struct AbilityTriggerScript {
    std::string_view name;
    /// One word for each value that it reads, of one letter for the first column or of two for both: "n" a number or
    /// nothing, "c" a colour, "m" a modifier, "s" a side, and "-" anything.
    std::string_view values = "";

    bool (*canUse)(const ScriptCall& call) = nullptr;
    /// The stamps that land before it acts, if any.
    std::optional<MoveStamps> (*announce)(const ScriptCall& call) = nullptr;
    void (*act)(const ScriptCall& call) = nullptr;
    /// It must change nothing, because the computer asks too.
    GemPlan (*plan)(const ScriptCall& call) = nullptr;
    void (*finish)(const ScriptCall& call) = nullptr;

    /// Null for an unknown name.
    static const AbilityTriggerScript* Find(std::string_view name);
    /// Throws when a column does not hold what the script reads there.
    void Check(const TriggerScriptDataVariant& variant) const;

    // The library, family by family.
    static std::span<const AbilityTriggerScript> GetCombatScripts();
    static std::span<const AbilityTriggerScript> GetMeterScripts();
    static std::span<const AbilityTriggerScript> GetBoardScripts();
};
