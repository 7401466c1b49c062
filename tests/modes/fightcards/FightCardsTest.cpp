#include "core/gates/FeatureGateData.h"
#include "core/language/Language.h"
#include "modes/fightcards/FightCardManager.h"
#include "modes/fightcards/tables/FightCardRewardsData.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/CampaignRecords.h"
#include "support/ProfileTest.h"
#include "tutorial/PopupTipsController.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;

constexpr char lunch[] = "League_Lunch";

/// The clock stands on a Sunday evening, so both cards of the demo are running.
class FightCardsTest : public ProfileTest {
protected:
    FightCardsTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"class": "BoostController", "children": [
            {"use": "audio/Sound"}, {"use": "ui/services"}, {"class": "FightCardManager"}]})");
        ReceiveRoster({"CH_comet", "CH_diva", "CH_oma", "CH_chef"});
        cards = FightCardManager::Instance();
        cards->RebuildCurrentFightCards();
        card = cards->FindCard(lunch);
    }

    WrestlerPtr Get(std::string_view key) const { return inventory.GetWrestler(fmt::format("CH_{}", key)); }
    const LeagueData::QuestList& GetMatches() const { return card->data.League->GetQuests(0); }

    /// Does what the server's reply to a join, and every later progress, would.
    void ReceiveProgress(std::vector<std::string> lineup, std::map<std::string, QuestProgressRecord> matches = {}) {
        for (const WrestlerPtr& one : inventory.GetWrestlers())
            one->InFightCard = std::ranges::count(lineup, one->Form->ID) > 0;
        PVEProgressRecord progress;
        LeagueProgressRecord& league = progress.current.books["Default"].difficulties["normal"].leagues[lunch];
        league = {.quests = std::move(matches), .characterIds = lineup, .totalTalent = 1600, .usedFreePlays = 1};
        Campaign::Progress().DeserializePVEProgress(progress);
    }

    Ref<FightCardManager> cards;
    FightCardPtr card;
};

TEST_F(FightCardsTest, ACardFollowsTheProgressThatTheServerTells) {
    EXPECT_FALSE(card->IsJoined());
    EXPECT_TRUE(card->HasFreePlay());
    ReceiveProgress({"CH_comet", "", "CH_oma", "", ""},
                    {{GetMatches()[0]->ID, {.stars = 1}}, {GetMatches()[1]->ID, {.opponentDamage = {0.25f}}}});
    EXPECT_THAT(card->GetMembers(), ElementsAre(Get("comet"), Get("oma")));
    EXPECT_EQ(card->GetNextMatch(), 1);
    EXPECT_FALSE(card->HasFreePlay());
    const WrestlerPtr hurt = card->GetOpponents(*GetMatches()[1]).at(0);
    EXPECT_NEAR(hurt->GetCurrentHP(), hurt->HP() / 4.0, 2);
    EXPECT_EQ(card->GetOpponents(*GetMatches()[2]).at(0)->GetCurrentHP(),
              card->GetOpponents(*GetMatches()[2])[0]->HP());

    EXPECT_EQ(card->GetLockedTalent(), 1600);
    Campaign::Progress().FindLeague(0, card->data.League)->totalTalent = 0;
    cards->RefreshWrestlerListInFightCards();
    EXPECT_EQ(card->GetLockedTalent(), Get("comet")->Talent() + Get("oma")->Talent()) << "The server has not told it.";

    for (const char* key : {"comet", "oma"}) Get(key)->health.SetShown(0, Get(key)->GetHealthRules());
    EXPECT_FALSE(card->CanGoOn());

    // The server has freed them, but the progress is older than that.
    Get("comet")->InFightCard = false;
    cards->RefreshWrestlerListInFightCards();
    EXPECT_FALSE(card->IsJoined());
}

TEST_F(FightCardsTest, TheNextRunIsAnotherCardAndTheLineupOfTheLastIsFree) {
    ReceiveProgress({"CH_comet", "CH_diva", "CH_oma", "", ""}, {{GetMatches()[0]->ID, {.stars = 1}}});
    cards->RebuildCurrentFightCards();
    EXPECT_EQ(cards->FindCard(lunch), card);

    now += card->GetTimeRemaining();
    cards->RebuildCurrentFightCards();
    const FightCardPtr next = cards->FindCard(lunch);
    ASSERT_NE(next, card);
    EXPECT_FALSE(next->IsJoined());
    EXPECT_FALSE(Get("comet")->InFightCard);
    card->RecordPlayerVictory(*GetMatches()[1]);
    card->Refresh();
    EXPECT_EQ(card->GetNextMatch(), 2) << "its results can still be shown";
}

TEST_F(FightCardsTest, TheDailyCardAlwaysRunsAndTheOtherOnlyAtTheWeekend) {
    using std::chrono::days;
    for (int hour = 0; hour < 7 * 24; ++hour, now += 3600) {
        cards->RebuildCurrentFightCards();
        const DateTime time = QZUtils::ServerTimeUtc();
        const DateTime today = std::chrono::floor<days>(time);
        const std::chrono::weekday day(std::chrono::floor<days>(time));
        SCOPED_TRACE(QZUtils::ToIsoText(time));
        const FightCardPtr daily = cards->FindCard(lunch);
        ASSERT_TRUE(daily);
        EXPECT_EQ(QZUtils::EpochToDateTime(daily->ends), today + days(1));

        // From Thursday at 18:00 to Monday at 6:00.
        const auto hours = day.iso_encoding() * 24 + std::chrono::floor<std::chrono::hours>(time - today).count();
        EXPECT_EQ(cards->HasCard("League_Laundry"), hours >= 4 * 24 + 18 || hours < 24 + 6);
    }
}

TEST_F(FightCardsTest, AWantedPrizeIsFoundInTheFirstTierOrInThatOfTheLineup) {
    const auto isPremium = [](const RewardEntry& reward) { return reward.GetItemID() == "BagToken_Premium"; };
    const auto find = [&] {
        std::vector<std::string> found;
        for (const auto& prize : cards->FindPrizes(isPremium))
            found.push_back(fmt::format("{} {} {}", prize.leagueId, prize.tier, prize.questIndex));
        return found;
    };
    EXPECT_THAT(find(), ElementsAre("League_Lunch 3 4", "League_Laundry 3 4"));
    ReceiveProgress({"CH_comet", "CH_diva", "CH_oma", "", ""});
    EXPECT_THAT(find(), ElementsAre("League_Laundry 3 4"));
}

TEST_F(FightCardsTest, ATierPromisesNoMorePrizesThanTheCardHasMatches) {
    FightCardRewardsData tier;
    tier.Items.assign(GetMatches().size() + 1, RewardEntry("SoftCurrency:5"));
    EXPECT_EQ(card->data.GetPrizes(tier).size(), GetMatches().size());
}

TEST_F(FightCardsTest, ACardOfOneWeekdayEndsWithThatDay) {
    FightCardData laundry = cards->FindCard("League_Laundry")->data;
    EXPECT_GT(laundry.GetEnd(), card->ends);
    laundry.DayActive = std::chrono::Sunday;
    EXPECT_EQ(laundry.GetEnd(), card->ends) << "The daily card ends at midnight.";
}

TEST_F(FightCardsTest, OfSeveralCardsOfALeagueTheOneThatRunsTodayCounts) {
    FightCardDataManager& table = FightCardDataManager::Instance();
    table.LoadText(R"([{"FightCardID": "Monday", "LeagueID": "League_Lunch", "StartTime": "monday"},
                       {"FightCardID": "Sunday", "LeagueID": "League_Lunch", "StartTime": "sunday"}])");
    EXPECT_EQ(table.FindByLeagueID(lunch)->ID, "Sunday");
    now += 24 * 60 * 60;
    EXPECT_EQ(table.FindByLeagueID(lunch)->ID, "Monday");
}

TEST_F(FightCardsTest, TheHubAsksBeforeALineupIsLostAndOnlyThen) {
    PopupTipsController::ViewPopupTip("FightCardRules");
    cards->OpenHub(lunch);
    Play("wait reachable AutoFill");
    int left = 0;
    const Callback<> leave(&*cards, [&] { ++left; });
    EXPECT_FALSE(cards->CheckAndShowWarning(false, leave));

    Play("tap AutoFill \n wait text headCountText contains Ready \n wait 0.5");
    EXPECT_TRUE(cards->CheckAndShowWarning(false, leave));
    Play("tap Modal/text:No \n wait gone Modal/text:No");
    EXPECT_EQ(left, 0);
    EXPECT_TRUE(cards->CheckAndShowWarning(false, leave));
    Play("tap Modal/text:Leave \n wait gone Modal/text:Leave");
    EXPECT_EQ(left, 1);
    EXPECT_FALSE(cards->CheckAndShowWarning(false, leave));
}

TEST_F(FightCardsTest, WhoeverIsHurtIsHealedOnThePageBeforeTheTeamEnters) {
    PopupTipsController::ViewPopupTip("FightCardRules");
    Give("HealthPack", 1);
    Get("oma")->SetCurrentHP(1);
    cards->OpenHub(lunch);
    Play("wait reachable Heal \n expect gone Join");
    Play("expect text Heal 1 \n expect text heartCountText contains \"You have 1\"");
    Get("oma")->RestoreFullHealth();
    inventory.onWrestlerUpdated.Raise(Get("oma"));
    Play("wait reachable Join \n expect gone Heal");
}

TEST_F(FightCardsTest, ACardThatHasGotMorePlacesSinceThePlayerEnteredGoesOn) {
    PopupTipsController::ViewPopupTip("FightCardRules");
    ReceiveProgress({"CH_comet"});
    cards->OpenHub(lunch);
    Play("wait reachable Continue \n expect text headCountText contains won");
    GameStateData::Current().CurrentActiveQuest = GetMatches()[0]->ToBattleQuest();
    EXPECT_THAT(cards->GetCurrentSlotBuckets().back().places, ElementsAre(nullptr));
}

TEST_F(FightCardsTest, TheOtherHubOffersTheEntryOnceThereAreEnoughWrestlers) {
    FeatureGateDataManager::Instance().LoadText(R"([{"id": "fightcardhub_alt", "a": true}])");
    PopupTipsController::ViewPopupTip("FightCardRules");
    for (const char* key : {"comet", "diva"}) Get(key)->InFactionFeud = true;
    cards->OpenHub(lunch);
    Play("wait reachable AutoFill \n expect text headCountText contains missing \n expect gone Join");
    for (const char* key : {"comet", "diva"}) Get(key)->InFactionFeud = false;
    Play("tap AutoFill \n wait text headCountText contains Ready \n expect text Join contains \"1× free\"");
}

}  // namespace
