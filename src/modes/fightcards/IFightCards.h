#pragma once

#include <functional>
#include <optional>

#include "core/Neighbour.h"
#include "core/time/DateTime.h"
#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "inventory/rules/SlotBucket.h"
#include "superstars/rules/IWrestlerOwner.h"

class FightCardData;
class LeagueData;
class MatchKind;
class ModeSelectPVETile;
class QuestData;
class RewardEntry;
struct BooksRecord;

/// The fight cards, which lock superstars in for a series of battles. Until the session has begun there are none.
class IFightCards {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual bool HasCard(std::string_view /*leagueId*/) const { return false; }
    /// Returns null unless there is a card of that id, which is not the league's.
    virtual const LeagueData* FindLeagueOfCard(std::string_view /*cardId*/) const { return nullptr; }
    /// A card's league has opened or closed.
    virtual void RebuildCurrentFightCards() {}
    /// The server has told the campaign's progress, which says of each card whether the player has entered it.
    virtual void OnProgressRead(const BooksRecord&) {}
    /// Keeps a tile under `parent` for each current card that is daily, or that is not, and takes it away when the card
    /// runs out.
    virtual std::vector<Ref<ModeSelectPVETile>> ShowCardTiles(SceneObject& /*parent*/, bool /*daily*/) { return {}; }
    /// The whole roster has come from the server.
    virtual void RefreshWrestlerListInFightCards() {}
    /// The buckets of the pending battle's card. Each takes as many of the card's wrestlers, in order, as it has slots.
    virtual std::vector<SlotBucket> GetCurrentSlotBuckets() const { return {}; }
    /// Returns true if the player has to be warned before leaving the card's hub. `leave` runs once if they agree.
    virtual bool CheckAndShowWarning(bool /*isHeadingHome*/, Callback<> /*leave*/) { return false; }
    /// A card that has one of the player's superstars.
    struct Booking {
        std::string leagueId;
        /// Translated.
        std::string cardName;
        DateTime ends;
    };
    /// None for a superstar who is free.
    virtual std::optional<Booking> FindBooking(const WrestlerPtr&) const { return {}; }
    /// Offers the player to give up a card that he has entered. That frees his line-up.
    virtual void OfferToQuit(std::string_view /*leagueId*/) {}
    /// What a fight for that quest of a card is for.
    virtual std::shared_ptr<MatchKind> MakeMatch(const QuestData&) const { return {}; }

    // The campaign's map shows a card's league.

    struct Standing {
        /// This is also the number of matches won.
        int nextUnlockedQuestIndex = 0;
        DateTime ends;
        Color color;
        /// Those whom the player has locked into the card.
        std::vector<WrestlerPtr> wrestlers = {};
        bool hasPrizes = false;
    };
    /// A card has opponents and rewards of its own. A reward is written like "HardCurrency:5", and may be empty.
    struct Match {
        std::vector<WrestlerPtr> opponents;
        std::string reward;
        /// The best reward of each loot box.
        std::vector<std::string> topLoot;
        /// The ids of the weight tables of the loot boxes, and of those that every win rolls.
        std::vector<std::string> lootTables = {};
        std::vector<std::string> baseTables = {};
    };

    /// It is none for a league without a card.
    virtual std::optional<Standing> GetStanding(std::string_view /*leagueId*/) const { return {}; }
    virtual Match GetMatch(std::string_view /*leagueId*/, std::string_view /*questId*/) const { return {}; }
    virtual void DisplayRewardsScreen(std::string_view /*leagueId*/) {}
    /// Nothing happens unless the player has entered the card and there is nothing left to fight for.
    virtual void DisplayResultsScreen(std::string_view /*leagueId*/) {}

    // The popup that says where an item is found links to the cards that give it.

    struct Prize {
        std::string leagueId;
        /// Both count from 0.
        int tier = 0;
        int questIndex = 0;
        int secondsLeft = 0;
    };
    /// The first wanted prize of each current card. A card that the player has joined is searched in its present tier.
    virtual std::vector<Prize> FindPrizes(const std::function<bool(const RewardEntry&)>& /*isWanted*/) const {
        return {};
    }
    virtual void OpenHub(std::string_view /*leagueId*/) {}
    /// Opens the hub of the prize's card, and there the prize.
    virtual void OpenPrize(const Prize&) {}
};
