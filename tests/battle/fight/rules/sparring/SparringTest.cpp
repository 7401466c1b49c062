/*
 * Plays whole computer-controlled fights from seeded random setups and judges what comes out of
 * them. The fixture turns a seed into a setup, and each finished fight is poured into a Season,
 * whose totals the tests compare with limits. PlayAudited puts an Auditor on the fight as its
 * stage, while Play leaves the stage out and is used where only the statistics count. Equal seeds
 * and options are meant to give equal fights, which is what lets a shown fight be compared with an
 * unseen one.
 */
#include "battle/fight/rules/sparring/Sparring.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

#include <fstream>

#include "battle/fight/rules/Auditor.h"
#include "battle/fight/rules/sparring/AIvsAILog.h"
#include "battle/fight/rules/sparring/AIvsAISettings.h"
#include "core/util/Strings.h"
#include "support/DemoTables.h"
#include "support/FightFixture.h"

namespace {

using enum PlayerType;

/// Wins and fights, of one wrestler or one side.
struct Score {
    int wins = 0;
    int fights = 0;

    // A bool adds 0 or 1, so a lost fight still raises the number of fights.
    void Add(bool hasWon) {
        wins += hasWon;
        ++fights;
    }
    // Needs at least one fight, because 0 of 0 gives NaN. The floating 100. keeps the division
    // from being cut to whole numbers: 1 win in 3 gives 33.3.
    double GetPercent() const { return 100. * wins / fights; }
};

/// What many fights of one kind have come to.
struct Season {
    std::map<std::string, Score> byWrestler;
    Score ofUsers;
    /// How many fights took that many turns a side.
    std::map<int, int> lengths;
    std::map<std::string, int> moveUses;
    int turns = 0, pins = 0, kickOuts = 0, holds = 0, escapes = 0;

    // Reads the fight's log, so the setup must have had logging enabled. Any end other than a win
    // counts as a loss for the users.
    void Add(const FightDirector& fight) {
        const bool haveUsersWon = fight.GetState().gameEndType == GameEndType::win;
        ofUsers.Add(haveUsersWon);
        int length = 0;
        for (const AIvsAIWrestlerStats& stats : fight.GetLog()->wrestlerStats) {
            // The second piece of the ID is the key, so "CH_comet" is counted under "comet". The
            // comparison also gives opponents their wins: when the users have lost, false == false
            // scores a win for an opponent. A figure that fights on both sides gets a win and a
            // loss from the same fight.
            byWrestler[std::string(Split(stats.ID, '_').at(1))].Add(haveUsersWon == (stats.side == User));
            // The turns of the busiest wrestler stand for the length of the whole fight.
            length = std::max(length, stats.turnCount);
            pins += stats.pinnedCount;
            kickOuts += stats.pinnedKickoutCount;
            holds += stats.submissionCount;
            escapes += stats.submissionBreakCount;
            for (const std::optional<AIvsAIAbilityStats>& move : stats.abilityStats)
                moveUses[move->ID] += move->useCount;
        }
        ++lengths[length];
        turns += length;
    }

    // Add scores the users once a fight, so their count is also the number of fights.
    double GetAverageTurns() const { return 1. * turns / ofUsers.fights; }

    // Needs at least one fight, for the percentages and for the last entry of `lengths`.
    void Print(std::string_view title) const {
        int usual = 0;
        // The condition covers the whole sum term: lengths of {5: 2, 8: 3, 16: 1} add only the 3.
        // The map is sorted by length, which is why its last key is the longest fight below.
        for (const auto& [length, count] : lengths) usual += length >= 6 && length <= 15 ? count : 0;
        fmt::print("{}: first side wins {:.1f} %, {:.1f} turns a side ({:.0f} % within 6 to 15, longest {}), ", title,
                   ofUsers.GetPercent(), GetAverageTurns(), 100. * usual / ofUsers.fights, lengths.rbegin()->first);
        fmt::print("{} pins, {} kick-outs, {} holds, {} escapes\n ", pins, kickOuts, holds, escapes);
        for (const auto& [key, score] : byWrestler) fmt::print(" {} {:.0f}", key, score.GetPercent());
        fmt::print("\n");
    }
};

class SparringTest : public testing::Test {
protected:
    FightSetup MakeSetup(int seed, Sparring::Options options) const {
        FightSetup setup = Sparring::MakeRandomSetup(fixture.board, seed, options);
        // Season::Add and Summarise both read the log, so no setup leaves here without it.
        setup.enableAIvsAILogging = true;
        return setup;
    }

    /// All formats and AI levels in turn.
    FightSetup MakeVariedSetup(int seed) const { return MakeSetup(seed, {1 + seed % 3, {seed % 6, seed / 6 % 6}}); }

    // Stops at the first failing seed, so one broken rule does not repeat itself through thousands
    // of fights. The season then holds fewer fights than asked for. Seed 8, for example, plays
    // three a side with AI levels 2 and 1.
    Season PlayAudited(int fights) const {
        Season season;
        for (int seed = 0; seed < fights && !HasFailure(); ++seed) {
            SCOPED_TRACE(testing::Message() << "Seed " << seed);
            FightDirector fight(MakeVariedSetup(seed));
            Auditor auditor(fight);
            fight.Start(&auditor);
            fight.RunToEnd();
            EXPECT_TRUE(fight.IsOver()) << "Something waits for a token or an answer.";
            auditor.CheckEnd();
            season.Add(fight);
        }
        return season;
    }

    // Seeds start at 0 in each call, so two calls with different options are compared over the
    // same seeds.
    Season Play(int fights, Sparring::Options options) const {
        Season season;
        for (int seed = 0; seed < fights; ++seed) season.Add(*PlayByComputer(MakeSetup(seed, options)));
        return season;
    }

    // Puts the final HP and the log's columns of each player into one text, so that a difference
    // in any of them shows up in a single comparison.
    static std::string Summarise(const FightDirector& fight) {
        std::string text;
        for (const PlayerState* player : fight.GetState().teams.AllPlayers)
            text +=
                fmt::format("{} {}\n", player->HP, fight.GetLog()->GetWrestlerColumnValues(player->allPlayersIndex));
        return text;
    }

    // Declared before the fixture, so the tables are built first and destroyed last.
    DemoTables tables;
    FightFixture fixture;
};

TEST_F(SparringTest, RandomFightsEndAndTheirRecordsAddUp) {
    const Season season = PlayAudited(300);
    // Strictly more, so at least one pin was not escaped by a kick-out.
    EXPECT_GT(season.pins, season.kickOuts);
    EXPECT_GT(season.kickOuts, 0);
    EXPECT_GT(season.escapes, 0);
}

TEST_F(SparringTest, AFightGoesTheSameWayUnseenAndOnASlowStage) {
    for (int seed = 0; seed < 40; ++seed) {
        FightDirector shown(MakeVariedSetup(seed));
        Auditor stage(shown);
        stage.isSlow = true;
        shown.Start(&stage);
        // The limit on frames turns a fight that hangs into a failed comparison instead of an
        // endless test.
        for (int frame = 0; frame < 100'000 && !shown.IsOver(); ++frame) {
            // The frame time differs by seed, from 0.013 for seed 0 to 0.091 for seed 39, so the
            // outcome may not depend on it.
            shown.GetGame().Advance(0.013 + 0.002 * seed);
            // The list is emptied before anything is answered, because an answer may make the
            // fight owe new completions. Answering only on every third frame keeps the fight
            // waiting in between.
            if (frame % 3 == 0) std::ranges::for_each(std::exchange(stage.owed, {}), &Completion::Done);
            shown.Update();
        }
        EXPECT_EQ(Summarise(shown), Summarise(*PlayByComputer(MakeVariedSetup(seed)))) << "Seed " << seed;
    }
}

TEST_F(SparringTest, FightsHaveAGoodLengthAndSkillDecidesThem) {
    for (const int teamSize : {1, 3}) {
        const Season season = Play(100, {teamSize, {1, 5}});
        // The users play at level 1 against level 5, so a high share of wins would mean that skill
        // hardly matters.
        EXPECT_LT(season.ofUsers.GetPercent(), 35) << teamSize;
        EXPECT_THAT(season.GetAverageTurns(), testing::AllOf(testing::Ge(6), testing::Le(15))) << teamSize;
    }
}

TEST_F(SparringTest, WrittenMatchesGiveOneRowForEachLoop) {
    const AIvsAISettings settings = AIvsAISettings::Read(ParseJson(R"({"matches": [
        {"matchId": "M7", "playerTeamSize": 1, "opponentWaveSizes": [1], "matchLoops": 2, "wrestlers": [
            {"wrestlerID": "CH_comet", "wrestlerLevel": 20, "abilities": [{"abilityID": "Move_comet_1"}]},
            {"wrestlerID": "CH_diva"}]},
        {"matchId": "Short", "opponentWaveSizes": [2], "wrestlers": [{"wrestlerID": "CH_comet"}]}]})")
                                                             ->as_object());
    const AIvsAISettings::MatchSetting& match = settings.matches.at(0);
    EXPECT_EQ(match.GetFileName("run.csv"), "run-1v1-CH_comet-M7.csv");

    const auto lines = Split(match.PlayAndLog(fixture.board), '\n');
    const auto headings = Split(lines.at(0), ',');
    const auto values = Split(lines.at(2), ',');
    ASSERT_EQ(headings.size(), values.size());
    const auto get = [&](std::string_view heading) {
        // An unknown heading gives an index just past the end, which at() turns into an exception.
        return values.at(std::ranges::find(headings, heading) - headings.begin());
    };
    EXPECT_EQ(get("Run"), "2");
    EXPECT_EQ(get("Wrestler1Win"), "True");
    EXPECT_EQ(get("Wrestler1TotalDamageDealt"), get("Wrestler2MaxHP"));
    EXPECT_EQ(get("Wrestler2_Ability1ID"), "Move_comet_1");
    EXPECT_EQ(get("Wrestler2_Ability2ID"), "");
    EXPECT_EQ(get("Wrestler2Pin5HP"), "-1");
    // This match lists a single wrestler although its opponent wave alone asks for two.
    EXPECT_THROW(settings.matches.at(1).PlayAndLog(fixture.board), std::exception);
    // 3725 seconds are 1 * 3600 + 2 * 60 + 5.
    EXPECT_EQ(AIvsAILog::FormatTime(3725), "1:02:05");
}

// The rest is run by hand, in an optimised build: see docs/fights.md.

TEST_F(SparringTest, DISABLED_AHundredThousandFights) {
    const Season season = PlayAudited(100'000);
    season.Print("All formats and levels");
    // Season::Add enters a move even when its use count is 0, so a move that was carried but never
    // used is found here.
    for (const auto& [move, uses] : season.moveUses) EXPECT_GT(uses, 0) << move;
}

TEST_F(SparringTest, DISABLED_TheCastIsBalanced) {
    for (const int teamSize : {1, 3}) {
        for (const bool hasRandomMoves : {false, true}) {
            const Season season = Play(6000, {.teamSize = teamSize, .hasRandomMoves = hasRandomMoves});
            season.Print(fmt::format("{0} v {0}, {1} moves", teamSize, hasRandomMoves ? "random" : "first"));
            for (const auto& [key, score] : season.byWrestler) EXPECT_NEAR(score.GetPercent(), 50, 15) << key;
            EXPECT_THAT(season.GetAverageTurns(), testing::AllOf(testing::Ge(6), testing::Le(15)));
        }
        for (int level = 2; level <= 5; ++level) {
            // Both seatings are averaged, so an advantage of the first side cancels out. If the
            // higher level wins 60 % from the first side and level 1 wins 44 % from there, the
            // result is (60 + 100 - 44) / 2 = 58.
            const double percent = (Play(1000, {teamSize, {level, 1}}).ofUsers.GetPercent() + 100 -
                                    Play(1000, {teamSize, {1, level}}).ofUsers.GetPercent()) /
                                   2;
            fmt::print("{0} v {0}: AI level {1} beats level 1 in {2:.1f} %\n", teamSize, level, percent);
            // Only level 5 has to be clearly better. The levels between may even fall a little
            // short of half.
            EXPECT_GE(percent, level == 5 ? 70 : 45);
        }
    }
}

TEST_F(SparringTest, DISABLED_WrittenMatches) {
    const char* path = std::getenv("SPARRING_MATCHES");
    // Without the variable the test counts as skipped, not as failed.
    if (!path) GTEST_SKIP() << "SPARRING_MATCHES names no file.";
    std::ifstream file(path);
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    for (const AIvsAISettings::MatchSetting& match : AIvsAISettings::Read(ParseJson(text).value().as_object()).matches)
        std::ofstream(match.GetFileName("sparring")) << match.PlayAndLog(fixture.board);
}

}  // namespace
