#pragma once

#include <span>

#include "roster/rules/RosterListing.h"

/// The sections of the roster's boost tab: a heading for each kind of match, and under it one section for each group
/// of boosts. A wrestler stands in every group that boosts him, in the order of `candidates`.
std::vector<RosterSection> ListBoosts(std::span<const BoostData* const> activeBoosts,
                                      std::span<const RosterEntry> candidates);
