/*
 * Checks how the text of an unlock condition is read, tested and put into words. The text is a
 * comma-separated list of group ids and of keys with a least value. Most tests hold it against one
 * fixed subject; the last one loads a small table, because the player's level is shown to the user
 * as a rank.
 */
#include "roster/rules/UnlockCondition.h"

#include <gmock/gmock.h>

#include "superstars/rules/SmallCastTest.h"
#include "support/LogCapture.h"

namespace {

using testing::ElementsAre;
using testing::FieldsAre;

constexpr UnlockSubject oma{.groupID = "SS_oma", .level = 10, .gearLevel = 2, .rarity = 3, .playerLevel = 20};

TEST(UnlockConditionTest, EveryItemMustHold) {
    // Several group ids are alternatives, while every key has to hold, and a value equal to the
    // limit is enough. Keys may be written in capitals. The subject sets no weapon level, so even
    // wlevel:0 fails.
    const std::pair<const char*, bool> cases[] = {
        {"", true},          {"SS_oma, Level:10, gear:2, rarity:3, plevel:20", true},
        {"level:11", false}, {"gear:3", false},
        {"rarity:4", false}, {"plevel:21", false},
        {"SS_yeti", false},  {"SS_yeti, SS_oma", true},
        {"wlevel:0", false},
    };
    for (const auto& [text, holds] : cases) EXPECT_EQ(UnlockCondition(text).IsUnlocked(oma), holds) << text;
    EXPECT_TRUE(UnlockCondition("wlevel:3").IsUnlocked({.weaponLevel = 3}));
    EXPECT_FALSE(UnlockCondition("wlevel:3").IsUnlocked({.weaponLevel = 2}));
}

TEST(UnlockConditionTest, ASlipOfTheDesignerIsReported) {
    // A value that is no number is reported but does not block the unlock. A misspelt key or an
    // empty item is reported and does.
    const std::pair<const char*, bool> cases[] = {
        {"level:ten", true}, {"level :1", false}, {" ", false}, {"level:1,", false}};
    for (const auto& [text, holds] : cases) {
        const LogCapture log;
        EXPECT_EQ(UnlockCondition(text).IsUnlocked(oma), holds) << text;
        EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr(text)));
    }
}

TEST(UnlockConditionTest, OneKeyCanBeAskedAlone) {
    const UnlockCondition condition("rarity:5, plevel:20");
    EXPECT_TRUE(condition.IsUnlocked(oma, "plevel"));
    EXPECT_FALSE(condition.IsUnlocked(oma, "rarity"));
    // A key the condition does not mention gets a no, unless the condition is empty as in the next
    // line.
    EXPECT_FALSE(condition.IsUnlocked(oma, "level"));
    EXPECT_TRUE(UnlockCondition().IsUnlocked(oma, "level"));
    // Level 10 would do, but the group is still checked when one key is asked for.
    EXPECT_FALSE(UnlockCondition("SS_yeti, level:1").IsUnlocked(oma, "level"));
    EXPECT_FALSE(UnlockCondition("wlevel:1").IsUnlocked({.weaponLevel = 2}, "wlevel"));
}

TEST(UnlockConditionTest, RequirementsAreListedInTheirOrder) {
    const UnlockCondition condition("SS_oma, GEAR:2, wlevel:4, level:30");
    EXPECT_THAT(condition.GetConditionDict(),
                ElementsAre(FieldsAre("gear", 2), FieldsAre("wlevel", 4), FieldsAre("level", 30)));
    // The weapon level is in the list above but left out of the text, as is the group.
    EXPECT_EQ(condition.GetConditionText(), "!!MOVES_REQ_GEAR_LEVEL 2 & !!MOVES_REQ_VORN_LEVEL 30");
    EXPECT_EQ(condition.GetConditionCharacterLevel(), 30);
    // Without a level among the requirements the answer is -1.
    EXPECT_EQ(UnlockCondition("gear:2").GetConditionCharacterLevel(), -1);
}

using RankConditionTest = SmallCastTest;

TEST_F(RankConditionTest, ThePlayersRankIsToldInStars) {
    ReloadWith("db_XPTables.json", R"([{"Level": "1", "PlayerRank": "0"}, {"Level": "2", "PlayerRank": "15"}])");
    // Level 2 begins at rank 15, and that rank is what the text names.
    EXPECT_EQ(UnlockCondition("plevel:2").GetConditionText(), "!!MOVES_REQ_PLAYER_LEVEL 15");
}

}  // namespace
