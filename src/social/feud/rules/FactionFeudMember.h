#pragma once

#include "net/protocol/FeudRecords.h"
#include "superstars/rules/IWrestlerOwner.h"

/// Somebody who takes part in a brawl, with the superstars of his line-ups. They are copies, also those of the player:
/// drawing or wounding them here never touches his own.
class FactionFeudMember {
public:
    struct Lineup {
        std::string id;
        /// Some places may be empty.
        std::vector<WrestlerPtr> wrestlers;
        /// The one that somebody holds on it.
        std::optional<FeudClaim> claim;

        Lineup() = default;
        explicit Lineup(const FeudLineupRecord& record);
        FeudLineupRecord ToRecord() const;

        /// Those who can still fight.
        std::vector<WrestlerPtr> GetUninjured() const;
        bool IsDefeated() const { return GetUninjured().empty(); }
        /// Nobody fights it yet, and it can still be fought.
        bool CanBeClaimed() const { return !claim && !IsDefeated(); }
        int GetTalent() const;
    };

    std::string ID;
    std::string name;
    /// What he has scored in this brawl.
    int warScore = 0;
    /// One for each slot of the feud, in their order.
    std::vector<Lineup> lineups;

    /// Takes over what the server tells of his line-ups: all claims on them, by their ids, and the health of some
    /// superstars, by theirs. Either may be null, if there is nothing to tell.
    void ApplyProgress(const JsonObject* claims, const JsonObject* healths, bool isOpponent);

    /// Null for an unknown id.
    const Lineup* FindLineup(std::string_view lineupId) const;
    /// The one that this player of the other team fights, or null.
    const Lineup* FindLineupClaimedBy(std::string_view playerId) const;
    bool CanBeClaimed() const;
    bool IsDefeated() const { return GetUninjuredWrestlerCount() == 0; }
    int GetUninjuredWrestlerCount() const;
    int GetTotalWrestlerCount() const { return static_cast<int>(GetWrestlers().size()); }
    int GetTotalTalent() const;

    /// All, line-up by line-up, without the empty places.
    std::vector<WrestlerPtr> GetWrestlers() const;
    /// Null if nobody of that form is in the line-ups.
    WrestlerPtr Find(std::string_view wrestlerId) const;
    /// The next one in that order who can still fight, round and round. It may be the same; null if all are beaten.
    WrestlerPtr GetNextPrevAvailableWrestler(const WrestlerItem* current, bool isNext) const;
};
