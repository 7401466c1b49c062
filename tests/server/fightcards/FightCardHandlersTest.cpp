/*
 * Plays a fight card through the server's requests: a join locks a lineup in, matches are started
 * and ended or simulated, and an exit or the end of the card lets the wrestlers go. The outcome is
 * read from two sides, the stored player through AsHandler and the progress that a client is told
 * through GetCard. The tests share the clock `now`, which they move by hand, and a join has to
 * come before a match can start.
 */
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/FightCardRecords.h"
#include "net/protocol/FightRecords.h"
#include "net/protocol/HealingRecords.h"
#include "net/protocol/PromotionRecords.h"
#include "net/protocol/UpgradeRecords.h"
#include "server/HandlerTest.h"
#include "server/profile/StoredPlayer.h"
#include "server/pve/PlayerCampaign.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using Ids = std::vector<std::string>;

constexpr char lunch[] = "Card_Lunch";
constexpr char firstMatch[] = "Q_Lunch_001";
constexpr char secondMatch[] = "Q_Lunch_002";
constexpr char ticket[] = "FightCardGenericTicket";

/// The daily card has five places, of which the third asks for a homebody. The clock stands at noon on a Monday.
class FightCardHandlersTest : public HandlerTest {
protected:
    FightCardHandlersTest() {
        // A form is added only if the player has nobody of its group yet, so no group is there
        // twice. CH_robot is owned but missing from Join's usual lineup, which gives the tests an
        // outsider.
        for (const char* id : {"CH_comet", "CH_diva", "CH_yeti", "CH_robot"}) {
            AsHandler([id](Call& call) {
                StoredPlayer& owner = StoredPlayer::Of(call);
                const WrestlerData& form = *WrestlerDataManager::Instance().GetData(id);
                if (!owner.FindWrestlerOfGroup(form.SSGroupID)) owner.AddWrestler(form);
            });
        }
    }

    // A lineup names all five places in order, with an empty string for a place left free.
    static JoinFightCardRequest Join(Ids lineup = {"CH_comet", "CH_diva", "CH_yeti", "", ""}) {
        return {.fightCardId = lunch, .characterIds = std::move(lineup)};
    }
    static StartMatchRequest Start(std::string questId, std::string wrestlerId = "CH_comet") {
        return {.wrestlerIds = {{wrestlerId, {}}}, .questId = std::move(questId)};
    }
    static EndMatchRequest End(std::string questId, int win, std::vector<float> opponents = {}) {
        return {
            .matchType = "pve", .questId = std::move(questId), .stars = 3, .win = win, .opponentDamageList = opponents};
    }

    // Reads the purse without asking about the campaign, so a test that waits for a refill sends
    // GetPVEProgressRequest first.
    int GetTickets() {
        int amount = 0;
        AsHandler([&](Call& call) { amount = StoredPlayer::Of(call).GetCurrencyAmount(ticket); });
        return amount;
    }
    /// The ids of all who are marked as locked into a card.
    Ids GetLocked() {
        Ids locked;
        AsHandler([&](Call& call) {
            for (const WrestlerPtr& one : StoredPlayer::Of(call).GetWrestlers()) {
                if (one->InFightCard) locked.push_back(one->Form->ID);
            }
        });
        // ElementsAre compares in order, so sorting frees the tests from the order in which the
        // wrestlers are stored.
        std::ranges::sort(locked);
        return locked;
    }
    // Returns a copy out of one reply, so it has to be called again after whatever may have
    // changed the card.
    LeagueProgressRecord GetCard() {
        return Ask(GetPVEProgressRequest())
            .progress->current.books["Default"]
            .difficulties["normal"]
            .leagues["League_Lunch"];
    }
};

TEST_F(FightCardHandlersTest, AJoinLocksTheLineupInForAFreePlayAndThenForATicket) {
    Ask(GetPVEProgressRequest());
    const int tickets = GetTickets();
    const auto joined = Ask(Join());
    EXPECT_EQ(joined.wrestlers.size(), 3u);
    EXPECT_THAT(GetLocked(), ElementsAre("CH_comet", "CH_diva", "CH_yeti"));
    EXPECT_EQ(GetTickets(), tickets);
    EXPECT_EQ(Post(Join()).GetErrorCode(), ErrorCode::NotNow);

    Restart();
    const LeagueProgressRecord card = GetCard();
    EXPECT_EQ(card.transactionId, joined.transactionId);
    EXPECT_EQ(card.usedFreePlays, 1);
    EXPECT_THAT(card.characterIds, ElementsAre("CH_comet", "CH_diva", "CH_yeti", "", ""));
    EXPECT_GT(card.totalTalent, 0);

    EXPECT_EQ(Ask(ExitFightCardRequest{lunch}).wrestlers.size(), 3u);
    EXPECT_THAT(GetLocked(), ElementsAre());
    // An exit does not give the free play back, which is why the next join costs a ticket.
    EXPECT_EQ(GetCard().usedFreePlays, 1);
    // A second exit is no error; it just has nobody left to release.
    EXPECT_TRUE(Ask(ExitFightCardRequest{lunch}).wrestlers.empty());
    EXPECT_NE(Ask(Join()).transactionId, joined.transactionId);
    EXPECT_EQ(GetTickets(), tickets - 1);
}

TEST_F(FightCardHandlersTest, OnlyALineupThatTheCardAdmitsCanJoin) {
    // In turn: three places instead of five, an empty third place, the same wrestler twice,
    // CH_diva in the place that asks for a homebody, and somebody the player does not own.
    const std::pair<Ids, int> cases[] = {
        {{"CH_comet", "CH_diva", "CH_yeti"}, ErrorCode::BadRequest},
        {{"CH_comet", "CH_diva", "", "", ""}, ErrorCode::BadRequest},
        {{"CH_comet", "CH_comet", "CH_yeti", "", ""}, ErrorCode::BadRequest},
        {{"CH_comet", "CH_yeti", "CH_diva", "", ""}, ErrorCode::BadRequest},
        {{"CH_comet", "CH_owl", "CH_yeti", "", ""}, ErrorCode::NotOwned},
    };
    for (const auto& [lineup, code] : cases) EXPECT_EQ(Post(Join(lineup)).GetErrorCode(), code) << lineup[1];
    // The usual lineup would be admitted, so the refusal below comes from the damage to CH_comet
    // alone.
    Give("Damage_CH_comet", 100000);
    EXPECT_EQ(Post(Join()).GetErrorCode(), ErrorCode::BadRequest);
    EXPECT_EQ(Post(JoinFightCardRequest{"Card_Laundry"}).GetErrorCode(), ErrorCode::NotNow);
    // None of the refusals may leave a lock behind or use up the free play.
    EXPECT_THAT(GetLocked(), ElementsAre());
    EXPECT_FALSE(GetCard().usedFreePlays > 0);
}

TEST_F(FightCardHandlersTest, AMatchIsFoughtByTheLineupAndPaysItsPrizeOnce) {
    EXPECT_EQ(Post(Start(firstMatch)).GetErrorCode(), ErrorCode::QuestLocked);
    Ask(Join());
    // Owning a wrestler is not enough: CH_robot is not in the lineup that joined.
    EXPECT_EQ(Post(Start(firstMatch, "CH_robot")).GetErrorCode(), ErrorCode::BadRequest);
    EXPECT_EQ(Post(Start(secondMatch)).GetErrorCode(), ErrorCode::QuestLocked);
    Ask(Start(firstMatch));
    const JsonArray list = Ask(End(firstMatch, 1)).results.at(0).as_array();
    EXPECT_EQ(list.size(), 2u + 3 + 2) << "two rolls, three boxes, XP and the prize";
    EXPECT_EQ(WriteJson(list.back()).find("SoftCurrency") != std::string::npos, true);
    EXPECT_EQ(GetCard().quests[firstMatch].winnerIds.size(), 1u) << "The prizes' track shows whom he has beaten.";

    // With tickets in hand, the refusals can only come from the match having been won already in
    // this run.
    Give("SimTicket", 5);
    EXPECT_EQ(Post(Start(firstMatch)).GetErrorCode(), ErrorCode::LimitReached);
    EXPECT_EQ(Post(SimulateMatchRequest{.questId = firstMatch}).GetErrorCode(), ErrorCode::LimitReached);
    // The second run may skip what the first has won with all stars, once.
    Ask(ExitFightCardRequest{lunch});
    Ask(Join());
    // Two skips are more than the one win allows. The refusal uses nothing up, since the single
    // skip after it still works.
    EXPECT_EQ(Post(SimulateMatchRequest{.questId = firstMatch, .matchCount = 2}).GetErrorCode(),
              ErrorCode::LimitReached);
    EXPECT_EQ(Ask(SimulateMatchRequest{.questId = firstMatch}).rewards.size(), 1u);
    EXPECT_EQ(Post(SimulateMatchRequest{.questId = firstMatch}).GetErrorCode(), ErrorCode::LimitReached);
    // A skipped match counts as won, so the next one opens.
    EXPECT_EQ(Post(Start(secondMatch)).GetErrorCode(), 0);
}

TEST_F(FightCardHandlersTest, OpponentsKeepTheirWoundsFromOneAttemptToTheNext) {
    Ask(Join());
    // Pairs of what the client reports and what the card keeps. The kept value can only fall, and
    // not below 0.01: after 0.6, a report of 0.9 leaves 0.6, and a report of 0 gives 0.01.
    const std::pair<float, float> attempts[] = {{0.6f, 0.6f}, {0.9f, 0.6f}, {0, 0.01f}};
    for (const auto& [reported, kept] : attempts) {
        Ask(Start(firstMatch));
        // Two figures are sent but one is kept, so a surplus figure must be dropped.
        Ask(End(firstMatch, 0, {reported, 0.1f}));
        EXPECT_THAT(GetCard().quests[firstMatch].opponentDamage, ElementsAre(testing::FloatEq(kept)));
    }
    Ask(ExitFightCardRequest{lunch});
    Ask(Join());
    EXPECT_TRUE(GetCard().quests[firstMatch].opponentDamage.empty());
}

TEST_F(FightCardHandlersTest, WhoeverIsLockedInIsNeitherHealedNorPromotedUntilTheCardHasEnded) {
    Ask(Join());
    // Wounds, packs and shards are given so that the lock is what stands in the way, not a lack of
    // means.
    Give("Damage_CH_comet", 500);
    Give("HealthPack", 20);
    Give("Shard_comet", 500);
    const WrestlersHealedMessage nobody;
    EXPECT_EQ(Post(HealWrestlerRequest{"CH_comet"}).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(Post(HealWrestlerMaxRequest{"CH_comet"}).GetErrorCode(), ErrorCode::NotNow);
    // One locked wrestler is enough to refuse the whole list, although CH_robot is free.
    EXPECT_EQ(Post(HealWrestlerListMaxRequest{{"CH_robot", "CH_comet"}}).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(Post(EvoWrestlerRequest{.characterId = "CH_comet"}).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(Post(SetSkinRequest{.wrestlerId = "CH_comet"}).GetErrorCode(), ErrorCode::NotNow);

    // Nothing has asked about the campaign since the card ended at midnight.
    now += 12h;
    Restart();
    // The heal is the first request after midnight, so it has to notice by itself that the card is
    // over and release the lineup.
    EXPECT_EQ(Post(HealWrestlerMaxRequest{"CH_comet"}).GetErrorCode(), 0);
    EXPECT_THAT(GetLocked(), ElementsAre());
    EXPECT_FALSE(GetCard().transactionId);
    Ask(Join());
    // The count is 1 and not 2, because the new day's card starts with its free play unused.
    EXPECT_EQ(GetCard().usedFreePlays, 1);
}

TEST_F(FightCardHandlersTest, AMatchThatOutlastsItsCardStillPaysAndTheNextCardStartsAnew) {
    Ask(Join());
    Ask(Start(firstMatch));
    now += 12h;
    // The match was started before midnight and ends at midnight. It pays the same seven entries
    // as one that ends in time, but leaves no trace in the new card, so the second match stays
    // locked.
    EXPECT_EQ(Ask(End(firstMatch, 1)).results.at(0).as_array().size(), 2u + 3 + 2);
    EXPECT_THAT(GetLocked(), ElementsAre());
    EXPECT_TRUE(GetCard().quests.empty());
    EXPECT_EQ(Post(Start(secondMatch)).GetErrorCode(), ErrorCode::QuestLocked);
}

TEST_F(FightCardHandlersTest, TicketsAreRefilledOnSundayAndNoneAreTakenAway) {
    AsHandler([](Call& call) { PlayerCampaign::Of(call); });
    const int full = GetTickets();
    ASSERT_EQ(full, 5);
    Give(std::string("Spend_") + ticket, 3);
    // From Monday noon this leads to Saturday, 23:00, an hour before the refill. The three spent
    // tickets are still missing then: 5 - 3 = 2.
    now += std::chrono::days(5) + 11h;
    Ask(GetPVEProgressRequest());
    EXPECT_EQ(GetTickets(), full - 3);
    now += 1h;
    Ask(GetPVEProgressRequest());
    EXPECT_EQ(GetTickets(), full);
    // The refill fills up to five and does not cut down to it: 5 + 4 = 9 tickets are still 9 a
    // week later.
    Give(ticket, 4);
    now += std::chrono::days(7);
    Ask(GetPVEProgressRequest());
    EXPECT_EQ(GetTickets(), full + 4);
}

TEST_F(FightCardHandlersTest, AClockThatWasAheadKeepsNeitherTheTeamNorTheTickets) {
    AsHandler([](Call& call) { PlayerCampaign::Of(call); });
    const int full = GetTickets();
    now += std::chrono::days(28);
    Ask(Join());
    Give(std::string("Spend_") + ticket, 3);
    // Back from four weeks ahead, where a lineup was locked in and 3 of 5 tickets were spent.
    // State from a future date must not hold the player up until that date comes, so the locks go
    // and the tickets are full again.
    now -= std::chrono::days(28);
    Ask(GetPVEProgressRequest());
    EXPECT_THAT(GetLocked(), ElementsAre());
    EXPECT_EQ(GetTickets(), full);
}

}  // namespace
