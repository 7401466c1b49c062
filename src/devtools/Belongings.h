#pragma once

#include <string>

/// Compares what the game shows of the player's belongings with what the private server has stored.
namespace Belongings {

/// Names the first thing of which the player sees another amount, and is empty when there is none. An amount is right
/// only while no request is pending.
std::string FindWrongAmount();

}  // namespace Belongings
