/*
 * Checks how the roster screen sorts wrestlers into titled sections, and who is locked in them.
 * The fixture fills a player and a query, each test changes a few of their fields, and List turns
 * the built listing into one line of text per section. The expected lines thus show titles, order,
 * kind and lock at once. The tests also edit rows of the loaded tables, so the fixture loads the
 * tables anew for each test.
 */
#include "roster/rules/RosterListing.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "core/tables/ContentFolder.h"
#include "inventory/tables/BoostData.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/TextTables.h"

using testing::ElementsAre;

namespace {

using Mode = RosterMenuMode;

struct Player : IWrestlerOwner {
    std::vector<WrestlerPtr> wrestlers;
    StringMap<int> amounts;

    std::span<const WrestlerPtr> GetWrestlers() const override { return wrestlers; }
    int GetCurrencyAmount(std::string_view id) const override {
        // An id that was not set counts as an amount of 0.
        return amounts.contains(id) ? amounts.find(id)->second : 0;
    }
};

/// "oma" is owned, "+oma" can be activated, "$oma" is in the loot, "?oma" is secret and "~oma" needs trainers.
/// Brackets lock him.
std::string Describe(const RosterEntry& entry) {
    // The numeric value of the kind picks the mark, so a change in the order of the kinds needs
    // the same change here. The kinds 0 and 4 both go without a mark.
    constexpr const char* marks[] = {"", "~", "+", "$", "", "?"};
    // The group id starts with "SS_", and cutting three characters leaves the short name.
    const std::string text = marks[static_cast<int>(entry.kind)] + entry.wrestler->Form->SSGroupID.substr(3);
    return entry.isLocked ? "[" + text + "]" : text;
}

class RosterListingTest : public testing::Test {
protected:
    RosterListingTest() {
        Tables::LoadAll(ContentFolder::Demo());
        // The tests reach these by position: 0 is comet, 1 is oma and 2 is diva. Level and rarity
        // run in opposite directions, 15, 9 and 2 against comet, diva and oma with their rising
        // rarity, so the sort tests can tell the two apart.
        for (const auto& [id, level] : {std::pair{"CH_comet", 15}, {"CH_oma_3", 2}, {"CH_diva_2", 9}}) {
            player.wrestlers.push_back(std::make_shared<WrestlerItem>(id));
            player.wrestlers.back()->SetOwner(&player);
            player.wrestlers.back()->SetLevel(level);
        }
        // The rest of the cast is kept out of the collection, so that the lists stay short.
        for (const char* key : {"boogie", "lobster", "gardener", "mothwing", "robot", "phantom"})
            GetGroup(key).InventoryPortraitState = SSGroupData::PortraitState::Excluded;
        query.lootEvents["SS_chef"] = "Gacha";
    }

    static SSGroupData& GetGroup(std::string key) {
        // The manager gives out constant rows. The cast changes the row in the shared table
        // itself, so the listing sees the change without being told.
        return const_cast<SSGroupData&>(*SSGroupDataManager::Instance().GetData("SS_" + key));
    }

    /// One line for each section, with its title unless that is a key with the usual prefix.
    std::vector<std::string> List() const {
        std::vector<std::string> lines;
        // The loop binds a member of the temporary listing, which keeps the whole listing alive
        // until the loop ends.
        for (const RosterSection& section : RosterListing::Build(player, query).sections) {
            lines.push_back(ReplaceAll(section.title, "!!ROSTER_SEC_", "") + ":");
            for (const RosterEntry& entry : section.entries) lines.back() += " " + Describe(entry);
        }
        return lines;
    }

    // Declared first and so destroyed last, after the wrestlers and the query that point to table
    // rows.
    TextTables emptiedAtTheEnd;
    Player player;
    RosterQuery query;
};

TEST_F(RosterListingTest, EverybodyStandsInTheSectionOfWhatThePlayerHasOfHim) {
    GetGroup("owl").InventoryPortraitState = SSGroupData::PortraitState::Unknown;
    EXPECT_THAT(List(),
                ElementsAre("OWNED: oma diva comet", "GET_IN_LOOT: $chef", "TO_BE_FOUND: [yeti]", "COMING_SOON: ?owl"));
    // Three owned wrestlers, the chef, the yeti and the secret owl make six; those excluded in the
    // constructor do not count.
    EXPECT_EQ(RosterListing::Build(player, query).collectionCount, 6);

    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    // The exact price is enough to activate the yeti, while the chef is one shard short and stays
    // in the loot section. The owl needs no shards because of its poster, and the poster of oma
    // changes nothing since oma is owned.
    player.amounts["Shard_yeti"] = forms.GetData("CH_yeti")->UnlockShardCost;
    player.amounts["Shard_chef"] = forms.GetData("CH_chef")->UnlockShardCost - 1;
    query.posterForms = {forms.GetData("CH_owl"), forms.GetData("CH_oma")};
    EXPECT_THAT(List(), ElementsAre("OWNED: +owl +yeti oma diva comet", "GET_IN_LOOT: $chef"));
}

TEST_F(RosterListingTest, TheSortOrdersTheFirstSection) {
    // Unreversed, the level sort puts the highest first: 15, 9, 2.
    const std::tuple<SortTypeEnum, bool, std::string> cases[] = {
        {SortTypeEnum::Rarity, true, "OWNED: comet diva oma"},
        {SortTypeEnum::Level, false, "OWNED: comet diva oma"},
        {SortTypeEnum::Level, true, "OWNED: oma diva comet"},
    };
    for (const auto& [sort, isReversed, first] : cases) {
        query.sort = sort;
        query.isReversed = isReversed;
        EXPECT_EQ(List().front(), first);
    }
    query.upgradesFirst = true;
    // The upgrade section leads the list even while it is empty.
    EXPECT_EQ(List().front(), "UPGRADE:");
    query.posterForms = {WrestlerDataManager::Instance().GetData("CH_owl")};
    EXPECT_EQ(List().front(), "UPGRADE: +owl");
}

TEST_F(RosterListingTest, TheCollectionTakesInTheMissingOnesAndKeepsTheLootSection) {
    query.sort = SortTypeEnum::CollectionID;
    for (const auto& [key, number] :
         {std::pair{"comet", 1}, {"owl", 2}, {"diva", 3}, {"chef", 4}, {"oma", 5}, {"yeti", 6}})
        GetGroup(key).CollectionID = number;
    // Owned wrestlers come first by number, 1, 3 and 5, and the missing ones follow with 2, 4 and
    // 6. The chef appears twice, since the loot section remains beside the collection.
    EXPECT_THAT(List(), ElementsAre("COLLECTION: comet diva oma [owl] $chef [yeti]", "GET_IN_LOOT: $chef"));
}

TEST_F(RosterListingTest, ARequirementSplitsTheListAndLocksThoseWhoFailIt) {
    query.slot.mode = Mode::WrestlerSelect;
    query.slot.SetRequirements({"Color_Red", "Rarity_2"});
    // Only diva has both the colour and the rarity asked for. The chef fails as well but is not
    // locked, unlike the owned wrestlers beside him.
    EXPECT_THAT(List(), ElementsAre(testing::MatchesRegex("Fits: Mighty & .+: diva"),
                                    "REQUIREMENT_NOT_MET: [oma] [comet] $chef", "TO_BE_FOUND: [owl] [yeti]"));
}

TEST_F(RosterListingTest, WhoeverOnlyLacksTrainersCanBeTappedToGetThem) {
    query.slot.mode = Mode::WrestlerSelect;
    // One trainer can still be found, so the three are marked but not locked. Nine are out of
    // reach, and the same three get brackets.
    query.slot.SetRequirements({"Trainer:1"});
    EXPECT_EQ(List().front(), "REQUIREMENT_NOT_MET: ~oma ~diva ~comet $chef");
    query.slot.SetRequirements({"Trainer:9"});
    EXPECT_EQ(List().front(), "REQUIREMENT_NOT_MET: [oma] [diva] [comet] $chef");
}

TEST_F(RosterListingTest, AFightCardListsOnlyItsLineUpWithTheInjuredAsDefeated) {
    query.slot.mode = Mode::FightCard;
    // The null stands for an empty place on the card and must be skipped. Oma is owned but not on
    // the card, so the list leaves oma out.
    query.onlyThese = {player.wrestlers[0], nullptr, player.wrestlers[2]};
    player.wrestlers[2]->SetCurrentHP(0);
    EXPECT_THAT(List(), ElementsAre("OWNED: comet", "DEFEATED: [diva]"));
}

TEST_F(RosterListingTest, EngagementsLockAWrestlerOutsideTheirOwnMode) {
    // A place on a fight card locks a wrestler in the plain selection, but not on the card itself
    // or in the defence. An open feud lifts that lock in the selection, yet in the feud's own mode
    // the card still locks. A feud alone locks in the offence and not in its own mode.
    const struct {
        bool inCard, inFeud;
        Mode mode;
        bool isFeudOpen, isLocked;
    } cases[] = {
        {true, false, Mode::WrestlerSelect, false, true},     {true, false, Mode::FightCard, false, false},
        {true, false, Mode::PVP_DefenseSelect, false, false}, {true, true, Mode::WrestlerSelect, true, false},
        {true, true, Mode::FactionFeud, true, true},          {false, true, Mode::FactionFeud, false, false},
        {false, true, Mode::PVP_OffenseSelect, false, true},  {false, true, Mode::WrestlerSelect, true, false},
    };
    WrestlerItem& wrestler = *player.wrestlers[0];
    for (const auto& test : cases) {
        wrestler.InFightCard = test.inCard;
        wrestler.InFactionFeud = test.inFeud;
        const SlotRules rules{.mode = test.mode, .isFeudOpen = test.isFeudOpen};
        // The difference of addresses gives the row's index, which works because the loop variable
        // is a reference into the array.
        EXPECT_EQ(rules.IsLocked(wrestler), test.isLocked) << "case " << &test - cases;
    }
}

TEST_F(RosterListingTest, TheBoostTabGroupsByMatchAndBenefit) {
    const auto makeBoost = [](std::string name, Boost_Event_Type matches, std::string groupId, std::string value,
                              int endDay) {
        // Starting from a loaded row gives sensible values to the fields that are not set below.
        BoostData boost = *BoostDataManager::Instance().GetData("Boost_GoldenOldies");
        boost.Name = name;
        boost.BoostType = "";
        boost.EventAffectType = matches;
        // An empty group id makes a boost for everybody, any other a boost for that single group.
        boost.CharacterType = groupId.empty() ? Boost_Character_Type::All : Boost_Character_Type::Single;
        boost.WrestlerGroupID = groupId;
        boost.BoostResultValue1 = value;
        boost.EndTime = DateTime(std::chrono::days(endDay));
        return boost;
    };
    using enum Boost_Event_Type;
    std::array boosts{makeBoost("Twice", Both, "SS_oma", "10", 5), makeBoost("Same", PVE, "SS_chef", "10", 4),
                      makeBoost("Nobody's", FF, "SS_yeti", "20", 3), makeBoost("Everybody's", All, "", "30", 2),
                      makeBoost("Lasting", All, "SS_diva", "40", 1)};
    boosts[4].DurationType = Boost_Duration_Type::Persistent;
    // The query keeps pointers into the array, so the boosts must stay where they are until the
    // last listing is built.
    for (const BoostData& boost : boosts) query.activeBoosts.push_back(&boost);
    query.tab = RosterTab::LT_Boost;

    // The boosts for oma and the chef share the value 10 and both count in events, so they form
    // one section under the first name. In battles just the one for oma counts. The boost for the
    // yeti gets no section, as the yeti is neither owned nor in the loot, and the persistent one
    // leaves diva among the ordinary owned wrestlers.
    EXPECT_THAT(List(), ElementsAre("!!ALL_GAME_BUFF:", "Everybody's:", "!!EVENT_BUFF:", "Twice: oma $chef",
                                    "!!BATTLE_BUFF:", "Twice: oma", "OWNED: diva comet", "TO_BE_FOUND: [owl] [yeti]"));
    const RosterListing listing = RosterListing::Build(player, query);
    EXPECT_EQ(listing.sections[1].family, "!!ALL_CHARACTER");
    EXPECT_THAT(listing.sections[3].description, testing::Not(testing::HasSubstr("\n")));
    // The merged section ends on day 5 with its first boost, not on day 4 with the other.
    EXPECT_EQ(listing.sections[3].endTime, boosts[0].EndTime);
}

TEST_F(RosterListingTest, TheLinkTabListsTheErasThatSomebodyCouldStillShareWithATeamMate) {
    const WrestlerPtr comet = player.wrestlers[0], oma = player.wrestlers[1], diva = player.wrestlers[2];
    // Each row pairs the team chosen so far with the expected lines. Comet alone could still share
    // Neon Years with diva, so that era is offered; once both are in the team the link is made and
    // the era goes. Oma and comet have no era in common, so each brings one of their own.
    const std::pair<std::vector<WrestlerPtr>, std::vector<std::string>> cases[] = {
        {{}, {"NO_LINK: oma diva comet"}},
        {{comet}, {"Neon Years: diva comet", "NO_LINK: oma"}},
        {{comet, diva}, {"NO_LINK: oma diva comet"}},
        {{oma}, {"Golden Age: oma $chef", "NO_LINK: diva comet"}},
        {{oma, comet}, {"Golden Age: oma $chef", "Neon Years: diva comet"}},
    };
    GetGroup("owl").InventoryPortraitState = GetGroup("yeti").InventoryPortraitState =
        SSGroupData::PortraitState::Excluded;
    query.slot.mode = Mode::WrestlerSelect;
    query.tab = RosterTab::SS_Link;
    for (const auto& [team, expected] : cases) {
        query.slot.teamMates = team;
        std::vector<std::string> lines = List();
        // The loot section is not part of this question, and taking it out keeps the rows short.
        std::erase(lines, "GET_IN_LOOT: $chef");
        EXPECT_EQ(lines, expected);
    }
}

}  // namespace
