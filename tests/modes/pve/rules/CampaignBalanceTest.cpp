#include <gtest/gtest.h>

#include <random>

#include "battle/fight/rules/FightDirector.h"
#include "core/params/MiscParams.h"
#include "loot/tables/GachaWeightTable.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "store/tables/StoreData.h"
#include "superstars/rules/LinkBonuses.h"
#include "superstars/rules/WrestlerClass.h"
#include "support/DemoTables.h"
#include "support/FightFixture.h"

namespace {

/// A player is taken to play as well as the opponent, but no better than this AI level.
constexpr int bestSkill = 3;

/// The computer plays the demo's quests for a player who has just the talent that they recommend.
class CampaignBalanceTest : public testing::Test {
protected:
    /// Each is a random wrestler with the stars and the talent of the opponent in his place.
    static FightSetup::LineUp MakeTeam(const QuestData& quest, uint64_t seed) {
        std::vector<const WrestlerData*> forms = WrestlerDataManager::Instance().GetDatabase();
        std::ranges::shuffle(forms, std::mt19937_64(seed));
        FightSetup::LineUp team;
        for (int place = 0; place < quest.PlayerTeamSize; ++place) {
            const WrestlerPtr opponent = quest.SetLoadouts.at(place)->BuildOpponentWrestler();
            const auto fits = [&](const WrestlerData* form) {
                const auto isSame = [&](const WrestlerPtr& other) { return other->Form->SSGroup == form->SSGroup; };
                return form->Rarity == opponent->Form->Rarity && std::ranges::none_of(team, isSame) &&
                       (quest.QuestRequirements.empty() ||
                        CanHeFightThisMatch(WrestlerItem(*form), quest.QuestRequirements[place]));
            };
            const auto form = std::ranges::find_if(forms, fits);
            if (form == forms.end()) throw std::logic_error("Nobody may enter " + quest.ID);
            team.push_back(std::make_shared<WrestlerItem>(**form, std::min(opponent->AILevel, bestSkill)));
            Opponents::SetBotWrestler(*team.back(), opponent->Talent(), 0);
        }
        return team;
    }

    static const EraAndStableData* FindLink(const FightSetup::LineUp& team) {
        const auto link = LinkBonuses::DefaultActiveLink(LinkBonuses::MatchWrestlerLinks(team));
        return link ? EraAndStableDataManager::Instance().GetData(link->link_ID) : nullptr;
    }

    int CountWins(const QuestData& quest, int fights) const {
        int wins = 0;
        for (int number = 0; number < fights; ++number) {
            const uint64_t seed = 1000 * QuestDataManager::Of(quest.Difficulty).GetIndex(&quest) + number;
            FightSetup setup = fixture.MakeSetup(MakeTeam(quest, seed), {}, seed);
            setup.waves = quest.BuildWaves();
            setup.conditions.opponentFactors = quest.ToBattleQuest().AIStatsFactors;
            setup.buffs.user.link = FindLink(setup.users);
            setup.buffs.opponent.link = FindLink(setup.waves.front());
            wins += PlayByComputer(std::move(setup))->GetState().gameEndType == GameEndType::win;
        }
        return wins;
    }

    const DemoTables tables;
    const FightFixture fixture;
};

TEST_F(CampaignBalanceTest, TheRecommendedTalentWinsMostFightsOfEveryLeagueButNotAll) {
    constexpr int fightsPerQuest = 8;
    for (const LeagueData* league : LeagueDataManager::Instance().GetDatabase()) {
        // The opponents of a fight card are made for the line-up that enters it.
        if (league->IsFightCard) continue;
        for (const LeagueData::QuestList& quests : league->QuestsWithDifficulty) {
            if (quests.empty()) continue;
            int wins = 0;
            for (const QuestData* quest : quests) wins += CountWins(*quest, fightsPerQuest);
            const int percent = 100 * wins / (fightsPerQuest * static_cast<int>(quests.size()));
            EXPECT_TRUE(percent >= 50 && percent <= 95)
                << league->ID << " at difficulty " << quests[0]->Difficulty << ": " << percent << " %";
        }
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
    for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty) {
        for (const QuestData* quest : QuestDataManager::Of(difficulty).FindAll(std::not_fn(&QuestData::IsTask))) {
            if (quest->League->IsFightCard) continue;
            const int percent = 100 * CountWins(*quest, fights) / fights;
            fmt::print("{}/{}: talent {}, {} % won\n", quest->ID, difficulty, quest->GetRecommendedTalentScore(),
                       percent);
            EXPECT_TRUE(percent >= 50 && percent <= 95) << quest->ID << " at difficulty " << difficulty;
        }
    }
}

}  // namespace
