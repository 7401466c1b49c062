#pragma once

#include <string_view>

#include "superstars/rules/IWrestlerOwner.h"

/// The sample player with wrestlers in every state that a tile can show, for `--screen` and the tests.
namespace SampleRoster {

/// Does nothing if the scene has a player already. Of the eight wrestlers, SS_oma can be promoted, SS_chef is injured
/// and SS_diva is hurt; SS_yeti can be activated.
void Ensure();
/// The player's wrestler of a group such as "SS_oma", or a new one if the player has none.
WrestlerPtr GetWrestler(std::string_view groupId);
/// Gives the sample player a weapon of every kind, and Kid Comet the best of his class, which it returns.
WeaponPtr AddWeapons();

}  // namespace SampleRoster
