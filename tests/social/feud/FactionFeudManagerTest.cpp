#include "social/feud/FactionFeudManager.h"

#include "core/time/ServerClock.h"
#include "profile/inventory/GRResourceData.h"
#include "social/feud/SampleFeud.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/ProfileTest.h"

namespace {

using State = FactionFeudManager::State;

class FactionFeudManagerTest : public ProfileTest {
protected:
    FactionFeudManagerTest() { Build(R"({"use": "ui/services"})"); }

    static std::vector<JsonObject> GetRecords() {
        std::vector<JsonObject> records;
        for (const WrestlerPtr& wrestler : GRResourceData::Current().Wrestlers)
            records.push_back(wrestler->SaveToDict());
        return records;
    }
};

// Whatever the teams look like, the player's own superstars keep their health and experience; they are only booked.
TEST_F(FactionFeudManagerTest, TheStateFollowsFromTheTeamsAndTheClock) {
    ReceiveRoster({"CH_mothwing", "CH_lobster", "CH_phantom"});
    const std::vector<JsonObject> before = GetRecords();
    const struct {
        State state;
        bool isBooked;
    } cases[] = {{State::Upcoming, false}, {State::Active, false},   {State::Searching, true},
                 {State::Brawling, true},  {State::Inactive, false}, {State::Upcoming, false}};
    for (const auto& [state, isBooked] : cases) {
        SCOPED_TRACE(static_cast<int>(state));
        MakeSampleFeud(state);
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        EXPECT_EQ(feuds->GetState(), state);
        EXPECT_EQ(feuds->IsPlayerTeamSet(), isBooked);
        const std::vector<WrestlerPtr> entered = feuds->GetPlayerRoster().GetWrestlers();
        EXPECT_FALSE(entered.empty());
        for (const WrestlerPtr& wrestler : entered) EXPECT_EQ(wrestler->InFactionFeud, isBooked);
    }
    EXPECT_EQ(GetRecords(), before);
}

}  // namespace
