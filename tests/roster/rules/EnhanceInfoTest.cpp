/*
 * Checks what the next promotion of a wrestler is said to bring, and how the level limit is worded
 * while the coach's rank holds it down.
 */
#include "roster/rules/EnhanceInfo.h"

#include <gmock/gmock.h>

#include "core/tables/ContentFolder.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/TextTables.h"

namespace {

using enum EnhanceInfo::InfoType;
using testing::ElementsAre;

std::vector<EnhanceInfo::InfoType> GetTypes(const WrestlerItem& wrestler) {
    std::vector<EnhanceInfo::InfoType> types;
    for (const EnhanceInfo& gain : GetSSEnhanceInfoAtNextRarity(wrestler)) types.push_back(gain.Type);
    return types;
}

TEST(EnhanceInfoTest, APromotionNamesItsNewMovesOrElseTheMovesLimit) {
    const TextTables emptiedAtTheEnd;
    Tables::LoadAll(ContentFolder::Demo());
    WrestlerItem oma("CH_oma_4");
    // With the moves of the next form already in place the promotion has no new move to name, so
    // the higher move level is listed instead.
    oma.moves.InnateCards = WrestlerItem("CH_oma_5").moves.InnateCards;
    EXPECT_THAT(GetTypes(oma), ElementsAre(MaxLevel, NewMoveLevel));

    // Two emptied places make two new moves, and the move level is then left out.
    oma.moves.InnateCards[1] = oma.moves.InnateCards[2] = nullptr;
    EXPECT_THAT(GetTypes(oma), ElementsAre(MaxLevel, NewMove, NewMove));
    EXPECT_THAT(GetTypes(WrestlerItem("CH_oma_5")), ElementsAre());
}

TEST(EnhanceInfoTest, TheLevelLimitSaysWhileTheCoachsRankHoldsItDown) {
    struct Coach : IWrestlerOwner {
        int rank = 0;
        int GetRankLevel() const override { return rank; }
    } coach;
    const TextTables emptiedAtTheEnd;
    Tables::LoadAll(ContentFolder::Demo());
    const WrestlerItem comet("CH_comet_2");
    // A rank of 2 still allows level 25, a rank of 27 allows 27, and at 30 the hint disappears.
    for (const auto& [rank, text] :
         {std::pair(2, "30, now 25 (win stars for more)"), {27, "30, now 27 (win stars for more)"}, {30, "30"}}) {
        coach.rank = rank;
        EXPECT_EQ(DescribeMaxLevel(comet, coach), text);
    }
}

}  // namespace
