#pragma once

#include <algorithm>
#include <memory>

#include "modes/fightcards/rules/CardOpponents.h"
#include "modes/fightcards/tables/FightCardData.h"
#include "modes/lineup/rules/LineupSlots.h"

class FightCardRewardsData;
class QuestData;

/// One run of a fight card, until its league closes. What the player has done in it is read from the campaign's
/// progress, which the server keeps.
class FightCard {
public:
    const FightCardData& data;
    /// In Unix seconds.
    const int64_t ends;
    const LineupSlots slots;
    int usedFreePlays = 0;
    /// The server's id of the join, for the analytics.
    std::string transactionId;

    explicit FightCard(const FightCardData& data);

    /// Follows a change of the progress or the roster. A line-up that the server has freed counts as none. Once the run
    /// is over it stays as it was, for the sake of the results.
    void Refresh();
    /// Counts a match that has been won. The progress tells it too, unless the league closed during the fight.
    void RecordPlayerVictory(const QuestData& quest);

    bool IsJoined() const { return !opponents.empty(); }
    /// One for each place, which may be empty. Before the player joins there is none.
    const std::vector<WrestlerPtr>& GetLineup() const { return lineup; }
    /// The same without the empty places.
    std::vector<WrestlerPtr> GetMembers() const;
    /// The line-up's talent when it joined.
    int GetLockedTalent() const { return lockedTalent; }
    /// Null for a card without prizes.
    const FightCardRewardsData* GetTier() const { return data.FindTier(lockedTalent); }
    int GetFreePlaysLeft() const { return std::max(data.FreePlays - usedFreePlays, 0); }
    bool HasFreePlay() const { return GetFreePlaysLeft() > 0; }

    int64_t GetTimeRemaining() const;
    /// The position of the next match, which is also the number of matches won.
    int GetNextMatch() const { return nextMatch; }
    bool IsWon() const;
    bool AreAllInjured() const;
    /// Whether there is a match to fight and somebody to fight it.
    bool CanGoOn() const { return IsJoined() && GetTimeRemaining() > 0 && !AreAllInjured() && !IsWon(); }

    /// The match's opponents with the health that the last attempt has left them. Before the player joins, nobody knows
    /// how strong they will be.
    std::vector<WrestlerPtr> GetOpponents(const QuestData& quest) const;

    /// Whom the player has beaten in a match that he has won, as they were then.
    std::vector<WrestlerPtr> GetBeaten(const QuestData& quest) const;

private:
    std::vector<WrestlerPtr> lineup;
    CardOpponents opponents;
    int lockedTalent = 0;
    int nextMatch = 0;
};

using FightCardPtr = std::shared_ptr<FightCard>;
