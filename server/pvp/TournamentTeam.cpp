#include "server/pvp/TournamentTeam.h"

#include "modes/pvp/rules/StoredLineUp.h"
#include "superstars/rules/WrestlerItem.h"

void TournamentTeam::Add(const WrestlerItem& wrestler) {
    wrestlers.push_back(StoredLineUp::Write(wrestler));
    talent += wrestler.Talent();
}
