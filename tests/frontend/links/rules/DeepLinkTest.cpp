/*
 * Checks how a link is taken apart into a verb, an id and the keys of a quest. A DeepLink is built
 * from a host and a path: the verb comes from the host, FindVerb looks it up in the table of
 * verbs, and GetId and ReadQuest answer from the path or from that table. The tests build links
 * straight from strings and need neither scene nor player.
 */
#include "frontend/links/rules/DeepLink.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;
using enum ReturnLocation;

namespace {

// "action" has to be the second word, in upper or lower case, while the first word may be
// anything. The verb comes out in lower case and further words are ignored, so
// "x.action.store.extra" gives "store", but "action.store.x" gives no verb because "action" stands
// first.
TEST(DeepLinkTest, TheSecondWordMakesALinkAndTheThirdIsItsVerb) {
    const std::pair<const char*, const char*> cases[] = {
        {"dat.action.store", "store"},
        {"dat.ACTION.Store", "store"},
        {"x.action.store.extra", "store"},
        {"dat.action", ""},
        {"action.store.x", ""},
        {"", ""},
    };
    for (const auto& [host, verb] : cases) EXPECT_EQ(DeepLink(host, "/").verb, verb) << host;
}

// The path is "/first/second" for every row, so the id tells where it came from: "first" was taken
// from the path, and a name such as "DailyGacha" belongs to the verb and wins over the path.
TEST(DeepLinkTest, EachVerbLeadsToItsPlaceAndOpensWhatItOrThePathNames) {
    const struct {
        const char* verb;
        ReturnLocation location;
        const char* id = "";
    } cases[] = {
        {"advert", NotSet},
        {"alliance", Alliance},
        {"alliancehelp", AllianceHelp},
        {"appstore", AppStore},
        {"battle", BattleLog},
        {"book", PVEBook, "first"},
        {"connect", Connect},
        {"factionwar", FactionFeud},
        {"fight", FightMenu},
        {"fightcard", NotSet},
        {"gacha", GachaMain, "first"},
        {"gachamain", GachaMain},
        {"googleplay", AppStore},
        {"grabbag", Offer, "first"},
        {"inbox", Inbox},
        {"inventory", Inventory},
        {"leaderboard", PVPLeaderboard},
        {"loot", GachaMain, "first"},
        {"ltgacha", GachaMain, "DailyGacha"},
        {"milestonerewards", PVPMilestoneReward},
        {"mission", PVEMissions},
        {"missions", Missions},
        {"offer", Offer, "first"},
        {"premgacha", GachaMain, "PremiumGacha"},
        {"purchase", StoreProduct, "first"},
        {"pvedaily", PVEDaily},
        {"questgacha", GachaMain, "VictoryGacha"},
        {"quests", NotSet},
        {"rankrewards", PVPLeaderboardReward},
        {"rbe", RBE, "first"},
        {"rivalries", PVPMain},
        {"road", PVELeague},
        {"roster", Roster, "first"},
        {"settings", Setting},
        {"store", Store},
        {"tournament", PVPMain},
        {"worldmap", PVELeague},
    };
    // A verb that is added to the table without a row here fails at this count.
    EXPECT_EQ(std::size(cases), std::size(DeepLinkVerbs::all));
    for (const auto& [verb, location, id] : cases) {
        SCOPED_TRACE(verb);
        const DeepLink link(fmt::format("dat.action.{}", verb), "/first/second");
        // The assertion ends the test before the next line would dereference a verb that was not
        // found.
        ASSERT_TRUE(link.FindVerb());
        EXPECT_EQ(link.FindVerb()->location, location);
        EXPECT_EQ(link.GetId(), id);
    }
    EXPECT_FALSE(DeepLink("dat.action.survivorStoryLeague", "/").FindVerb());
    EXPECT_EQ(DeepLink("dat.action.roster", "").GetId(), "");
    // An empty first part counts as the first part; the id is not looked for further along the
    // path.
    EXPECT_EQ(DeepLink("dat.action.roster", "//CH_oma").GetId(), "");
}

// Parts between slashes are read one by one and empty ones are skipped. A part without "=" is
// taken as a league, so League_A joins League_B in the order of the path.
TEST(DeepLinkTest, AQuestIsNamedByKeysInAnyOrder) {
    const DeepLink::Quest quest =
        DeepLink("dat.action.quests", "/difficulty=1//quest=Q 1/League_A/league=League_B").ReadQuest();
    EXPECT_EQ(quest.questId, "Q 1");
    EXPECT_EQ(quest.difficulty, 1);
    EXPECT_THAT(quest.leagueIds, ElementsAre("League_A", "League_B"));

    // A difficulty that is no number falls back to 0, and a league key without a value adds no
    // entry.
    const DeepLink::Quest nothing = DeepLink("dat.action.quests", "/difficulty=abc/quest=/league=").ReadQuest();
    EXPECT_EQ(nothing.questId, "");
    EXPECT_EQ(nothing.difficulty, 0);
    EXPECT_THAT(nothing.leagueIds, IsEmpty());
}

}  // namespace
