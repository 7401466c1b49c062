#pragma once

/// Why a script runs. Buffs raise its values only for an `Ability`, which is a move that a wrestler has used.
enum class ScriptTriggerType { None, Ability, PassiveAbility, Countdown, Trap, Consumable };
