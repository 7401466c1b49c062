/*
 * Checks how a transaction survives the way through JSON, what is filled in when fields are left
 * out, how its elapsed time is measured and how a gacha is described. The fixture puts its own
 * clock in place of the device clock, so a test moves time by changing a member, and it captures
 * the log so that warnings can be counted.
 */
#include "services/analytics/rules/GRAnalyticsTransaction.h"

#include <gmock/gmock.h>

#include "core/time/ServerClock.h"
#include "support/LogCapture.h"

namespace {

class GRAnalyticsTransactionTest : public testing::Test {
protected:
    int64_t now = 1000;
    // Reads the member anew on each call, so a later change to it moves the clock. The member is
    // declared first because the clock depends on it.
    const Hold clock = QZUtils::HoldDeviceClock([this] { return QZUtils::EpochToDateTime(now); });
    LogCapture log;
};

TEST_F(GRAnalyticsTransactionTest, ArrivesAsTheServerMadeIt) {
    const GRAnalyticsTransaction sent("battle", "PvE", {{"quest", 7}});
    // The start time travels in the JSON, so these 30 seconds count as elapsed on arrival.
    now += 30;
    const auto received = GRAnalyticsTransaction::FromServer(sent.ToJson());
    EXPECT_EQ(received.ToJson(), sent.ToJson());
    EXPECT_EQ(received.GetElapsedSeconds(), 30);
    EXPECT_TRUE(GRAnalyticsTransaction::FromServer(GRAnalyticsTransaction::IGNORE.ToJson()).ignoreGameTransactions);
    EXPECT_THAT(log.warnings, testing::IsEmpty());
}

TEST_F(GRAnalyticsTransactionTest, FillsInWhatTheServerLeftOutAndWarnsOfUnknownWords) {
    // An empty id counts as left out and is replaced by a new one of 36 characters.
    const auto transaction = GRAnalyticsTransaction::FromServer({{"id", ""}});
    EXPECT_EQ(transaction.id.size(), 36u);
    EXPECT_EQ(transaction.startTime, now);
    EXPECT_EQ(transaction.type, "unknown");
    EXPECT_EQ(log.warnings.size(), 2u);
}

TEST_F(GRAnalyticsTransactionTest, NoTimeHasPassedWithoutAStartOrBeforeIt) {
    EXPECT_EQ(GRAnalyticsTransaction().GetElapsedSeconds(), 0);
    // A start 5 seconds ahead of the clock gives 0 and not -5.
    EXPECT_EQ(GRAnalyticsTransaction::FromServer({{"time", now + 5}}).GetElapsedSeconds(), 0);
}

TEST_F(GRAnalyticsTransactionTest, AGachaIsDescribedByItsKind) {
    const auto describe = [](std::string_view id, bool isLimitedTime) {
        return GRAnalyticsTransaction::CreateGachaGameTransaction(id, "Name", isLimitedTime, 10).description;
    };
    EXPECT_EQ(describe("PVPGacha", false), "PvP");
    EXPECT_EQ(describe("PremiumGacha", true), "Limited Time");
    EXPECT_EQ(describe("Other", false), "");
}

}  // namespace
