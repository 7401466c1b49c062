#pragma once

#include "engine/base/Event.h"
#include "modes/fightcards/FightCard.h"
#include "modes/fightcards/IFightCards.h"
#include "net/features/GameFeature.h"

/// Owns the fight cards that are running, enters and leaves them, and answers what the campaign's screens ask.
class FightCardManager : public GameFeature, public IFightCards {
public:
    /// The session has one from the loading of the feature gates on.
    static Ref<FightCardManager> Instance() { return GameFeatureManager::Find<FightCardManager>(); }

    std::string_view GetFeatureId() const override { return "fightcards"; }

    /// In the order of the table.
    const std::vector<FightCardPtr>& GetCards() const;
    /// Null for a league without a card that is running.
    FightCardPtr FindCard(std::string_view leagueId) const;

    /// Spends a free play or tickets. `joined` fails if the server refuses, of which the player has read then.
    void Join(FightCardPtr card, std::vector<std::string> wrestlerIds, bool wasFilledByItself, Completion joined);
    /// Frees the line-up. `left` fails if the server cannot be asked.
    void Exit(FightCardPtr card, Completion left);
    /// Opens the results, from which the player leaves the card.
    static void ShowResults(FightCardPtr card, bool isQuitting);
    /// Asks first. Null is no card to leave.
    static void OfferToQuit(FightCardPtr card);

    // IFightCards
    bool HasCard(std::string_view leagueId) const override { return FindCard(leagueId) != nullptr; }
    const LeagueData* FindLeagueOfCard(std::string_view cardId) const override;
    void RebuildCurrentFightCards() override;
    void OnProgressRead(const BooksRecord& progress) override;
    std::vector<Ref<ModeSelectPVETile>> ShowCardTiles(SceneObject& parent, bool daily) override;
    void RefreshWrestlerListInFightCards() override;
    std::vector<SlotBucket> GetCurrentSlotBuckets() const override;
    bool CheckAndShowWarning(bool isHeadingHome, Callback<> leave) override;
    std::optional<Booking> FindBooking(const WrestlerPtr& wrestler) const override;
    void OfferToQuit(std::string_view leagueId) override { OfferToQuit(FindCard(leagueId)); }
    std::shared_ptr<MatchKind> MakeMatch(const QuestData& quest) const override;
    std::optional<Standing> GetStanding(std::string_view leagueId) const override;
    Match GetMatch(std::string_view leagueId, std::string_view questId) const override;
    void DisplayRewardsScreen(std::string_view leagueId) override;
    void DisplayResultsScreen(std::string_view leagueId) override;
    std::vector<Prize> FindPrizes(const std::function<bool(const RewardEntry&)>& isWanted) const override;
    void OpenHub(std::string_view leagueId) override;
    void OpenPrize(const Prize& prize) override;

private:
    static Routine SendJoin(Ref<FightCardManager> manager, FightCardPtr card, std::vector<std::string> wrestlerIds,
                            bool wasFilledByItself, Completion joined);
    static Routine SendExit(FightCardPtr card, Completion left);
    void Refresh();

    std::vector<FightCardPtr> cards;
};
