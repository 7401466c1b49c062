#pragma once

#include "core/tables/DataManager.h"
#include "core/time/DateTime.h"
#include "engine/base/Color.h"
#include "modes/fightcards/rules/TalentCurve.h"

class FightCardLootData;
class FightCardRewardsData;
class FightCardSlotTemplateData;
class LeagueData;
class RewardEntry;

/// One fight card: a league of matches that the player enters with a line-up of his own. The league says when it runs.
class FightCardData : public LoadableData {
public:
    const LeagueData* League = nullptr;

    /// The card's emblem.
    std::string BattleHubImageOTA;
    /// The picture at the edge of its tile and its hub, and the one that fills the tile. Both may be empty.
    std::string CardHubImageOTA;
    std::string BattleHubTileArt;
    // The first two colour what lies behind, and the others the trim.
    Color PrimaryColor_1, PrimaryColor_2, SecondaryColor_1, SecondaryColor_2;

    /// The tickets that a join costs once the free plays are used up.
    int TicketCost = 0;
    int FreePlays = 0;
    /// At least 1, whatever the table says.
    int MinSuperstarsRequired = 1;
    std::vector<const FightCardSlotTemplateData*> Slots;
    /// One for each tier, in order.
    std::vector<const FightCardRewardsData*> Rewards;
    /// Null for a card whose matches pay only their prizes.
    const FightCardLootData* LootTable = nullptr;

    /// The table after which the opponents are built, and the talent that each of them gets.
    std::string BotConstructID;
    TalentCurve Curve;

    std::string EventCarouselID;
    /// A card that runs only on one day of the week.
    std::optional<std::chrono::weekday> DayActive;

    void Populate(const JsonObject& row) override;

    bool CheckAvailability() const;
    /// When the present run ends, in Unix seconds: with the league's window, or with the card's own day.
    int64_t GetEnd() const;
    /// Those that can be won: a tier may name more than the league has matches.
    std::span<const RewardEntry> GetPrizes(const FightCardRewardsData& tier) const;
    /// The tier for a line-up's talent, which is the first for a talent outside all ranges. Null without any.
    const FightCardRewardsData* FindTier(int talent) const;
};

class FightCardDataManager : public DataManager<FightCardDataManager, FightCardData> {
public:
    FightCardDataManager();

    /// Several cards may share a league, each on a day of its own. This gives the one that is running, or else the
    /// first; null for a league without a card.
    const FightCardData* FindByLeagueID(std::string_view leagueID) const;
};
