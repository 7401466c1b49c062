/*
 * Checks how the rewards of a pull are gathered into result tiles: one for each superstar, with
 * what can be done with him now, and shared ones for everything else. Each test sets the player's
 * roster, shards and held posters to what they are after the pull, writes the rewards as a short
 * text and compares the tiles as text. MakeRewards reads the one notation and Describe writes the
 * other. Further tests look at the shard list of a tile, at who has joined, and at a tile that is
 * refreshed after an activation.
 */
#include "loot/rules/GachaResultTiles.h"

#include "core/util/Strings.h"
#include "superstars/rules/SmallCastTest.h"
#include "superstars/tables/PosterData.h"

namespace {

using testing::ElementsAre;

/// Rewards are written "Shard_ann:30", and a poster is "new Poster_ann" or "dupe Poster_ann".
class GachaResultTilesTest : public SmallCastTest {
protected:
    GachaResultTilesTest() {
        // These three assignments only put the texts in place. ReloadWith comes last, so that the
        // posters are read together with the currencies, groups and wrestlers they depend on.
        tables.files["db_Currency.json"] =
            R"([{"CurrencyID": "SoftCurrency"}, {"CurrencyID": "Tape"}, {"CurrencyID": "Rag"}, {"CurrencyID": "Banana"},
            {"CurrencyID": "Shard_ann", "CurrencyCategory": "CharacterShard"},
            {"CurrencyID": "Shard_bob", "CurrencyCategory": "CharacterShard"},
            {"CurrencyID": "Shard_cat", "CurrencyCategory": "CharacterShard"},
            {"CurrencyID": "Shard_nobody", "CurrencyCategory": "CharacterShard"}])";
        tables.files["db_SSGroup.json"] =
            R"([{"ID": "SS_ann", "d4": "1"}, {"ID": "SS_bob", "d4": "1"}, {"ID": "SS_cat", "d4": "1"},
            {"ID": "SS_dan", "d4": "1"}])";
        tables.files["db_Wrestler.json"] = R"([
            {"ID": "ann", "e8": "SS_ann", "a0": "1", "e5": "2", "f1": "Shard_ann", "f2": "10", "f4": "20"},
            {"ID": "ann2", "e8": "SS_ann", "a0": "2", "e5": "2", "f1": "Shard_ann", "f4": "40"},
            {"ID": "bob", "e8": "SS_bob", "a0": "1", "e5": "1", "f1": "Shard_bob", "f2": "10"},
            {"ID": "cat", "e8": "SS_cat", "a0": "1", "e5": "1", "f1": "Shard_cat", "f2": "10"},
            {"ID": "dan", "e8": "SS_dan", "a0": "1", "e5": "1"}])";
        ReloadWith("db_Poster.json", R"([{"PosterID": "Poster_ann", "WrestlerToUnlock": "ann", "DupeValue": 7},
            {"PosterID": "Poster_bob", "WrestlerToUnlock": "bob"}, {"PosterID": "Poster_cat", "WrestlerToUnlock": "cat"},
            {"PosterID": "Poster_dan", "WrestlerToUnlock": "dan", "DupeValue": 5}, {"PosterID": "Poster_of_nobody"}])");
    }

    static std::vector<RewardEntry> MakeRewards(std::string_view texts) {
        std::vector<RewardEntry> rewards;
        for (const std::string& text : SplitTrimmed(texts, ',')) {
            // An empty list of rewards can still yield one empty piece, which must not become a
            // reward.
            if (text.empty()) continue;
            const bool isNew = text.starts_with("new ");
            const bool isDuplicate = text.starts_with("dupe ");
            // The prefix is cut off, four characters for a new poster and five for a duplicate,
            // and the rest goes to RewardEntry, with an amount such as ":30" still in it. A poster
            // without a prefix has the usage None.
            RewardEntry& reward = rewards.emplace_back(text.substr(isNew ? 4 : isDuplicate ? 5 : 0));
            reward.ItemRewarded.PosterUsage = isNew         ? PosterUsageType::New
                                              : isDuplicate ? PosterUsageType::Dupe
                                                            : PosterUsageType::None;
        }
        return rewards;
    }

    /// "Activate ann 12+5/10: ..." stands for 12 shards held, 5 of them from the pull, and 10 needed.
    static std::string Describe(const GachaResultTileData& tile) {
        std::string text;
        // Tiles without a form hold the rewards that belong to no superstar, and only their ids
        // are written.
        if (tile.Form) {
            text = fmt::format("{} {} {}+{}/{}: ", tile.Mode ? GetEnumName(*tile.Mode) : "-", tile.Form->ID,
                               tile.InventoryShardAmount, tile.GachaShardAmount, tile.ShardCost);
        }
        for (const RewardEntry& reward : tile.RewardEntries) text += reward.GetItemID() + " ";
        // Removes the space behind the last id. It needs a tile with at least a form or one
        // reward, since an empty text has nothing to take away.
        text.pop_back();
        return text;
    }

    std::vector<GachaResultTileData> Make(std::string_view rewards) const {
        return GachaResultTiles::Make(MakeRewards(rewards), player, posters);
    }
    std::vector<std::string> List(std::string_view rewards) const {
        std::vector<std::string> texts;
        for (const GachaResultTileData& tile : Make(rewards)) texts.push_back(Describe(tile));
        return texts;
    }

    // The posters the player holds and has not used yet. Empty unless a test adds one.
    std::vector<const PosterData*> posters;
};

TEST_F(GachaResultTilesTest, ASuperstarsTileSaysWhatCanBeDoneWithHimNow) {
    struct Case {
        const char* owned;
        const char* heldPoster;
        int shards;
        const char* rewards;
        const char* tile;
    };
    // The shards held already include those of the pull: 9 with 4 from the pull stay below 10,
    // while 10 are enough. A held poster lowers the cost to 0, but only if it is his own. In the
    // long case the gain is 4 for the shards and 7 for the duplicate, so 11. For ann2 there is no
    // further promotion, so even 99 shards lead to nothing. Poster_dan has a duplicate value of 5,
    // but its superstar has no shards to count it in.
    const Case cases[] = {
        {"", "", 9, "Shard_ann:4", "- ann 9+4/10: Shard_ann"},
        {"", "", 10, "Shard_ann:4", "Activate ann 10+4/10: Shard_ann"},
        {"", "Poster_ann", 3, "Shard_ann:3", "PosterActivate ann 3+3/0: Shard_ann"},
        {"", "Poster_bob", 3, "Shard_ann:3", "- ann 3+3/10: Shard_ann"},
        // A new poster comes to the front and is worth no shards; a duplicate is worth its value.
        {"", "", 9, "Shard_ann:4, dupe Poster_ann, new Poster_ann",
         "PosterActivate ann 9+11/0: Poster_ann Shard_ann Poster_ann"},
        {"ann", "", 19, "dupe Poster_ann", "- ann 19+7/20: Poster_ann"},
        {"ann", "", 20, "dupe Poster_ann", "Promote ann 20+7/20: Poster_ann"},
        {"ann2", "", 99, "Shard_ann:9", "- ann2 99+9/0: Shard_ann"},
        {"dan", "", 0, "dupe Poster_dan", "- dan 0+0/0: Poster_dan"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.tile);
        // All cases share one player, so the roster and the posters are emptied and the shards
        // overwritten before each.
        player.roster.clear();
        if (*each.owned) player.Recruit(each.owned);
        posters.clear();
        if (*each.heldPoster) posters.push_back(PosterDataManager::Instance().GetData(each.heldPoster));
        player.amounts["Shard_ann"] = each.shards;
        EXPECT_THAT(List(each.rewards), ElementsAre(each.tile));
    }
}

TEST_F(GachaResultTilesTest, WhoeverCanBeActivatedOrPromotedComesFirstAndOtherRewardsLast) {
    player.Recruit("ann");
    player.amounts = {{"Shard_ann", 20}, {"Shard_bob", 1}, {"Shard_cat", 10}};
    // Cat has exactly the 10 shards for an activation and ann exactly the 20 for a promotion; bob
    // has 1 of 10 and follows them. Ann's two rewards share a tile with a gain of 2. Shard_nobody
    // is a character shard too, but no wrestler uses it, so it ends up among the other rewards.
    EXPECT_THAT(List("Tape, Shard_bob, Shard_ann, Poster_of_nobody, Shard_cat, Shard_nobody, Shard_ann"),
                ElementsAre("Activate cat 10+1/10: Shard_cat", "Promote ann 20+2/20: Shard_ann Shard_ann",
                            "- bob 1+1/10: Shard_bob", "Poster_of_nobody Shard_nobody Tape"));
    // An activation by poster goes before one by shards, although the shard was pulled first.
    EXPECT_THAT(List("Shard_cat, new Poster_bob"),
                ElementsAre("PosterActivate bob 1+0/0: Poster_bob", "Activate cat 10+1/10: Shard_cat"));
}

TEST_F(GachaResultTilesTest, OtherRewardsAreSortedAndCutIntoFives) {
    EXPECT_THAT(List("Tape, Rag, Tape, Rag, Tape"), ElementsAre("Rag Rag Tape Tape Tape"));
    // Twelve rewards give tiles of 5, 5 and 2. The currencies are sorted by id, and Chair, which
    // is not in the currency table, comes after them in spite of its first letter.
    EXPECT_THAT(List("Tape, Rag, Chair, Tape, Rag, Tape, Rag, SoftCurrency, Rag, Tape, Rag, Rag"),
                ElementsAre("Rag Rag Rag Rag Rag", "Rag SoftCurrency Tape Tape Tape", "Tape Chair"));
    EXPECT_THAT(List(""), testing::IsEmpty());
}

TEST_F(GachaResultTilesTest, TheLastShardsOnATileStandForAllThatHaveNoRoom) {
    const auto list = [this](std::string_view rewards) {
        std::string text;
        for (const auto& [shards, furtherRewards] : Make(rewards).front().ListShards())
            text += fmt::format("{}:{}+{} ", shards.GetItemID(), shards.Amount, furtherRewards);
        return text;
    };
    // Five entries fit. The first four stand for themselves, and the fifth adds up the rest: 5, 6,
    // 7 for the duplicate poster and 8 make 26, with 3 rewards behind the one it names.
    EXPECT_EQ(list("Shard_ann:1, Shard_ann:2, Shard_ann:3, Shard_ann:4, Shard_ann:5, Shard_ann:6, dupe Poster_ann, "
                   "Shard_ann:8"),
              "Shard_ann:1+0 Shard_ann:2+0 Shard_ann:3+0 Shard_ann:4+0 Shard_ann:26+3 ");
    // A new poster leaves room for three entries, so the third joins 3 and 4 into 7 and counts one
    // further reward.
    EXPECT_EQ(list("Shard_ann:1, Shard_ann:2, new Poster_ann, Shard_ann:3, Shard_ann:4"),
              "Shard_ann:1+0 Shard_ann:2+0 Shard_ann:7+1 ");
    EXPECT_EQ(list("new Poster_ann"), "");
    EXPECT_EQ(list("dupe Poster_dan"), "") << "He has no shards.";
}

TEST_F(GachaResultTilesTest, ATileTellsWhoHasJoinedWithThePull) {
    // A new poster alone is not enough; he must be in the roster as well.
    EXPECT_FALSE(Make("new Poster_ann").front().HasJoined);
    player.Recruit("ann");
    EXPECT_TRUE(Make("new Poster_ann").front().HasJoined);
    // The server has taken ten of the shards for him.
    player.amounts["Shard_ann"] = 2;
    EXPECT_TRUE(Make("Shard_ann:12").front().HasJoined);
    player.amounts["Shard_ann"] = 12;
    EXPECT_FALSE(Make("Shard_ann:12").front().HasJoined);
}

TEST_F(GachaResultTilesTest, AfterAnActivationTheTileOffersItNoLongerAndShowsNoGain) {
    player.amounts["Shard_ann"] = 12;
    GachaResultTileData tile = Make("Shard_ann:12").front();
    EXPECT_EQ(Describe(tile), "Activate ann 12+12/10: Shard_ann");
    player.Recruit("ann");
    player.amounts["Shard_ann"] = 2;
    // Refresh changes the tile in place. The rewards stay, the gain drops to 0, and the count is
    // now measured against the 20 shards for his promotion instead of the 10 for his activation.
    GachaResultTiles::Refresh(tile, player, posters);
    EXPECT_EQ(Describe(tile), "- ann 2+0/20: Shard_ann");
}

}  // namespace
