#pragma once

#include "battle/board/rules/core/GemType.h"
#include "core/util/NamedEnum.h"

/// What kind of move something is. The values are flags.
enum class AbilityType { None = 0, Finisher = 1, Submission = 2, Defensive = 4 };
ENUM_NAMES(AbilityType, None, Finisher, Submission, Defensive);

/// Whose wrestlers a buff counts for: a player's, the computer's or both. The values are flags.
enum class TrainerType { User = 1, AI = 2, Both = 3 };
ENUM_NAMES(TrainerType, User, AI, Both);

/// Whether two values of a flags enum have a flag in common.
template <class Flags>
constexpr bool SharesFlag(Flags a, Flags b) {
    return (static_cast<int>(a) & static_cast<int>(b)) != 0;
}

/// A buff raises its owner's values. A debuff lowers those of the wrestler who faces its owner.
enum class BuffType { Buff, Debuff };
enum class BuffParamType { Percent, Absolute };
NAMED_ENUM(BuffSource, None, Boost, Link, RPS, Weapon, Gear, Trainer);

// The battle value that a buff changes. Tables may name these by number, so their order is fixed.
NAMED_ENUM(BuffEffectType, None, GemDamage, Generate, GemColorChange_Random, GemDestroy, Health, Charge, StartCharge,
           Droprate, StartDroprate, MoveEffectImprove, GemEffectImprove, MoveHealImprove, MoveStealImprove,
           MoveBleedImprove, MoveStealGemImprove, MoveSubmissionDamage, MoveSubmissionTurn, PinBarModifier,
           MoveCostReduce, TagCounterReduce, ChanceToRegainHealth, DangerPinBarModifier, SkipTurn, StopPinBar,
           GenerateArea, GenerateLine, GemDestroyArea, GemDestroyLine, MoveModGemEffectImprove,
           GemDamageAndMoveEffectImprove);

/// Where a value comes from. A buff that is limited to a colour, a modifier or a kind of move is tested against this.
struct BuffFilter {
    GemType gem = GemType::None;
    GemModifier modifier = GemModifier::None;
    GemType moveColor = GemType::None;
    AbilityType moveType = AbilityType::None;
    /// The value belongs to a move's secondary effect, which no buff changes.
    bool secondly = false;
};
