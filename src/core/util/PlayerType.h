#pragma once

#include "engine/base/EnumNames.h"

/// The two sides of a battle. `!side` is the other one.
enum class PlayerType { User, Opponent };
ENUM_NAMES(PlayerType, User, Opponent);

constexpr PlayerType operator!(PlayerType side) {
    return side == PlayerType::User ? PlayerType::Opponent : PlayerType::User;
}

/// Any number but 0 is the opponent.
constexpr PlayerType ToPlayerType(int number) {
    return number == 0 ? PlayerType::User : PlayerType::Opponent;
}
