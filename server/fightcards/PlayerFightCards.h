#pragma once

#include <span>

#include "loot/rules/RewardEntry.h"
#include "net/protocol/CampaignRecords.h"
#include "superstars/rules/IWrestlerOwner.h"

class Call;
class CampaignProgress;
class FightCardData;
class GachaWeightTable;
class LeagueData;
class QuestData;

/// What the server stores of a player's fight cards. The line-up and the matches are in the campaign's progress, which
/// an exit deletes.
struct StoredFightCards {
    static constexpr std::string_view stateKey = "fightCards";

    struct Card {
        /// When the present run of the card ends, in Unix seconds. The next one has new free plays.
        int64_t ends = 0;
        int usedFreePlays = 0;
        /// It is empty while the player is not in the card.
        std::string transactionId = {};

        void Describe(WireFields& f) {
            f("ends", ends);
            f("usedFreePlays", usedFreePlays);
            f("transactionId", transactionId);
        }
    };

    /// By the id of the league.
    std::map<std::string, Card> cards;
    int joinCount = 0;
    /// The Unix time of the next refill.
    int64_t ticketRefill = 0;

    void Describe(WireFields& f) {
        f("cards", cards);
        f("joinCount", joinCount);
        f("ticketRefill", ticketRefill);
    }
};

/// What a win grants beside the rank XP.
struct QuestLoot {
    std::optional<RewardEntry> firstPrize = {};
    /// Every win rolls all of these. No table is null.
    std::vector<const GachaWeightTable*> baseTables = {};
    /// There is one for each star.
    std::vector<const GachaWeightTable*> boxTables = {};
};

/// The asking player's fight cards, for the length of one request. Where the player may not do something, an operation
/// refuses the whole request.
class PlayerFightCards {
public:
    static PlayerFightCards& Of(Call& call);
    /// It first frees the line-ups of the cards that have ended, and refills the tickets that are due.
    explicit PlayerFightCards(Call& call);

    /// Returns the id of the join.
    std::string Join(const FightCardData& card, std::span<const std::string> wrestlerIds);
    /// Returns the wrestlers who are free again.
    std::vector<WrestlerPtr> Exit(const FightCardData& card);

    /// Whoever has been locked into the card of that league, without the empty places.
    std::vector<WrestlerPtr> GetLineup(const LeagueData& league) const;
    /// Refuses with `NotNow` for a wrestler who is locked into a card or fights in a feud.
    static void RequireFree(Call& call, const WrestlerItem& wrestler);

    /// Whom the line-up meets in a match; nobody once the player has left the card.
    std::vector<WrestlerPtr> GetOpponents(const QuestData& quest) const;
    /// That of a match in a card. It is empty once the player has left the card.
    QuestLoot GetLoot(const QuestData& quest) const;
    /// Deletes the progress of a card that has ended, which its last match still needed.
    void ForgetIfEnded(const LeagueData& league);

    /// Adds the joins and the free plays to the record of the progress.
    void Describe(BooksRecord& progress) const;

private:
    void FreeEndedLineups();
    void RefillTickets();
    std::vector<WrestlerPtr> Release(const LeagueData& league, StoredFightCards::Card& card);
    /// The matches start anew, and nobody is in the card.
    void Forget(const LeagueData& league);
    /// That of the card's present run.
    StoredFightCards::Card& GetRun(const FightCardData& card);

    Call& call;
    StoredFightCards& stored;
    CampaignProgress& progress;
};
