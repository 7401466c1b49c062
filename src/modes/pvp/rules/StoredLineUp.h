#pragma once

#include <span>

#include "net/protocol/TournamentRecords.h"
#include "superstars/rules/IWrestlerOwner.h"

/// The teams that defend for the players of a tournament, as they travel.
namespace StoredLineUp {

GROpponentWrestlerData Write(const WrestlerItem& wrestler);
/// What the battle log tells of a wrestler: who he is, his level and his moves.
GROpponentWrestlerData WriteForLog(const WrestlerItem& wrestler);

/// At full health. It is null for a wrestler whom these tables do not know.
WrestlerPtr Build(const GROpponentWrestlerData& stored, int aiLevel = 0);
/// Leaves out whom these tables do not know.
std::vector<WrestlerPtr> BuildAll(std::span<const GROpponentWrestlerData> stored, int aiLevel = 0);

}  // namespace StoredLineUp
