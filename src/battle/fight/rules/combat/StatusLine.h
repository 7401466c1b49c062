#pragma once

#include <string>

#include "battle/board/rules/core/GemType.h"
#include "core/util/NamedEnum.h"

// The kinds of status effects. The rows of their table have these names as ids.
NAMED_ENUM(StatusEffectType, Unknown, Bleed, Heal, SkipNumberOfTurns, GemDamageBoost, GemDamageReduce, Taunt, Stealth,
           Confusion, Berserk, AbilityBlock, Counter, Dodge, HealBlock, Immunity, Expose, Burning, AbilityDamageBoost,
           AbilityDamageReduce, AllDamageBoost, AllDamageReduce);

/// A running status effect as it is shown: a plain copy that stays as it was when the effect goes on.
struct StatusLine {
    StatusEffectType type = StatusEffectType::Unknown;
    int turnsLeft = 0;
    /// The health in each turn, or the percentage of a boost. It is never negative.
    int amount = 0;
    /// The colour of a boost.
    GemType color = GemType::None;

    bool IsPositive() const;
    /// All texts are localised. A kind without a row shows its name, and has no icon.
    std::string GetName() const;
    std::string GetDescription() const;
    std::string GetIconPath() const;
    std::string GetTurnsLeftText() const;
    /// The effect and its turns in one line. A boost names its colour in `colorCode`, six hexadecimal digits.
    std::string GetDisplayText(std::string_view colorCode = "FFFFFF") const;

    bool operator==(const StatusLine&) const = default;
};
