#include "net/protocol/EventRecords.h"
#include "net/protocol/LevelRecords.h"
#include "server/HandlerTest.h"

using testing::ElementsAre;
using testing::Pair;

namespace {

/// It is Monday noon: the pancake event has just begun, and runs until Thursday noon.
class PlayerEventsTest : public HandlerTest {
protected:
    /// The progress that a reply tells, by event.
    static std::map<std::string, EventProgressRecord> ListChanges(const Envelope& reply) {
        std::map<std::string, EventProgressRecord> changes;
        for (const YKMessageResponse& message : reply.messages) {
            if (message.type != EventProgressChangedMessage::type) continue;
            for (const EventProgressRecord& record : message.Read<EventProgressChangedMessage>().progress)
                changes[record.eventID] = record;
        }
        return changes;
    }

    EndLevelRequest PlayLevel(const std::string& levelId, bool won, JsonObject pieces, JsonObject matches = {}) {
        return {.attemptId = Ask(StartLevelRequest{.levelId = levelId}).attemptId,
                .levelId = levelId,
                .stars = won ? 3 : 0,
                .win = won,
                .playDetails = {{"blast_block_info", std::move(pieces)}, {"blast_combo_info", std::move(matches)}}};
    }
};

TEST_F(PlayerEventsTest, AWonLevelCountsOnce) {
    const EndLevelRequest lost = PlayLevel("Level1", false, {{"Red", "90"}});
    EXPECT_TRUE(ListChanges(Post(lost)).empty());

    const EndLevelRequest won = PlayLevel("Level1", true, {{"Red", "50"}}, {{"3", "20"}, {"5", "2"}, {"7", "1"}});
    const EventProgressRecord progress = ListChanges(Post(won))["Event_Pancakes"];
    EXPECT_EQ(progress.score, 20 + 3 * 5 + 3 * 4) << "The win, its stars, and the matches of five or more.";
    EXPECT_THAT(progress.bonusPoints, ElementsAre(Pair("BonusRed", 50)));
    EXPECT_TRUE(ListChanges(Post(won)).empty()) << "The same report came again.";

    const EndLevelRequest next = PlayLevel("Level2", true, {{"Red", "30"}});
    const EventProgressRecord later = ListChanges(Post(next))["Event_Pancakes"];
    EXPECT_EQ(later.score, progress.score + 20 + 3 * 5 + 15) << "The bonus objective is complete.";
    EXPECT_THAT(later.bonusPoints, ElementsAre(Pair("BonusBelts", 0)));
    EXPECT_THAT(later.claimableMilestones, ElementsAre(1001));
}

TEST_F(PlayerEventsTest, AReportThatClaimsTheImpossibleIsCutShort) {
    const EndLevelRequest won = PlayLevel("Level1", true, {{"Red", "999999999"}}, {{"5", "999999999"}});
    EXPECT_LT(ListChanges(Post(won))["Event_Pancakes"].score, 10'000);
}

}  // namespace
