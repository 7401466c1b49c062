#include <gtest/gtest.h>

#include <random>
#include <ranges>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/fight/rules/FightDirector.h"
#include "core/params/MiscParams.h"
#include "loot/tables/GachaWeightTable.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "store/tables/StoreData.h"
#include "superstars/rules/LinkBonuses.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/tables/PosterData.h"
#include "support/DemoTables.h"
#include "support/FightFixture.h"

namespace {

/// A player is taken to play as well as the opponent, but no better than this AI level.
constexpr int bestSparringSkill = 3;

enum class Style {
    UsesMoves,  ///< The computer plays for him.
    OnlyTaps,   ///< He taps the largest group, whatever is ready.
};

void TapToTheEnd(FightDirector& fight) {
    fight.Start();
    for (fight.RunToEnd(); !fight.IsOver(); fight.RunToEnd()) {
        if (fight.DeclineRevival() == FightRefusal::None) continue;
        const auto getSize = [](const PossibleMove& group) { return group.cells.GetCount(); };
        const PossibleMove largest = std::ranges::max(fight.GetGame().GetPossibleMoves(), {}, getSize);
        ASSERT_EQ(fight.Tap(largest.from), FightRefusal::None);
    }
}

/// Plays the demo's quests for somebody who has just the talent that they recommend, and the wrestlers whom the
/// campaign has given him by then.
class CampaignBalanceTest : public testing::Test {
protected:
    /// Those with whom an account begins, and the prizes of all quests before this one.
    static std::vector<std::string> FindOwnedGroups(const QuestData& quest) {
        std::vector<std::string> groups;
        const auto add = [&groups](const WrestlerData* form) {
            if (form) groups.push_back(form->SSGroupID);
        };
        for (const std::string& item : SplitTrimmed(MiscParams::GetRows().Read("StartingItems", ""), ','))
            add(WrestlerDataManager::Instance().GetData(item, AllowNull));
        for (const QuestData* earlier : QuestDataManager::Instance().GetDatabase()) {
            if (earlier == &quest) break;
            if (!earlier->GuaranteedDrop) continue;
            const std::string& prize = earlier->GuaranteedDrop->GetItemID();
            if (const PosterData* poster = PosterDataManager::Instance().GetData(prize, AllowNull))
                add(poster->WrestlerToRecruit);
        }
        return groups;
    }

    /// He picks his team by chance, and each has the stars and the talent of the opponent in his place. Strangers help
    /// out only where none of his own may enter.
    static FightSetup::LineUp MakeTeam(const QuestData& quest, uint64_t seed) {
        const WrestlerDataManager& forms = WrestlerDataManager::Instance();
        std::mt19937_64 random(seed);
        std::vector<std::string> groups = FindOwnedGroups(quest);
        std::ranges::shuffle(groups, random);
        const size_t ownedCount = groups.size();
        for (const WrestlerData* form : forms.GetDatabase()) groups.push_back(form->SSGroupID);
        std::ranges::shuffle(groups | std::views::drop(ownedCount), random);

        FightSetup::LineUp team;
        for (int place = 0; place < quest.PlayerTeamSize; ++place) {
            const WrestlerPtr opponent = quest.SetLoadouts.at(place)->BuildOpponentWrestler();
            const std::string requirement = quest.QuestRequirements.empty() ? "" : quest.QuestRequirements[place];
            // Trainers can be given to anybody.
            const bool isOpenToAll = GetRequiredTrainerCountForMatch(requirement) > 0;
            const auto fits = [&](const std::string& group) {
                const WrestlerData* form = forms.GetForm(group, opponent->Form->Rarity);
                const auto isSame = [&](const WrestlerPtr& other) { return other->Form->SSGroupID == group; };
                return form && std::ranges::none_of(team, isSame) &&
                       (isOpenToAll || CanHeFightThisMatch(WrestlerItem(*form), requirement));
            };
            const auto group = std::ranges::find_if(groups, fits);
            if (group == groups.end()) throw std::logic_error("Nobody may enter " + quest.ID);
            const WrestlerData* form = forms.GetForm(*group, opponent->Form->Rarity);
            team.push_back(std::make_shared<WrestlerItem>(*form, std::min(opponent->AILevel, bestSparringSkill)));
            Opponents::SetBotWrestler(*team.back(), opponent->Talent(), 0);
        }
        return team;
    }

    static const EraAndStableData* FindLink(const FightSetup::LineUp& team) {
        const auto link = LinkBonuses::DefaultActiveLink(LinkBonuses::MatchWrestlerLinks(team));
        return link ? EraAndStableDataManager::Instance().GetData(link->link_ID) : nullptr;
    }

    int CountWins(const QuestData& quest, int fights, Style style = Style::UsesMoves) const {
        int wins = 0;
        for (int number = 0; number < fights; ++number) {
            const uint64_t seed = 1000 * QuestDataManager::Of(quest.Difficulty).GetIndex(&quest) + number;
            FightSetup setup = fixture.MakeSetup(MakeTeam(quest, seed), {}, seed);
            setup.waves = quest.BuildWaves();
            setup.conditions.opponentFactors = quest.ToBattleQuest().AIStatsFactors;
            setup.buffs.user.link = FindLink(setup.users);
            setup.buffs.opponent.link = FindLink(setup.waves.front());
            FightDirector fight(std::move(setup));
            if (style == Style::OnlyTaps) {
                TapToTheEnd(fight);
            } else {
                fight.SetAIvsAI(true);
                fight.Start();
                fight.RunToEnd();
            }
            wins += fight.GetState().gameEndType == GameEndType::win;
        }
        return wins;
    }

    /// Tells `onPlayed` how many fights were won at each quest and difficulty.
    void PlayEveryQuest(int fights, const std::function<void(const QuestData&, int wins)>& onPlayed) const {
        for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty) {
            for (const QuestData* quest : QuestDataManager::Of(difficulty).FindAll(std::not_fn(&QuestData::IsTask))) {
                // Quests of the story and the tournaments' have no opponents of their own. Those of a fight card are
                // made for the line-up that enters it.
                if (!quest->SetLoadouts.empty() && !quest->League->IsFightCard)
                    onPlayed(*quest, CountWins(*quest, fights));
            }
        }
    }

    const DemoTables tables;
    const FightFixture fixture;
};

TEST_F(CampaignBalanceTest, TappingWinsTheFirstFightAndTheThirdNeedsMoves) {
    struct Case {
        std::string_view questId;
        int leastPercent, mostPercent;
    };
    constexpr int fights = 60;
    for (const auto& [questId, leastPercent, mostPercent] :
         {Case{"Q_Book_1_A_001", 90, 100}, {"Q_Book_1_A_002", 30, 70}, {"Q_Book_1_A_003", 0, 20}}) {
        const QuestData& quest = *QuestDataManager::Instance().GetData(questId);
        const int tapping = 100 * CountWins(quest, fights, Style::OnlyTaps) / fights;
        EXPECT_TRUE(tapping >= leastPercent && tapping <= mostPercent) << questId << ": " << tapping << " %";
        EXPECT_GE(100 * CountWins(quest, fights) / fights, 85) << questId;
    }
}

TEST_F(CampaignBalanceTest, TheRecommendedTalentWinsMostFightsOfEveryLeagueButNotAll) {
    constexpr int fightsPerQuest = 8;
    struct Score {
        int wins = 0;
        int fights = 0;
    };
    std::map<std::string, Score> scores;
    PlayEveryQuest(fightsPerQuest, [&](const QuestData& quest, int wins) {
        Score& score = scores[fmt::format("{} at difficulty {}", quest.League->ID, quest.Difficulty)];
        score.wins += wins;
        score.fights += fightsPerQuest;
    });
    for (const auto& [league, score] : scores) {
        const int percent = 100 * score.wins / score.fights;
        EXPECT_TRUE(percent >= 50 && percent <= 95) << league << ": " << percent << " %";
    }
}

TEST_F(CampaignBalanceTest, ASkipWinsLessThanItsTicketCosts) {
    const StoreData& package = *StoreDataManager::Instance().GetData(MiscParams::Upsell_SimTicket());
    const double ticketPrice = static_cast<double>(package.CurrencyCountFrom) / package.CurrencyCountTo;
    for (const QuestData* quest : QuestDataManager::Instance().GetDatabase()) {
        double diamonds = 0;
        for (const GachaWeightTable* box : quest->WeightsTables) {
            double worth = 0;
            int weights = 0;
            for (const RewardEntry& content : box->WeightEntries) {
                weights += content.Weight;
                if (content.GetItemID() == "HardCurrency") worth += content.Weight * content.Amount;
                if (content.GetItemID() == "SimTicket") worth += content.Weight * content.Amount * ticketPrice;
            }
            diamonds += worth / weights;
        }
        EXPECT_LT(diamonds, ticketPrice) << quest->ID;
    }
}

// This is the designer's tool (docs/content/campaign.md), and too slow for every run.
TEST_F(CampaignBalanceTest, DISABLED_TheRecommendedTalentWinsMostFightsOfEveryQuestButNotAll) {
    constexpr int fights = 100;
    PlayEveryQuest(fights, [](const QuestData& quest, int wins) {
        const int percent = 100 * wins / fights;
        fmt::print("{}/{}: talent {}, {} % won\n", quest.ID, quest.Difficulty, quest.GetRecommendedTalentScore(),
                   percent);
        EXPECT_TRUE(percent >= 50 && percent <= 95) << quest.ID << " at difficulty " << quest.Difficulty;
    });
}

}  // namespace
