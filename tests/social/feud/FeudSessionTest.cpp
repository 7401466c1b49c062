#include <gmock/gmock.h>

#include "profile/inventory/GRResourceData.h"
#include "social/factions/protocol/FactionRecords.h"
#include "social/feud/FactionFeudManager.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"
#include "ui/framework/input/InputLock.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using State = FactionFeudManager::State;

/// The running game at its front end, in a faction of the cast.
class FeudSessionTest : public LaunchTest {
protected:
    FeudSessionTest() {
        Launch();
        AwaitArrival();
        Play("server give CH_diva 1 \n server give CH_yeti 1 \n wait answered");
        Send(JoinAllianceRequest{"club_open"});
    }
    ~FeudSessionTest() override { EXPECT_THAT(log.errors, IsEmpty()); }

    template <class Request>
    void Send(const Request& request) {
        MakeOp(request)->Execute();
        Play("wait answered");
    }

    LogCapture log;
};

// He asks for nothing but to join: all else the server tells by itself.
TEST_F(FeudSessionTest, TheServerLeadsThroughAWholeFeud) {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const GRResourceData& inventory = GRResourceData::Current();
    const std::vector<WrestlerPtr> owned(inventory.Wrestlers.begin(), inventory.Wrestlers.end());
    ASSERT_GE(owned.size(), 3u);
    std::vector<WrestlerPtr> places(owned.begin(), owned.begin() + 3);
    feuds->SaveRoster(places, {});
    Play("wait answered");
    EXPECT_EQ(feuds->GetPlayerRoster().GetWrestlers(), places);
    std::vector<int> healths;
    for (const WrestlerPtr& wrestler : owned) healths.push_back(wrestler->GetCurrentHP());

    while (feuds->GetState() != State::Upcoming) Play("server clock 10 seconds \n wait answered \n frames 2");
    std::vector<State> states{State::Upcoming};
    while (states.back() != State::Inactive && states.size() < 20) {
        Play("server clock 4 seconds \n wait answered \n frames 2");
        if (feuds->GetState() != states.back()) states.push_back(feuds->GetState());
        if (states == std::vector{State::Upcoming, State::Active} && !feuds->IsPlayerTeamSet())
            Send(JoinFeudTeamRequest());
    }
    EXPECT_THAT(states, ElementsAre(State::Upcoming, State::Active, State::Searching, State::Brawling, State::Active,
                                    State::Inactive));
    EXPECT_NE(feuds->GetPreviousTeam(), nullptr);
    EXPECT_GT(feuds->GetMyFactionRank(), 0);
    for (size_t i = 0; i < owned.size(); ++i) {
        EXPECT_EQ(owned[i]->GetCurrentHP(), healths[i]);
        EXPECT_FALSE(owned[i]->InFactionFeud);
    }
    EXPECT_FALSE(InputLock::IsLocked());
}

}  // namespace
