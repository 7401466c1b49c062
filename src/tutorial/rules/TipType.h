#pragma once

/// What the screen "frontend_currency_tip" explains.
enum class TipType { Hardcurrency, Lives, Rewardbag, Ability };
