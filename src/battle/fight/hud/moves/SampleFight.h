#pragma once

#include <memory>

class FightDirector;

/// A fight of the sample player, three against three, with charged moves and a packed case. It has been played unseen
/// up to the player's first turn. It is for `--screen` and the tests.
std::shared_ptr<FightDirector> MakeSampleFight();
