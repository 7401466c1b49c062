#pragma once

#include <string>

class FightDirector;

/// What would have helped most in a fight that the player has lost, in one or two sentences for the defeat screen.
std::string GetDefeatAdvice(const FightDirector& fight);
