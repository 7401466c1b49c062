/*
 * Covers the rules around a line-up with a small invented cast: who may enter a match, which links
 * and trainer buffs apply, how opponents and bots are built, and how a roster is sorted. Teams are
 * written as lists of form IDs and results are reduced to lists of texts, so one expectation
 * checks content, order and duplicates together. The link tests also move the fixture's clock, and
 * some tests replace a single table through ReloadWith.
 */
#include "superstars/rules/LinkBonuses.h"
#include "superstars/rules/Opponents.h"
#include "superstars/rules/SmallCastTest.h"
#include "superstars/rules/TrainerBuffs.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerSorting.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/RPSData.h"
#include "superstars/tables/lineups/BotConstructionData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"

using testing::ElementsAre;

namespace {

using Texts = std::vector<std::string>;

// The projection goes through std::invoke, so it may be a lambda or a pointer to a data member,
// and the elements may be objects or pointers.
template <class List, class Projection>
Texts Pick(const List& list, Projection projection) {
    Texts picked;
    for (const auto& each : list) picked.push_back(std::invoke(projection, each));
    return picked;
}

class LineUpTest : public SmallCastTest {
protected:
    // An empty ID makes an empty seat, a null pointer that the rules under test have to cope with.
    static std::vector<WrestlerPtr> Team(const Texts& ids) {
        std::vector<WrestlerPtr> team;
        for (const std::string& id : ids) team.push_back(id.empty() ? nullptr : Make(id));
        return team;
    }
    static Texts Links(const Texts& ids) {
        return Pick(LinkBonuses::MatchWrestlerLinks(Team(ids)), &LinkBonusItem::link_ID);
    }
};

TEST_F(LineUpTest, RequirementsAdmitByMembershipFormLinkTrainersAndRarity) {
    WrestlerItem ann("ann");
    // The empty second slot does not count: "Trainer:1" admits her and "Trainer:2" does not.
    ann.Trainers = {Trainer{"bob"}, std::nullopt};
    for (const char* met : {"", "Era_Old", "ann", "Shatter_Pair", "Trainer:1", "Rarity", "Rarity_1", "Tier_Any"})
        EXPECT_TRUE(CanHeFightThisMatch(ann, met)) << met;
    for (const char* unmet :
         {"Color_Blue", "ann2", "Shatter_Week", "Trainer:2", "Trainer:0", "Trainer:1:1", "Rarity_2", "Rarity_x"})
        EXPECT_FALSE(CanHeFightThisMatch(ann, unmet)) << unmet;

    // The flag decides whether every requirement must be met. Without it one may be enough, but
    // not just any: Era_Old makes up for an unmet Rarity_2, while a met Rarity_1 does not make up
    // for an unmet Color_Blue.
    EXPECT_TRUE(CanHeFightThisMatch(ann, Texts{"Era_Old", "Rarity_2"}, false));
    EXPECT_FALSE(CanHeFightThisMatch(ann, Texts{"Era_Old", "Rarity_2"}, true));
    EXPECT_TRUE(CanHeFightThisMatch(ann, Texts{"Era_Old", "Rarity_1"}, true));
    EXPECT_FALSE(CanHeFightThisMatch(ann, Texts{"Color_Blue", "Rarity_1"}, false));
}

TEST_F(LineUpTest, OneClassBeatsTheNext) {
    WrestlerItem ann("ann");
    ann.UpdateRPSAdvantage(Team({"cat", "", "bob"}));
    EXPECT_TRUE(ann.HasRPSAdvantage);
    // Bob was the opponent who gave the advantage, so without him the flag must go back to false;
    // one such opponent is enough, and the empty seat is skipped.
    ann.UpdateRPSAdvantage(Team({"cat", "ann"}));
    EXPECT_FALSE(ann.HasRPSAdvantage);
    // Returns the colour that beats the given one, as the next check shows: blue is at a
    // disadvantage against red.
    EXPECT_EQ(RPS::GetWeakAgainstColor("Color_Blue"), "Color_Red");
    EXPECT_TRUE(RPS::IsAtDisadvantage(Texts{"Color_Blue"}, Texts{"Color_Red"}));
    EXPECT_FALSE(RPS::IsAtDisadvantage(Texts{"Color_Blue", "Color_Red"}, Texts{"Color_Red", "Color_Blue"}));
}

TEST_F(LineUpTest, ALineUpSharesPairLinksOpenLinksAndTimedLinksWhileTheyRun) {
    EXPECT_THAT(Links({"ann", "cat"}), ElementsAre("Era_Old"));
    // Links go by the wrestler and not by the form, so ann2 stands in for ann.
    EXPECT_THAT(Links({"bob", "ann2"}), ElementsAre("Shatter_Pair"));
    EXPECT_THAT(Links({"ann", "bob", "cat"}), ElementsAre("Shatter_Pair", "Era_Old"));
    // Both partners are present, yet an empty seat between them leaves the team without links.
    EXPECT_THAT(Links({"ann", "", "bob"}), testing::IsEmpty());
    EXPECT_THAT(Links({"cat", "bob"}), testing::IsEmpty());
    now += std::chrono::days(2);
    EXPECT_THAT(Links({"cat", "bob"}), ElementsAre("Shatter_Week"));
    now += std::chrono::days(7);

    const std::vector<LinkBonusItem> links = LinkBonuses::MatchWrestlerLinks(Team({"cat", "ann", "bob"}));
    // The order follows the seats: cat and ann come first here, so their era link leads. The
    // default link is still Shatter_Pair, so it is not simply the first in the list.
    EXPECT_EQ(links.front().link_description, "Old +15 Red");
    EXPECT_EQ(LinkBonuses::DefaultActiveLink(links)->link_ID, "Shatter_Pair");
}

TEST_F(LineUpTest, TheRosterListsAWrestlersPartners) {
    using Partner = WrestlerLinksDataManager::Partner;
    const WrestlerLinksDataManager& links = WrestlerLinksDataManager::Instance();
    // The list for an era includes the wrestler who asks.
    EXPECT_THAT(links.GetSSListForCategory("SS_cat", SSLinkCategory::Era),
                ElementsAre(Partner{"SS_ann", "Era_Old"}, Partner{"SS_cat", "Era_Old"}));
    // Shatter_Week is listed without regard to the clock, although a line-up has no use for it
    // until it runs.
    EXPECT_THAT(links.GetSSListForCategory("SS_bob", SSLinkCategory::Shatter),
                ElementsAre(Partner{"SS_ann", "Shatter_Pair"}, Partner{"SS_cat", "Shatter_Week"}));
    EXPECT_FALSE(links.IsSSHasLink("SS_bob", "Era_Old"));

    ReloadWith("db_WrestlerLinks.json",
               R"([{"Link": "Era_Old", "SS1": "SS_cat"}, {"Link": "Shatter_Pair", "SS1": "SS_ann", "SS2": "SS_bob"}])");
    EXPECT_THAT(Pick(links.GetSSLinkList("SS_ann"), &LoadableData::ID), ElementsAre("Era_Old", "Shatter_Pair"))
        << "The era comes from the poster when no row names it.";
}

TEST_F(LineUpTest, ATrainersBuffsFollowItsTalentAndSurviveAReloadOnlyOnce) {
    ReloadWith("db_RPS.json", "[]");
    WrestlerItem& bob = player.Recruit("bob");
    WrestlerItem& ann = player.Recruit("ann");
    ann.UpdateTrainerInfo(std::vector<std::optional<Trainer>>{std::nullopt, Trainer{"bob"}});
    // A buff registered twice by the reload above would show up twice here and fail the match.
    EXPECT_THAT(Pick(TrainerBuffs::GetActiveBuff(ann, true), &BuffData::BuffID), ElementsAre("Low"));

    EXPECT_FALSE(TrainerBuffs::GetBuffEffectiveness(bob, ann)) << "Her green move is still locked.";
    ann.SetLevel(5);
    EXPECT_TRUE(TrainerBuffs::GetBuffEffectiveness(bob, ann));

    // This lifts Bob's talent past 1000, and the higher band replaces the lower one: "Low" is
    // gone, not joined by the others.
    bob.SetLevel(11);
    const std::vector<BuffData> buffs = TrainerBuffs::GetActiveBuff(ann, true);
    EXPECT_THAT(Pick(buffs, &BuffData::BuffID), ElementsAre("High", "Boss"));
    EXPECT_THAT(Pick(TrainerBuffs::GetFilteredBuff(buffs, TrainerType::User), &BuffData::BuffID), ElementsAre("High"));

    const auto describe = [](const TrainerBuffs::Band& band) {
        return fmt::format("{}: {}", band.Talent, band.Buffs.size());
    };
    EXPECT_THAT(Pick(TrainerBuffs::GetTrainerBuffList(bob, TrainerType::Both), describe),
                ElementsAre("0: 1", "1000: 2"));

    // Bob was recruited first, so he is the one removed, and the reference to him must not be used
    // from here on. Ann still names him as her trainer, but a trainer missing from the roster
    // gives no buffs.
    player.roster.erase(player.roster.begin());
    EXPECT_TRUE(TrainerBuffs::GetActiveBuff(ann, true).empty());
}

TEST_F(LineUpTest, AnOpponentIsBuiltFromItsSetup) {
    const WrestlerPtr rival =
        Opponents::Build({.wrestlerID = " ann ",
                          .level = 11,
                          .gearLevel = 2,
                          .moves = {{"Gone"}, {"Pas_2Star_Rage"}, {"Dive_1", 10, 2}, {""}, {"Slam_1"}},
                          .trainers = {Trainer{"SS_bob", 1000}},
                          .weapons = Opponents::BuildWeapons("Chair", 4),
                          .skinVisualID = "Gala"});
    // The unknown move and the empty one are dropped, and the passive goes to a set of its own.
    // Dive_1 takes the first slot, although it stood third in the setup.
    EXPECT_THAT(rival->moves.Loadout(), ElementsAre("Dive_1", "", "", "", ""));
    EXPECT_EQ(rival->moves.PassiveAbilitySet.at(0)->Form->ID, "Pas_2Star_Rage");
    EXPECT_EQ(rival->Talent(), 1100 + 100 + 100 + 400);
    EXPECT_EQ(rival->health.CurrentHP, 1120);
    // With false the talent stored with the trainer counts, not a wrestler on the player's roster.
    // Its 1000 just reaches the upper band, which has two buffs.
    EXPECT_EQ(TrainerBuffs::GetActiveBuff(*rival, false).size(), 2u);
    EXPECT_FALSE(rival->IsEquipedSkinVisualDefault());
}

TEST_F(LineUpTest, AFightCardsLoadoutPicksVariantsAndMayBeLongerThanTheBotsMoves) {
    const BotConstructionData* row = BotConstructionDataManager::Instance().FindRowFor("Bots", 5000);
    const WrestlerPtr bot = Opponents::BuildBaseSuperStar("ann", row);
    // The row turns ann into her higher form. The checks below rest on that, so the test stops
    // here if it fails, while bob keeps the form he was asked for.
    ASSERT_EQ(bot->Form->ID, "ann2");
    EXPECT_EQ(Opponents::BuildBaseSuperStar("bob", row)->Form->ID, "bob");

    const std::vector<OpponentSetup::Move> loadout = {
        {"Kick_2"}, {"Slam_1"}, {"Slam_2"}, {"Slam_2"}, {"Pas_1Star_Rage"}};
    Opponents::EquipOpponentAbilities(*bot, loadout);
    // The card names the moves, but the bot decides the variant: Kick_2 becomes Kick_1 and the
    // one-star passive becomes the two-star one. Naming Slam three times still fills only one
    // slot.
    EXPECT_THAT(bot->moves.Loadout(), ElementsAre("Slam_2", "Kick_1", "", "", ""));
    EXPECT_EQ(bot->moves.PassiveAbilitySet.at(0)->Form->ID, "Pas_2Star_Rage");
    // The second argument replaces what follows the underscore, so "03" gives way to "Slam".
    EXPECT_EQ(Opponents::CombineAbilityID("Slam_03", "Slam"), "Slam_Slam");
}

TEST_F(LineUpTest, ABotSpendsItsTalentOnGearMovesAndLevels) {
    // A target of 0 still gives level 1, and a very high one stops at gear level 3 and level 11.
    // The last row guards against overflow: as a float the largest int rounds up to 2147483648,
    // which an int cannot hold.
    const struct {
        int target;
        float gearFraction;
        int gearLevel, movePower, level;
    } cases[] = {{0, 0.2f, 1, 20, 1},
                 {710, 0, 1, 120, 6},
                 {900, 0.2f, 2, 120, 7},
                 {99'999, 0.2f, 3, 200, 11},
                 {std::numeric_limits<int>::max(), 1, 3, 200, 11}};
    for (const auto& each : cases) {
        WrestlerItem bot("ann");
        Opponents::SetBotWrestler(bot, each.target, each.gearFraction);
        EXPECT_EQ(std::tuple(bot.GearLevel, bot.TalentScoreCards(), bot.Level()),
                  std::tuple(each.gearLevel, each.movePower, each.level))
            << each.target;
    }
}

TEST_F(LineUpTest, TheFirstCriterionThatTellsWrestlersApartDecides) {
    const std::vector<WrestlerPtr> roster = Team({"ann", "bob", "cat", "ann2"});
    roster[1]->SetLevel(5);
    roster[2]->Favorite = true;
    // A negative result puts the first wrestler ahead. The sizes are signed, so the difference can
    // drop below zero.
    const auto byIdLength = [](const WrestlerItem& a, const WrestlerItem& b) {
        return static_cast<int>(std::ssize(a.Form->ID) - std::ssize(b.Form->ID));
    };
    using Type = SortTypeEnum;
    // Nobody differs in Newest, so Talent decides the first case, with the highest in front. A
    // second value of true turns a criterion round: after the favourite cat, the weakest come
    // first. In the third case bob and cat stand before ann, so the alphabet does not go by form
    // ID.
    const std::pair<std::vector<SortEntry>, Texts> cases[] = {
        {{{Type::Newest}, {Type::Talent}}, {"bob", "ann2", "ann", "cat"}},
        {{{Type::Favorites}, {Type::Talent, true}}, {"cat", "ann", "ann2", "bob"}},
        {{{Type::Alphabetical}, {Type::Rarity}}, {"bob", "cat", "ann2", "ann"}},
        {{{Type::GemFocus}}, {"cat", "ann2", "ann", "bob"}},
        {{{Type::Era}, {Type::HP}}, {"ann2", "ann", "cat", "bob"}},
        {{{Type::Count, true, byIdLength}, {Type::PWR}}, {"ann2", "bob", "cat", "ann"}},
        {{SortEntry::Deserialize(Parse(R"({"Sort": 3, "Rv": true})"))}, {"ann", "bob", "ann2", "cat"}},
    };
    for (const auto& [entries, expected] : cases) {
        const WrestlerComparer comparer(entries);
        // Each case sorts a fresh copy, so ties start from the same order every time.
        std::vector<WrestlerPtr> sorted = roster;
        comparer.Sort(sorted);
        EXPECT_EQ(Pick(sorted, [](const WrestlerPtr& wrestler) { return wrestler->Form->ID; }), expected);
        // Compare has to agree with Sort: whoever ends up in front must compare as less than the
        // last.
        EXPECT_LT(comparer.Compare(*sorted.front(), *sorted.back()), 0);
    }
}

}  // namespace
