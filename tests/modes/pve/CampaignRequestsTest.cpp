#include <gmock/gmock.h>

#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "support/LaunchTest.h"
#include "ui/framework/input/InputLock.h"

namespace {

using CampaignRequestsTest = LaunchTest;

TEST_F(CampaignRequestsTest, SkipsUseUpALimitThatDiamondsBringBackAndARefusalIsTold) {
    Launch();
    AwaitArrival();
    Play("server give Quest_Q_Book_1_B_001 1 \n server give SimTicket 9 \n wait answered");
    const QuestData& boss = *Campaign::FindQuest("Q_Book_1_A_006");
    const auto getPlaysLeft = [&] { return Campaign::Progress().GetLimitedPlayInfo(0, &boss)->remaining; };

    std::vector<int> playsLeftWhenTold;
    const auto onSkipped = [&](const std::vector<RewardEntry>& rewards) {
        EXPECT_EQ(rewards.size(), 3 * 7u);
        playsLeftWhenTold.push_back(getPlaysLeft());
    };
    for (int time = 0; time < 2; ++time) {
        Campaign::SimulateMatch(boss, 3, {PlayerInfoScript::Instance().Get(), onSkipped});
        Play("wait answered \n frames 2 \n wait answered \n frames 2");
    }
    EXPECT_THAT(playsLeftWhenTold, testing::ElementsAre(0));
    Play(R"(tap "text:OK")");

    const int diamonds = GRResourceData::Current().HardCurrency();
    Campaign::RefreshPVELimitByHC(boss, {});
    Play("wait answered \n frames 2 \n wait answered \n wait 1");
    EXPECT_EQ(getPlaysLeft(), 3);
    EXPECT_EQ(GRResourceData::Current().HardCurrency(), diamonds - boss.RefreshCost);
    EXPECT_FALSE(InputLock::IsLocked());
}

}  // namespace
