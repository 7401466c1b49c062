#include "mail/rules/GRNotification.h"

#include <gtest/gtest.h>

namespace {

std::optional<GRNotification> Parse(std::string_view text) {
    return GRNotification::Parse(ParseJson(text).value().as_object());
}

TEST(GRNotificationTest, ATypeComesOnlyWithAllThatItNeeds) {
    const std::pair<const char*, bool> cases[] = {
        {R"({"notify_id": "GeneralReward"})", true},
        {R"({"notify_id": "GeneralReward", "ts": -1})", false},
        {R"({"notify_id": "GeneralReward", "rewards": "SoftCurrency:100"})", false},
        {R"({"notify_id": "generalreward"})", false},
        {R"({"notify_id": "Unheard"})", false},
        {R"({})", false},
        {R"({"notify_id": "FactionFeudReward"})", false},
        {R"({"notify_id": "FactionFeudReward", "rewards": []})", true},
        {R"({"notify_id": "RBEMilestoneReward"})", false},
        {R"({"notify_id": "LeaderboardReward", "tourney": "T", "league": "L"})", true},
        {R"({"notify_id": "LeaderboardReward", "id": 7, "tourney": 12, "league": 3})", true},
        {R"({"notify_id": "LeagueChange", "tourney": "T", "league": "L"})", false},
        {R"({"notify_id": "NewTournament", "tourney": "T", "season": "S", "quest": "Q", "start": "soon", "end": "later"})",
         false},
    };
    for (const auto& [text, isGood] : cases) EXPECT_EQ(Parse(text).has_value(), isGood) << text;
}

TEST(GRNotificationTest, WhatTheServerWritesReadsTheSame) {
    const DateTime start = std::chrono::sys_days(std::chrono::year(2030) / 3 / 7) + std::chrono::hours(9);
    const GRNotification sent{.notifyType = NotifyType::NewTournament,
                              .id = "7",
                              .ts = 1'900'000'000'000,
                              .rewards = {"SoftCurrency:100"},
                              .tournamentId = "T",
                              .seasonId = "S",
                              .questId = "Q",
                              .isNewSeason = true,
                              .start = start,
                              .end = start + std::chrono::hours(48)};
    const GRNotification read = GRNotification::Parse(sent.ToJson()).value();
    EXPECT_EQ(read.ToJson(), sent.ToJson());
    EXPECT_EQ(read.start, start);
    EXPECT_EQ(read.GetCategory(), GRNotifyCategory::Announcement);
}

}  // namespace
