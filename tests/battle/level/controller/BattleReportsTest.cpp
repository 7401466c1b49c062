// What a battle tells the server and the analytics, and what it makes of the answers.

#include "battle/board/tables/LevelData.h"
#include "battle/fight/controller/BattleServerController.h"
#include "battle/fight/rules/combat/FightState.h"
#include "battle/level/PracticeBoard.h"
#include "battle/level/controller/LevelReport.h"
#include "battle/level/controller/TrialCharacter.h"
#include "battle/level/screens/LevelRewards.h"
#include "core/params/MiscParams.h"
#include "modes/fightcards/FightCardMatch.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/FightRecords.h"
#include "net/protocol/LevelRecords.h"
#include "net/protocol/RequestForm.h"
#include "social/feud/FeudMatch.h"
#include "support/ItemTables.h"
#include "support/ProfileTest.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::ThrowsMessage;

namespace {

using BattleReportsTest = ProfileTest;

TEST_F(BattleReportsTest, RewardsAreSortedAndOnlyTheHeartOfTheStartIsHidden) {
    const std::vector<std::string> texts{R"({"item_id": "HealthPack", "amount": 1})",
                                         R"({"item_id": "Shard_diva", "amount": 3})",
                                         R"({"item_id": "HealthPack", "amount": 2})",
                                         R"({"item_id": "OfANewerVersion", "amount": 2})",
                                         "[",
                                         R"({"item_id": "Shard_diva", "amount": "many"})",
                                         R"({"item_id": "Shard_diva", "amount": 1})",
                                         R"({"bag_id": "A", "bag_index": 0, "item_id": "XP_Small", "amount": 1})",
                                         R"({"bag_id": "A", "bag_index": 1, "item_id": "Shard_oma", "amount": 1})",
                                         R"({"bag_id": "A", "bag_index": 0, "item_id": "SoftCurrency", "amount": 9})"};
    const LevelRewards rewards = LevelReport::SortRewards({.rewards = texts, .returnsHeart = true});
    EXPECT_THAT(DescribeRewards(rewards.coins), ElementsAre("HealthPack:2"));
    EXPECT_THAT(DescribeRewards(rewards.shards), ElementsAre("Shard_diva:4"));
    ASSERT_EQ(rewards.chests.size(), 2u);
    EXPECT_THAT(DescribeRewards(rewards.chests[0].GetRewardList()), ElementsAre("XP_Small:1", "SoftCurrency:9"));
    EXPECT_THAT(DescribeRewards(LevelReport::SortRewards({.rewards = texts}).coins), ElementsAre("HealthPack:3"));
}

TEST_F(BattleReportsTest, ATrialTakesBackOnlyTheCopyThatItLent) {
    ReceiveRoster({"CH_yeti", "CH_comet"});
    inventory.SetCurrentWrestler("CH_comet");
    const auto bought = std::make_shared<WrestlerItem>("CH_diva");
    TrialCharacter::Lend(*bought->Form, "Offer");
    EXPECT_EQ(inventory.GetCurrentWrestler()->Form, bought->Form);
    inventory.Wrestlers.Add(bought);

    for (int level = 0; level < 2; ++level) TrialCharacter::GiveBack(true);
    EXPECT_EQ(inventory.GetWrestler("CH_diva"), bought);
    EXPECT_EQ(inventory.Wrestlers.size(), 3);
    EXPECT_EQ(account.SelectedWrestlerID, "CH_comet");
    EXPECT_FALSE(TrialCharacter::IsLent());
}

TEST_F(BattleReportsTest, AFightReportsTheDamageOfOwnWrestlersAndWhatItsKindAdds) {
    ReceiveRoster({"CH_comet", "CH_yeti"});
    const auto guest = std::make_shared<WrestlerItem>("CH_yeti");
    const std::array users{guest, inventory.GetWrestler("CH_comet")};
    const std::array opponents{std::make_shared<WrestlerItem>("CH_diva"), std::make_shared<WrestlerItem>("CH_oma")};
    const auto report = [&](std::shared_ptr<MatchKind> kind, OutcomeTrigger trigger) {
        player.StateData.Kind = std::move(kind);
        FightState fight(users, opponents, {.opponentFactors = {0.5f, 1, 1, 1, 1, 1, 1}});
        fight.teams.AllPlayers[1]->HP -= 70;
        fight.teams.AllPlayers[2]->Eliminate();
        fight.SetOutcomeTrigger(trigger);
        return BattleServerController::MakeReport(fight, {.winorlose = true, .starCount = 2, .pinCount = 3});
    };

    const EndMatchRequest feud = report(std::make_shared<FeudMatch>(FeudMatch::Rival{}), OutcomeTrigger::quit);
    EXPECT_EQ(feud.matchType, "ff");
    EXPECT_THAT(feud.wrestlerIds, ElementsAre("CH_comet"));
    EXPECT_THAT(feud.damageList, ElementsAre(70));
    EXPECT_THAT(feud.opponentDamageList, ElementsAre(0, 1));
    EXPECT_EQ(feud.pins, 3);
    EXPECT_EQ(feud.win, -1);

    const QuestData& quest = *Campaign::FindQuest("Q_Book_1_A_002");
    const RequestForm card =
        RequestForm::Of(report(std::make_shared<FightCardMatch>(quest, FightCardPtr()), OutcomeTrigger::match));
    EXPECT_EQ(card.fields.at("match_type"), "pve");
    EXPECT_EQ(card.fields.at("quest_id"), quest.ID);
    EXPECT_EQ(card.fields.at("opponent_damage_list"), "[0.0,1.0]");
    EXPECT_EQ(card.fields.at("pins"), "0");
    EXPECT_EQ(card.fields.at("win"), "1");
    EXPECT_EQ(card.fields.at("four_match"), "0");
    EXPECT_THAT(report(std::make_shared<QuestMatch>(quest), OutcomeTrigger::match).opponentDamageList, IsEmpty());
}

TEST_F(BattleReportsTest, EachStarAndEachTierOfLootGemsOpensALootBox) {
    ReceiveRoster({"CH_comet"});
    const std::array users{inventory.GetWrestler("CH_comet")};
    const std::array opponents{std::make_shared<WrestlerItem>("CH_diva")};
    const auto reportedGems = [&](int stars, int burstGems) {
        FightState fight(users, opponents, {});
        fight.teams.Get(PlayerType::User).lootGemCount = burstGems;
        return BattleServerController::MakeReport(fight, {.winorlose = stars > 0, .starCount = stars})
            .lootGemsDestroyed;
    };
    const int one = MiscParams::OneLootDropReq();
    EXPECT_EQ(reportedGems(1, one - 1), one);
    EXPECT_EQ(reportedGems(1, one), MiscParams::TwoLootDropReq());
    EXPECT_EQ(reportedGems(3, one), MiscParams::ThreeLootDropReq());
    EXPECT_EQ(reportedGems(0, one), 0);
}

TEST_F(BattleReportsTest, AQuestIsClearedByItsLastWaveAndStartsOverWhenItIsSetAgain) {
    GameStateData& battle = player.StateData;
    const BattleQuest quest{.ID = "Q_FTUE_001", .format = {3, {1, 2}}};
    battle.SetActiveQuest(quest);
    EXPECT_FALSE(battle.WaveCleared());
    EXPECT_TRUE(battle.WaveCleared());
    battle.SetActiveQuest(quest);
    EXPECT_FALSE(battle.IsQuestCleared());
    EXPECT_TRUE(battle.IsTagMode(0));
    EXPECT_FALSE(battle.IsTagMode(1));
    EXPECT_TRUE(battle.IsInTutorialQuest(2));
}

TEST_F(BattleReportsTest, APracticeBoardAnswersToItsNumberOrItsNameAndAWrongNameListsThem) {
    for (const char* name : {"3", "tag-teams", "03-tag-teams"}) EXPECT_EQ(PracticeBoard::FindLevel(name).ID, "Level3");
    EXPECT_THAT([] { PracticeBoard::FindLevel("../tag"); },
                ThrowsMessage<std::exception>(HasSubstr("01-opening-bell")));
}

}  // namespace
