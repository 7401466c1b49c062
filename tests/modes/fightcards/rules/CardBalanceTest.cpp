#include <gtest/gtest.h>

#include <random>

#include "battle/fight/rules/FightDirector.h"
#include "modes/fightcards/rules/CardOpponents.h"
#include "modes/fightcards/tables/FightCardData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "superstars/rules/Opponents.h"
#include "superstars/tables/lineups/BotConstructionData.h"
#include "support/DemoTables.h"
#include "support/FightFixture.h"

namespace {

/// A player is taken to play as well as the opponent, but no better than this AI level.
constexpr int bestSkill = 3;

/// The computer plays the matches of the demo's fight cards with just the talent that their opponents have.
class CardBalanceTest : public testing::Test {
protected:
    /// Random wrestlers with exactly these talents.
    static std::vector<WrestlerPtr> MakeTeam(const FightCardData& card, std::span<const int> talents, uint64_t seed) {
        std::vector<const WrestlerData*> forms = WrestlerDataManager::Instance().GetDatabase();
        std::ranges::shuffle(forms, std::mt19937_64(seed));
        std::vector<WrestlerPtr> team;
        for (const int talent : talents) {
            const auto* row = BotConstructionDataManager::Instance().FindRowFor(card.BotConstructID, talent);
            const auto form = std::ranges::find_if(forms, [&](const WrestlerData* one) {
                const auto isSame = [&](const WrestlerPtr& other) { return other->Form->SSGroup == one->SSGroup; };
                return one->Rarity == row->Rarity && std::ranges::none_of(team, isSame);
            });
            team.push_back(std::make_shared<WrestlerItem>(**form));
            Opponents::SetBotWrestler(*team.back(), talent, 0);
        }
        return team;
    }

    /// The line-up has about that talent, and a fifth lies between its members. The team that fights is as strong as
    /// its opponents.
    int CountWins(const FightCardData& card, const QuestData& quest, int talent, int fights) const {
        int wins = 0;
        for (int number = 0; number < fights; ++number) {
            const std::array talents{talent * 4 / 5, talent, talent * 6 / 5};
            const auto opponents = BuildCardOpponents(card, MakeTeam(card, talents, number))[quest.ID];
            std::vector<int> recommended;
            for (const WrestlerPtr& opponent : opponents) recommended.push_back(opponent->Talent());
            const std::vector<WrestlerPtr> team = MakeTeam(card, recommended, fights + number);
            for (const WrestlerPtr& wrestler : team)
                wrestler->AILevel = std::min(opponents.front()->AILevel, bestSkill);
            FightSetup setup = fixture.MakeSetup(team, opponents, number);
            setup.conditions.opponentFactors = quest.ToBattleQuest().AIStatsFactors;
            wins += PlayByComputer(std::move(setup))->GetState().gameEndType == GameEndType::win;
        }
        return wins;
    }

    const DemoTables tables;
    const FightFixture fixture;
};

TEST_F(CardBalanceTest, TheRecommendedTalentWinsMostMatchesOfEveryCardButNotAll) {
    constexpr int fightsPerMatch = 6;
    for (const FightCardData* card : FightCardDataManager::Instance().GetDatabase()) {
        const LeagueData::QuestList& quests = card->League->GetQuests(0);
        for (const int talent : {500, 1500}) {
            int wins = 0;
            for (const QuestData* quest : quests) wins += CountWins(*card, *quest, talent, fightsPerMatch);
            const int percent = 100 * wins / (fightsPerMatch * static_cast<int>(quests.size()));
            EXPECT_TRUE(percent >= 50 && percent <= 95) << card->ID << " with talent " << talent << ": " << percent;
        }
    }
}

// This is the designer's tool, and too slow for every run.
TEST_F(CardBalanceTest, DISABLED_TheRecommendedTalentWinsEachMatchMostTimesButNotAlways) {
    constexpr int fights = 60;
    for (const FightCardData* card : FightCardDataManager::Instance().GetDatabase()) {
        for (const QuestData* quest : card->League->GetQuests(0)) {
            for (const int talent : {250, 500, 900, 1500, 3000}) {
                const int percent = 100 * CountWins(*card, *quest, talent, fights) / fights;
                fmt::print("{}: talent {}, {} % won\n", quest->ID, talent, percent);
                EXPECT_TRUE(percent >= 50 && percent <= 95) << quest->ID << " with talent " << talent;
            }
        }
    }
}

}  // namespace
