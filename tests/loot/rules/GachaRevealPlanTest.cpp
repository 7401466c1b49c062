/*
 * Checks the order of the cards that reveal a pull and the counters, stars and announcements on
 * each. The plan is given the rewards and what the player owns after the pull, so the counts
 * before it have to be worked out backwards. Each case is a row of short texts: ReadReward turns
 * them into rewards, Puller plays the owner, and Describe writes each card as a line to compare.
 */
#include "loot/rules/GachaRevealPlan.h"

#include <fmt/format.h>

#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"

namespace {

using testing::ElementsAreArray;

/// What the player has after the pull.
class Puller : public IWrestlerOwner {
public:
    // The comparison std::less<> lets the map be searched with a string_view without making a
    // string of it first.
    Puller(std::map<std::string, int, std::less<>> amounts, const std::vector<std::string>& wrestlerIds)
        : amounts(std::move(amounts)) {
        for (const std::string& id : wrestlerIds) wrestlers.push_back(std::make_shared<WrestlerItem>(id));
    }

    int GetCurrencyAmount(std::string_view id) const override {
        const auto found = amounts.find(id);
        // A currency the case does not mention counts as zero.
        return found == amounts.end() ? 0 : found->second;
    }
    std::span<const WrestlerPtr> GetWrestlers() const override { return wrestlers; }

private:
    std::map<std::string, int, std::less<>> amounts;
    std::vector<WrestlerPtr> wrestlers;
};

/// "Shard_oma:10", "Poster_oma new", or "Poster_oma dupe Shard_oma:10" for one that became ten shards.
RewardEntry ReadReward(std::string_view text) {
    const size_t space = text.find(' ');
    if (space == text.npos) return RewardEntry(text);
    const std::string_view id = text.substr(0, space);
    const std::string_view usage = text.substr(space + 1);
    if (usage == "new") return RewardEntry(id, 1, {.posterUsage = PosterUsageType::New});
    // A duplicate has to name what it became. Without a second space, npos + 1 wraps to 0 and the
    // word "dupe" itself would be read as the item.
    RewardEntry duplicate(id, 1, {.posterUsage = PosterUsageType::Dupe});
    duplicate.ConvertedToItem = std::make_shared<RewardEntry>(usage.substr(usage.find(' ') + 1));
    return duplicate;
}

/// The id; whether a superstar's display goes or comes; the count before and after, the next threshold and his stars;
/// and what is announced.
std::string Describe(const GachaRevealItem& card) {
    std::string text = card.rewardEntry.GetItemID();
    if (card.hideCurrentVornDisplay) text += " hide";
    if (card.showNewVornDisplay) text += " show";
    // A superstar's card shows its counter even if nothing was added, as in "0-0" for a new
    // poster. Other cards show one only for a positive value.
    if (card.awardedCurrency && (card.IsCharacter() || card.awardedValue > 0))
        text += fmt::format(" {}-{}", card.startingCounterValue, card.endingCounterValue);
    if (card.IsCharacter()) text += fmt::format("/{} *{}", card.totalCounterValue, card.numStars);
    if (card.isNowActivatable) text += " joins";
    if (card.isNowPromotable) text += " rises";
    return text;
}

struct Case {
    const char* name;
    // The amounts after the whole pull. With 22 shards held and 5, 8 and 2 pulled, the first card
    // has to start at 7.
    std::map<std::string, int, std::less<>> heldAfterwards;
    std::vector<std::string> roster;
    std::vector<std::string> rewards;
    std::vector<std::string> cards;
};

// A card rises when its own shards cross the threshold: 12-20 passes 15, and 20-22 no longer does.
// If the newcomer's shards were spent already, they are added back, so 4 held and 20 taken make
// 24, and 14 before the 10 pulled. For several promotions the card shows the highest threshold
// reached, 55 rather than 15. A later superstar's card first hides the display of the one before.
// With all stars there is no next threshold, which is written as 0.
const std::vector<Case> cases{
    {"one thing", {{"SoftCurrency", 500}}, {}, {"SoftCurrency:500"}, {"SoftCurrency"}},
    {"the shards of one superstar follow each other, and he is announced once",
     {{"Shard_oma", 22}, {"Shard_chef", 3}},
     {"CH_oma", "CH_chef"},
     {"Shard_oma:5", "HardCurrency:5", "Shard_oma:8", "Shard_chef:3", "Shard_oma:2"},
     {"Shard_oma show 7-12/15 *1", "Shard_oma 12-20/15 *1 rises", "Shard_oma 20-22/15 *1", "HardCurrency",
      "Shard_chef hide show 0-3/15 *1"}},
    {"a poster is enough, whatever the shards",
     {{"Shard_phantom", 8}},
     {},
     {"Poster_phantom new", "Weapon_Chair_1", "Shard_phantom:5"},
     {"Poster_phantom show 3-3/50 *3 joins", "Shard_phantom 3-8/50 *3", "Weapon_Chair_1"}},
    {"a newcomer's second poster does not announce him again",
     {{"Shard_phantom", 10}},
     {},
     {"Poster_phantom new", "Poster_phantom dupe Shard_phantom:10"},
     {"Poster_phantom show 0-0/50 *3 joins", "Poster_phantom 0-10/50 *3"}},
    {"the server has turned the complete shards into the poster already",
     {{"Shard_oma", 4}},
     {},
     {"Shard_oma:10"},
     {"Shard_oma show 14-24/20 *1 joins"}},
    {"second copies become shards and cloth",
     {{"Shard_oma", 12}, {"SkinShardToken", 30}},
     {"CH_oma"},
     {"Poster_oma dupe Shard_oma:10", "Skin_oma_Gala dupe SkinShardToken:25"},
     {"Poster_oma show 2-12/15 *1", "Skin_oma_Gala 5-30"}},
    {"shards for several promotions",
     {{"Shard_oma", 60}},
     {"CH_oma"},
     {"Shard_oma:50"},
     {"Shard_oma show 10-60/55 *2 rises"}},
    {"more shards than the last promotion takes",
     {{"Shard_oma", 170}},
     {"CH_oma_4"},
     {"Shard_oma:20"},
     {"Shard_oma show 150-170/160 *4 rises"}},
    {"who has all his stars rises no further",
     {{"Shard_oma", 500}},
     {"CH_oma_5"},
     {"Shard_oma:10"},
     {"Shard_oma show 490-500/0 *5"}},
};

TEST(GachaRevealPlanTest, EachCardShowsWhatItChanged) {
    // The tables have to be there before the rewards and wrestlers are made from their ids, and
    // must outlast the plan.
    const DemoTables tables;
    for (const Case& example : cases) {
        SCOPED_TRACE(example.name);
        std::vector<RewardEntry> rewards;
        for (const std::string& text : example.rewards) rewards.push_back(ReadReward(text));
        // The owner is a temporary that is gone after this statement, so the cards can be read
        // afterwards only if they hold no reference to it. The rewards live on until the end of
        // the round.
        const GachaRevealPlan plan(rewards, Puller(example.heldAfterwards, example.roster));
        std::vector<std::string> cards;
        for (const GachaRevealItem& card : plan.items) cards.push_back(Describe(card));
        EXPECT_THAT(cards, ElementsAreArray(example.cards));
    }
}

}  // namespace
