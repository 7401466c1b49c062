#include "social/feud/FactionFeudManager.h"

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

TEST_F(FactionFeudManagerTest, ADamagedSaveHidesNoFeud) {
    GRPlayerData::Current().Social.feudSeenFlags = {{"FactionFeudBrawlAnims", "odd"}};
    EXPECT_FALSE(FactionFeudManager::HasSeen(FactionFeudManager::Show::OpponentFound, "brawl"));
}

TEST_F(FactionFeudManagerTest, WhatTheServerLeavesOutStays) {
    MakeSampleFeud(State::Brawling);
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const auto hear = [&](const std::string& state) {
        const YKMessageResponse message{"11240", 0, JsonArray{ParseJsonOrThrow(state)}};
        feuds->SetState(message.Read<FeudStateMessage>());
    };
    const FeudMatchupPtr team = feuds->GetTeam(), rivals = feuds->GetOpponentTeam();
    hear(R"({"war_score": 1200, "personal_war_score": -1, "user_lb": [], "previous_feud_lb": []})");
    EXPECT_EQ(feuds->GetFactionWarScore(), 1200);
    EXPECT_EQ(feuds->GetPlayerWarScore(), 5350);
    EXPECT_EQ(feuds->GetMemberLeaderboard().size(), 2u);
    EXPECT_EQ(feuds->GetLeaderboard().size(), 3u);
    EXPECT_TRUE(feuds->GetTeam() == team && feuds->GetOpponentTeam() == rivals);

    hear(R"({"feud_lb": [{"rank": 1, "name": "Level", "score": 9}, {"rank": 1, "name": "Even", "score": 9}]})");
    EXPECT_EQ(feuds->GetLeaderboard().at(1).rank, 2);

    // The health of an opponent is a share, that of a mate is not. Whoever is named has only the claims that are named.
    const FactionFeudMember& rival = rivals->members.at(0);
    const FactionFeudMember& mate = team->members.at(1);
    const WrestlerPtr opponent = rival.GetWrestlers().at(0), fellow = mate.GetWrestlers().at(0);
    const std::string lineupId = rival.lineups.at(1).id;
    hear(fmt::format(R"({{"brawl_progress": {{
            "claim_data": {{"{0}": {{"{1}": {{"claimed": true, "claimed_by": "2", "claimed_with": "2-1"}}}}}},
            "{0}": {{"{2}": {{"health_pct": 0.5}}}}, "{3}": {{"{4}": {{"health_pct": 7}}}}}}}})",
                     rival.ID, lineupId, opponent->Form->ID, mate.ID, fellow->Form->ID));
    EXPECT_FALSE(feuds->GetClaimedMember());
    EXPECT_EQ(feuds->GetOpponentTeam()->FindLineup(lineupId)->claim->memberId, "2");
    EXPECT_EQ(feuds->GetOpponentTeam()->members.at(1).lineups.back().claim->memberId, mate.ID);
    EXPECT_NEAR(opponent->GetCurrentHP(), opponent->HP() / 2, 1);
    EXPECT_EQ(fellow->GetCurrentHP(), 7);

    // The player was in that faction before.
    hear(R"({"current_team": {"syndicate_id": "other", "members": ["1"]}})");
    EXPECT_EQ(feuds->GetTeam()->factionID, team->factionID);

    hear(R"({"current_team": null, "opponent_team": {}, "pending_team": {}})");
    EXPECT_EQ(feuds->GetState(), State::Active);
    EXPECT_TRUE(feuds->GetPendingTeam());
    hear(R"({"pending_team": null})");
    EXPECT_FALSE(feuds->GetPendingTeam());

    // Whoever cannot be read leaves his place empty.
    hear(R"({"pending_team": {"8": 5}, "opponent_team": {"members": ["9"], "team_data": {"9": [
        {"Characters": [{"ID": "CH_tomorrow"}, 5, {"ID": "CH_phantom"}]}]}}})");
    const std::vector<WrestlerPtr>& places = feuds->GetOpponentTeam()->members.at(0).lineups.at(0).wrestlers;
    EXPECT_TRUE(!places.at(0) && !places.at(1) && places.at(2));

    // Without times there is no feud, which keeps nobody from playing.
    hear(R"({"feud_data": {"FactionWarID": "Feud_Pies"}})");
    EXPECT_EQ(feuds->GetState(), State::Inactive);
}

// Whoever was busy when a feud has ended may come to see the prizes only when the next one runs.
TEST_F(FactionFeudManagerTest, AResultStaysUntilThePlayerHasSeenIt) {
    MakeSampleFeud(State::Inactive);
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    for (const State next : {State::Upcoming, State::Active}) {
        MakeSampleFeud(next);
        EXPECT_TRUE(feuds->HasUnseenResult());
        EXPECT_EQ(feuds->GetLastResult().rank, 2);
    }
    FactionFeudManager::MarkSeen(FactionFeudManager::Show::FeudEnd, feuds->GetLastResult().feud->ID);
    EXPECT_FALSE(feuds->HasUnseenResult());
}

}  // namespace
