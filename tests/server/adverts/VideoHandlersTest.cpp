/*
 * Checks that a signed advert receipt is paid once, to its own player, and within the pause, daily
 * limit and order of its placement. `Watch` makes and signs a receipt, `Ask` or `CodeOf` sends it,
 * and `Held` reads the stored balance. Each `Watch` is a new view, so a test of repetition must
 * keep the request and send it again.
 */
#include "core/codecs/Hmac.h"
#include "net/protocol/AdvertRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "server/GameServer.h"
#include "server/HandlerTest.h"
#include "server/battle/LevelState.h"
#include "server/profile/StoredPlayer.h"
#include "services/adverts/rules/VideoReceipt.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::Pair;

namespace {

class VideoHandlersTest : public HandlerTest {
protected:
    // Only the first player gets this level. Somebody who logs in later stays a newcomer, which
    // the signature test relies on.
    VideoHandlersTest() {
        AsHandler([](Call& call) { call.State<LevelState>().currentLevel = 50; });
    }

    RewardVideoRequest Watch(std::string placement) {
        // The counter gives the receipts the ids 1, 2 and so on. The receipt belongs to whoever is
        // `player` at this moment.
        const std::string receipt =
            VideoReceipt{std::to_string(++views), {.playerId = player.id, .placement = std::move(placement)}}.ToText();
        return {receipt, Hmac::Sign(receipt, server->config.storeKey)};
    }

    int CodeOf(const RewardVideoRequest& request) { return Post(request).GetErrorCode(); }

    int Held(std::string_view currencyId) {
        int amount = 0;
        AsHandler([&](Call& call) { amount = StoredPlayer::Of(call).GetCurrencyAmount(currencyId); });
        return amount;
    }

    int views = 0;
};

TEST_F(VideoHandlersTest, AReceiptPaysOnceHoweverOftenItComes) {
    const int before = Held("HardCurrency");
    const RewardVideoRequest watched = Watch("Store");
    EXPECT_THAT(Ask(watched).rewards, ElementsAre(Pair("HardCurrency", 5)));
    // The receipt must be remembered beyond the server's memory and beyond the pause. The second
    // answer names the reward again, but the balance has risen by 5, not 10.
    Restart();
    now += 30h;
    EXPECT_THAT(Ask(watched).rewards, ElementsAre(Pair("HardCurrency", 5)));
    EXPECT_EQ(Held("HardCurrency"), before + 5);
}

TEST_F(VideoHandlersTest, OnlyASignedReceiptOfThePlayerCounts) {
    RewardVideoRequest watched = Watch("Store");
    // One more character changes the signed text while the signature stays the same.
    watched.receipt += " ";
    EXPECT_EQ(CodeOf(watched), ErrorCode::BadRequest);

    watched = Watch("Store");
    // The receipt is still signed correctly, but it names the first player.
    player = LogIn("another device");
    EXPECT_EQ(CodeOf(watched), ErrorCode::BadRequest);
    EXPECT_EQ(CodeOf(Watch("Store")), ErrorCode::NotNow) << "a newcomer's level";
    EXPECT_EQ(CodeOf(Watch("Nowhere")), ErrorCode::UnknownId);
}

TEST_F(VideoHandlersTest, APlacementHasAPauseAndADailyLimit) {
    // The clock starts at 12:00. Views at 12:00 and 16:00 are paid, the one at 20:00 meets the
    // limit of two, and at 12:00 the next day the placement pays again.
    Ask(Watch("Store"));
    EXPECT_EQ(CodeOf(Watch("Store")), ErrorCode::NotNow);
    now += 4h;
    Ask(Watch("Store"));
    now += 4h;
    EXPECT_EQ(CodeOf(Watch("Store")), ErrorCode::LimitReached);
    now += 16h;
    Ask(Watch("Store"));
    const PlayerRecord record = Ask(GetClientDataRequest()).playerData;
    EXPECT_EQ(record.advertLastRewardedTimes.at("Store").to_number<int64_t>(), QZUtils::EpochTime(now));
}

TEST_F(VideoHandlersTest, TheTheaterPlaysItsFilmsInTheirOrderAndThenWaitsForANewSeries) {
    EXPECT_EQ(CodeOf(Watch("Theater2")), ErrorCode::NotNow);
    const int64_t end = Ask(Watch("Theater1")).seriesEnd;
    EXPECT_EQ(end, QZUtils::EpochTime(now + 24h));
    EXPECT_EQ(CodeOf(Watch("Theater1")), ErrorCode::NotNow);
    // The pause follows the first film only: tiles 2 to 5 then play without any wait, and the end
    // of the series does not move.
    now += 2h;
    for (int tile = 2; tile <= 5; ++tile) {
        const VideoRewardMessage answer = Ask(Watch(fmt::format("Theater{}", tile)));
        EXPECT_EQ(std::pair(answer.tileOrder, answer.seriesEnd), std::pair(tile, end));
    }
    EXPECT_EQ(CodeOf(Watch("Theater1")), ErrorCode::NotNow);
    // 2 + 22 hours bring the clock exactly to the end of the series, where a new one may begin.
    now += 22h;
    EXPECT_EQ(Ask(Watch("Theater1")).tileOrder, 1);
    now -= 1000h;
    EXPECT_EQ(Ask(Watch("Theater1")).tileOrder, 1) << "A clock that was ahead keeps no series going.";
}

}  // namespace
