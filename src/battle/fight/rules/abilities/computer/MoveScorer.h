#pragma once

class AbilityState;
class PlayerState;
struct Fight;

/// How much the computer would like to use a move now. Higher is better, and below 0 the move does harm.
namespace MoveScorer {

/// The sum of a finisher's bonus, the move's damage and its script's score. It changes nothing but the random numbers.
int Rate(Fight& fight, PlayerState& owner, const AbilityState& ability);

}  // namespace MoveScorer
