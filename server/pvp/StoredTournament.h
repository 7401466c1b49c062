#pragma once

#include "server/pvp/BattleLog.h"
#include "server/pvp/Fame.h"
#include "server/pvp/OpponentOffers.h"

/// What the server stores of a player's tournaments, beside his place in the `TournamentTable`.
struct StoredTournament {
    static constexpr std::string_view stateKey = "tournament";

    /// The groups of the wrestlers who defend. It is empty for somebody who has never entered a tournament.
    std::vector<std::string> defence;
    /// The last tournament that the player has entered, and when it ends. All that follows belongs to it.
    std::string tournamentId = {};
    int64_t tournamentEnd = 0;
    int battles = 0;
    int attackWins = 0;
    int defenseWins = 0;
    Fame fame = {};
    int64_t cooldownEnd = 0;
    OpponentOffers offers = {};
    /// The match that was announced or is being fought.
    std::optional<OpponentOffers::Offer> match = {};
    bool isFighting = false;
    /// The groups of the wrestlers with whom the player has begun it.
    std::vector<std::string> fighters = {};
    /// Until when the cast has had its chances to attack the player, in Unix seconds.
    int64_t attackedUntil = 0;
    /// The log and the most rank points that the player has ever had outlast the tournament.
    BattleLog log = {};
    int highestPoints = 0;

    void Describe(WireFields& f) {
        f("defence", defence);
        f("tournamentId", tournamentId);
        f("tournamentEnd", tournamentEnd);
        f("battles", battles);
        f("attackWins", attackWins);
        f("defenseWins", defenseWins);
        fame.Describe(f);
        f("cooldownEnd", cooldownEnd);
        offers.Describe(f);
        f("match", match);
        f("isFighting", isFighting);
        f.Optional("fighters", fighters);
        f("attackedUntil", attackedUntil);
        log.Describe(f);
        f("highestPoints", highestPoints);
    }
};
