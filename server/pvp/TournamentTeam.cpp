#include "server/pvp/TournamentTeam.h"

#include "modes/pvp/rules/StoredLineUp.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"

void TournamentTeam::Add(const WrestlerItem& wrestler) {
    wrestlers.push_back(StoredLineUp::Write(wrestler));
    talent += wrestler.Talent();
}

void TournamentTeam::Add(const StoredPlayer& player, const std::vector<std::string>& groupIds) {
    for (const std::string& groupId : groupIds) {
        if (const WrestlerPtr wrestler = player.FindWrestlerOfGroup(groupId)) Add(*wrestler);
    }
}
