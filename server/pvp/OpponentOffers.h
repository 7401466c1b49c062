#pragma once

#include "net/protocol/WireFields.h"
#include "server/pvp/TournamentTable.h"

/// Whom a player may attack, and for how many points. An offer stays the same until his next match, however both stand
/// by then.
class OpponentOffers {
public:
    struct Offer {
        std::string opponentId = {};
        int winDelta = 0;
        int loseDelta = 0;
        /// The entry of the battle log that the match would avenge.
        std::string revengeId = {};
        TalentLimits talent = {};

        void Describe(WireFields& f) {
            f("opponentId", opponentId);
            f("winDelta", winDelta);
            f("loseDelta", loseDelta);
            f("revengeId", revengeId);
            f.Optional("leastTalent", talent.least, 0);
            f.Optional("mostTalent", talent.most, TalentLimits::any);
        }
    };

    /// The talent of a member of the cast who attacks the player, and who then defends himself against the revenge.
    static TalentLimits GetAttackerTalent(Call& call, const TournamentPlace& own);

    /// Those who can be attacked now. When they have become few, or with `renew`, others are chosen.
    const std::vector<Offer>& List(Call& call, const TournamentTable& table, bool renew);
    const Offer& OfferRevenge(Call& call, const TournamentTable& table, const TournamentPlace& attacker,
                              const std::string& revengeId);
    /// Null for somebody who is not on offer. Without a `revengeId`, it is an ordinary match.
    const Offer* Find(const std::string& opponentId, const std::string& revengeId) const;

    void Describe(WireFields& f) {
        f("offers", offers);
        f("revenge", revenge);
    }

private:
    void Choose(Call& call, const TournamentTable& table);

    std::vector<Offer> offers;
    Offer revenge;
};
