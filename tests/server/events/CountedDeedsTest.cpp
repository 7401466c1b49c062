#include "net/protocol/FightRecords.h"
#include "net/protocol/LevelRecords.h"
#include "net/protocol/LevelUpRecords.h"
#include "net/protocol/PromotionRecords.h"
#include "net/protocol/RosterRecords.h"
#include "net/protocol/UpgradeRecords.h"
#include "server/HandlerTest.h"
#include "server/frame/ToldDeeds.h"
#include "server/profile/StoredPlayer.h"
#include "social/factions/protocol/FactionRecords.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

class CountedDeedsTest : public HandlerTest {
protected:
    int GetTalent(const std::string& wrestlerId) {
        int talent = 0;
        AsHandler([&](Call& call) { talent = StoredPlayer::Of(call).RequireWrestler(wrestlerId).Talent(); });
        return talent;
    }

    const ToldDeeds told;
};

TEST_F(CountedDeedsTest, WhatMakesAWrestlerBetterCountsWithTheTalentThatItBrings) {
    for (const char* item : {"SoftCurrency", "Shard_comet", "XP_Small", "Gear_Tape_1", "AbilityUpgrade_Token_01"})
        Give(item, 10'000);
    const int talentBefore = GetTalent("CH_comet");
    Ask(LevelUpWrestlerRequest{"CH_comet", {{"XP_Small", 5}}});
    Ask(EquipGearRequest{"CH_comet", 0});
    Ask(UpgradeMoveRequest{"CH_comet", "Move_comet_1"});
    Ask(EvoWrestlerRequest{"CH_comet"});
    EXPECT_EQ(told["gear"], 1);
    EXPECT_EQ(told["Rarity"], 1);
    EXPECT_GT(told["Talent"], 0);
    EXPECT_EQ(told["Talent"], GetTalent("CH_comet_2") - talentBefore);

    Give("Poster_lobster");
    Ask(RecruitWrestlerRequest{"Poster_lobster"});
    EXPECT_EQ(told["recruit"], 1);
}

TEST_F(CountedDeedsTest, AFightCountsEvenIfItIsLostAndAWinBringsXP) {
    Accept(Post(JoinAllianceRequest{"club_open"}));
    for (const int win : {0, 1}) {
        Ask(StartMatchRequest{.wrestlerIds = {{"CH_comet", {}}}, .questId = "Q_Book_1_A_001"});
        Ask(EndMatchRequest{.matchType = "pve", .questId = "Q_Book_1_A_001", .stars = 3 * win, .win = win});
        EXPECT_EQ(told["battle"], 1 + win);
        EXPECT_EQ(told["win"], win);
        EXPECT_EQ(told["playerXP"] > 0, win == 1);
        EXPECT_EQ(told["factionXP"] > 0, win == 1);
    }
}

TEST_F(CountedDeedsTest, ABoosterCountsWhenItsLevelHasBeenPlayed) {
    constexpr char booster[] = "Consumable_PreMatch_Moves3";
    Give("Level", 4);
    Give(booster, 3);
    const auto start = [&](const char* startId) {
        Ask(StartLevelRequest{.levelId = "Level5", .autoConsumableIds = {booster}, .startId = startId});
    };
    start("withdrawn");
    Ask(EndLevelRequest{.levelId = "Level5", .withdrawnStartId = "withdrawn"});
    start("abandoned");
    EXPECT_EQ(told["item"], 0);
    start("lost");
    EXPECT_EQ(told["item"], 1);
    Ask(EndLevelRequest{.levelId = "Level5"});
    EXPECT_EQ(told["item"], 2);
}

}  // namespace
