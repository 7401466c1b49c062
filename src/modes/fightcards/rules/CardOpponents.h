#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "superstars/rules/IWrestlerOwner.h"

class FightCardData;

/// The opponents of each match of a fight card, by its quest's id.
using CardOpponents = std::map<std::string, std::vector<WrestlerPtr>>;

/// Makes them for the line-up that enters the card. Its places may be empty, but not all of them.
CardOpponents BuildCardOpponents(const FightCardData& card, std::span<const WrestlerPtr> lineup);

/// The talent of the match's opponents, added up or on average. Without any it is 0.
int GetOpponentTalent(std::span<const WrestlerPtr> opponents, bool average);
