#include "modes/lineup/rules/LineupRules.h"

#include <gtest/gtest.h>

#include "core/util/Strings.h"
#include "modes/pve/tables/QuestData.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"

namespace {

using Team = LineupRules::Team;

struct Player : IWrestlerOwner {
    std::vector<WrestlerPtr> roster;

    std::span<const WrestlerPtr> GetWrestlers() const override { return roster; }
};

/// By falling talent, the player has the red diva, the blue robot, the green chef and the yellow comet.
class LineupRulesTest : public testing::Test {
protected:
    LineupRulesTest() {
        int level = 10;
        for (const char* id : {"CH_diva", "CH_robot", "CH_chef", "CH_comet"}) {
            const WrestlerPtr wrestler = player.roster.emplace_back(std::make_shared<WrestlerItem>(id));
            wrestler->IsBot = true;
            wrestler->SetLevel(std::exchange(level, level - 3));
            wrestler->RestoreFullHealth();
        }
    }

    WrestlerPtr Get(std::string_view key) const { return player.FindWrestlerOfGroup(fmt::format("SS_{}", key)); }

    /// Reads "diva - chef", in which a dash is an empty slot.
    Team Make(std::string_view keys) const {
        Team team;
        size_t slot = 0;
        for (const std::string& key : SplitTrimmed(keys, ' ')) team[slot++] = Get(key);
        return team;
    }

    LineupRules For(int teamSize, std::vector<std::string> requirements = {}) {
        quest.PlayerTeamSize = teamSize;
        quest.QuestRequirements = std::move(requirements);
        return LineupRules::Of(quest);
    }

    DemoTables tables;
    Player player;
    QuestData quest;
};

TEST_F(LineupRulesTest, EvaluationKeepsWhoMayStayAndFillsAFreeLead) {
    const struct {
        int size;
        std::vector<std::string> requirements;
        const char *before, *after;
    } cases[] = {
        {2, {}, "- diva", "comet diva"},
        {2, {}, "- comet", "- comet"},
        {1, {}, "- comet", "comet"},
        {3, {}, "diva chef diva", "diva chef"},
        {2, {}, "diva chef robot", "diva chef"},
        {2, {"Color_Blue", ""}, "diva chef", "- chef"},
        {3, {"Color_Blue"}, "robot diva robot", "robot diva"},
    };
    for (const auto& [size, requirements, before, after] : cases)
        EXPECT_EQ(For(size, requirements).Evaluate(Make(before), player, Get("comet")), Make(after)) << before;

    const Team strangers{std::make_shared<WrestlerItem>("CH_diva"), std::make_shared<WrestlerItem>("CH_yeti")};
    EXPECT_EQ(For(2).Evaluate(strangers, player, nullptr), Make("diva"));
}

TEST_F(LineupRulesTest, AFightCardKeepsItsEntrantsToItselfAndDropsWhoIsDown) {
    Get("diva")->InFightCard = Get("chef")->InFightCard = true;
    Get("chef")->health.CurrentHP = 0;
    LineupRules rules = For(3);
    EXPECT_EQ(rules.Evaluate(Make("diva chef robot"), player, nullptr), Make("- - robot"));
    rules.mode = MatchMode::FC;
    rules.entrants = {Get("diva"), Get("chef")};
    EXPECT_EQ(rules.Evaluate(Make("diva chef robot"), player, nullptr), Make("diva"));
}

TEST_F(LineupRulesTest, AutoFillServesRequirementsFirstAndSparesTheHurt) {
    EXPECT_EQ(For(2).AutoFill(player.roster, {}), Make("diva robot"));
    EXPECT_EQ(For(3, {"", "Color_Red", "Color_Black"}).AutoFill(player.roster, {}), Make("robot diva"));
    EXPECT_EQ(For(2, {"Rarity_1", "Color_Red"}).AutoFill(player.roster, {}), Make("robot diva"));
    Get("diva")->SetCurrentHP(Get("diva")->HP() / 3);
    EXPECT_EQ(For(3).AutoFill(player.roster, {}), Make("robot chef comet"));
    Get("diva")->SetCurrentHP(0);
    EXPECT_EQ(For(4).AutoFill(player.roster, {}), Make("robot chef comet diva"));
}

TEST_F(LineupRulesTest, AClassOutweighsALittleTalentAndNotMuch) {
    // His class beats the diva's.
    const std::array yeti{std::make_shared<WrestlerItem>("CH_yeti")};
    Get("robot")->SetLevel(9);
    Get("robot")->RestoreFullHealth();
    EXPECT_EQ(For(1).AutoFill(player.roster, yeti), Make("robot"));
    Get("diva")->SetLevel(20);
    Get("diva")->RestoreFullHealth();
    EXPECT_EQ(For(1).AutoFill(player.roster, yeti), Make("diva"));
}

TEST_F(LineupRulesTest, TheCheckNamesWhatKeepsATeamOutOfTheRing) {
    using enum LineupRules::Fault;
    Get("chef")->SetCurrentHP(0);
    Get("comet")->InFightCard = true;
    const std::pair<const char*, LineupRules::Fault> cases[] = {
        {"diva - robot", None},       {"-", Empty},
        {"robot diva chef", TooMany}, {"robot robot", Twice},
        {"robot chef", Injured},      {"robot comet", Unavailable},
        {"robot", RequirementUnmet},  {"diva chef", RequirementUnmet}};
    for (const auto& [team, fault] : cases) EXPECT_EQ(For(2, {"Color_Blue", ""}).Check(Make(team)), fault) << team;
    EXPECT_EQ(For(3).Check(Make("- diva")), None);
}

}  // namespace
