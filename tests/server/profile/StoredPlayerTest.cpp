#include "server/profile/StoredPlayer.h"

#include "core/time/ServerClock.h"
#include "loot/rules/RewardEntry.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/RosterRecords.h"
#include "server/HandlerTest.h"
#include "server/profile/WonBoosts.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class StoredPlayerTest : public HandlerTest {
protected:
    int Held(const std::string& currencyId) { return Ask(GetCurrencyRequest{{currencyId}}).amounts.at(currencyId); }

    void Change(const std::function<void(StoredPlayer&)>& change) {
        AsHandler([&](Call& call) { change(StoredPlayer::Of(call)); });
    }

    std::vector<std::string> GetRoster() {
        std::vector<std::string> ids;
        for (const JsonValue& record : Ask(GetWrestlersRequest{}).wrestlers)
            ids.emplace_back(record.at("ID").as_string());
        return ids;
    }

    static std::vector<std::string> GetTypes(const Envelope& reply) {
        std::vector<std::string> types;
        for (const YKMessageResponse& message : reply.messages) types.push_back(message.type);
        return types;
    }
};

TEST_F(StoredPlayerTest, ANewPlayerStartsWithWhatTheTuningTableSays) {
    EXPECT_EQ(Ask(GetClientDataRequest{}).playerData.clientData, "new");
    EXPECT_EQ(
        Ask(GetAllCurrencyRequest{}).amounts,
        (AmountsById{{"SoftCurrency", 1000}, {"HardCurrency", 50}, {"HealthPack", 5}, {"WrestlerInventorySlot", 20}}));
    EXPECT_THAT(GetRoster(), ElementsAre("CH_comet"));
}

TEST_F(StoredPlayerTest, ASaveIsNeverReplacedByAnOlderOrABrokenOne) {
    Ask(SetClientDataRequest{R"({"n":2})", 200});
    EXPECT_EQ(Post(SetClientDataRequest{R"({"n":1})", 199}).GetErrorCode(), ErrorCode::NotNow);
    EXPECT_EQ(Post(SetClientDataRequest{R"({"n":)", 300}).GetErrorCode(), ErrorCode::BadRequest);
    Restart();
    EXPECT_EQ(Ask(GetClientDataRequest{}).playerData.clientData, R"({"n":2})");
    player = LogIn("another-device");
    EXPECT_EQ(Ask(GetClientDataRequest{}).playerData.clientData, "new");
}

TEST_F(StoredPlayerTest, TheInventoryUpdateStandsBeforeTheAwaitedMessage) {
    const Envelope reply = Post(ConvertCurrencyRequest{"Conversion_HC_to_HP_1", 3});
    ASSERT_THAT(GetTypes(reply), ElementsAre("9000", "3012"));
    const auto update = reply.Read<InventoryUpdateMessage>();
    EXPECT_EQ(WriteJson(update.update), R"({"Currency":{"HardCurrency":[14,-36],"HealthPack":[8,3]}})");
    EXPECT_EQ(update.transaction->at("id").as_string(), reply.Read<CurrencyConvertedMessage>().transactionId);
}

TEST_F(StoredPlayerTest, AConversionCostsWhatTheServersTableSays) {
    const struct {
        ConvertCurrencyRequest request;
        int errorCode, diamondsLeft;
    } cases[] = {
        {{"Nothing"}, ErrorCode::UnknownId, 50},
        {{"Diamonds_80"}, ErrorCode::BadRequest, 50},
        {{"Conversion_HC_to_HP_1", 1'000'000'000}, ErrorCode::TooLittleCurrency, 50},
        {{"Coins_64000", 1280}, ErrorCode::BadRequest, 50},
        {{"Hearts_5", 1}, ErrorCode::BadRequest, 50},
        {{"Conversion_HC_to_SoftCurrency", 1}, 0, 49},
        {{"Conversion_HC_to_SimTickets"}, 0, 29},
        {{"Coins_5000"}, ErrorCode::TooLittleCurrency, 29},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.request.packageId);
        EXPECT_EQ(Post(c.request).GetErrorCode(), c.errorCode);
        EXPECT_EQ(Held("HardCurrency"), c.diamondsLeft);
    }
    EXPECT_EQ(Held("SoftCurrency"), 1001);
    EXPECT_EQ(Held("SimTicket"), 10);
}

TEST_F(StoredPlayerTest, ACraftTakesAllItsInputsOrNone) {
    Give("Gear_Tape_2", 7);
    EXPECT_THAT(GetTypes(Post(CraftRequest{"Craft_Gear_Tape_3"})), ElementsAre("9000"));
    EXPECT_EQ(Post(CraftRequest{"Craft_Gear_Tape_3"}).GetErrorCode(), ErrorCode::TooLittleCurrency);
    EXPECT_EQ(Held("Gear_Tape_2"), 4);
    EXPECT_EQ(Held("SoftCurrency"), 400);
    EXPECT_EQ(Held("Gear_Tape_3"), 1);
}

TEST_F(StoredPlayerTest, HealthPacksGrowBackByWholePeriodsUpToTheBank) {
    const auto timer = [&] { return Ask(GetRegenerationTimersRequest{{"HealthPack"}}).times.at("HealthPack"); };
    now += 24h;
    EXPECT_EQ(timer(), 0);
    Change([](StoredPlayer& state) { state.Charge("HealthPack", 4); });
    const int64_t spentAt = QZUtils::EpochTime(now);
    EXPECT_EQ(timer(), spentAt);

    now += 40min;
    Change([](StoredPlayer& state) { state.Charge("HealthPack", 1); });
    EXPECT_EQ(Held("HealthPack"), 2);
    EXPECT_EQ(timer(), spentAt + 1800) << "The ten minutes toward the next pack are kept";

    now += 240h;
    EXPECT_EQ(Held("HealthPack"), 5);
    Give("HealthPack", 2);
    now += 1h;
    EXPECT_EQ(Held("HealthPack"), 7);
    EXPECT_EQ(timer(), 0);
}

TEST_F(StoredPlayerTest, ASuperstarIsUnlockedOnceAndOnlyInItsFirstForm) {
    EXPECT_EQ(Post(UnlockWrestlerRequest{"CH_lobster"}).GetErrorCode(), ErrorCode::TooLittleCurrency);
    Give("SoftCurrency", 1000);
    Give("Shard_lobster", 500);
    EXPECT_EQ(Post(UnlockWrestlerRequest{"CH_lobster_5"}).GetErrorCode(), ErrorCode::BadRequest);
    EXPECT_THAT(GetRoster(), ElementsAre("CH_comet"));
    Ask(UnlockWrestlerRequest{"CH_lobster"});
    EXPECT_EQ(Post(UnlockWrestlerRequest{"CH_lobster"}).GetErrorCode(), ErrorCode::LimitReached);
    EXPECT_THAT(GetRoster(), ElementsAre("CH_comet", "CH_lobster"));
    EXPECT_EQ(Held("Shard_lobster"), 470);
    EXPECT_EQ(Held("SoftCurrency"), 500);
}

TEST_F(StoredPlayerTest, ARecipeIsNoCheaperWayToASuperstar) {
    Give("SoftCurrency", 1000);
    Give("Shard_lobster", 70);
    Ask(CraftRequest{"Unlock_lobster"});
    Ask(RecruitWrestlerRequest{"Poster_lobster"});
    EXPECT_EQ(Post(CraftRequest{"Unlock_lobster"}).GetErrorCode(), ErrorCode::LimitReached);
    EXPECT_EQ(Held("Shard_lobster"), 40);
    EXPECT_EQ(Held("SoftCurrency"), 500);
}

TEST_F(StoredPlayerTest, APosterRecruitsOnceAndDuplicatesAreConverted) {
    EXPECT_EQ(Post(RecruitWrestlerRequest{"Poster_yeti"}).GetErrorCode(), ErrorCode::NotOwned);
    Give("Poster_yeti", 3);
    Give("Skin_yeti_Gala", 2);
    const JsonObject record = Ask(RecruitWrestlerRequest{"Poster_yeti"}).wrestler;
    EXPECT_EQ(record.at("SkinsOwned"), JsonArray{"Skin_yeti_Gala"});
    EXPECT_EQ(Post(RecruitWrestlerRequest{"Poster_yeti"}).GetErrorCode(), ErrorCode::NotOwned);
    EXPECT_EQ(Held("SkinShardToken"), 25);

    Change([](StoredPlayer& state) {
        const RewardEntry granted = state.Grant("Poster_yeti", 1);
        EXPECT_EQ(granted.ItemRewarded.PosterUsage, PosterUsageType::Dupe);
        EXPECT_EQ(granted.ConvertedToItem->GetItemID(), "Shard_yeti");
        EXPECT_EQ(granted.ConvertedToItem->ItemRewarded.Balance, 30);
    });
    EXPECT_EQ(Ask(GetAllPostersRequest{}).counts.at("Poster_yeti"), 0);
}

TEST_F(StoredPlayerTest, SuperstarsAndWeaponsThatAreChangedInPlaceAreStored) {
    Give("Weapon_Chair_1", 2);
    const std::string uniqueId(Ask(GetAllWeaponsRequest{}).weapons.at(1).at("UniqueID").as_string());
    Change([&](StoredPlayer& state) {
        state.RequireWrestler("CH_comet").Xp = 300;
        state.RequireWrestler("CH_comet").UpdateEquippedWeapon(state.RequireWeapon(uniqueId));
    });
    Change([&](StoredPlayer& state) { state.RequireWeapon(uniqueId)->Xp = 40; });
    Restart();
    Change([&](StoredPlayer& state) {
        const WrestlerItem& comet = state.RequireWrestler("CH_comet");
        EXPECT_EQ(comet.Xp, 300);
        ASSERT_EQ(comet.GetEquippedWeapon(), state.RequireWeapon(uniqueId));
        EXPECT_EQ(comet.GetEquippedWeapon()->Xp, 40);
        state.RemoveWeapon(comet.GetEquippedWeapon());
    });
    EXPECT_EQ(Ask(GetAllWeaponsRequest{}).weapons.size(), 1);
    EXPECT_EQ(Ask(GetWrestlersRequest{}).wrestlers.at(0).at("Weapons"), JsonArray());
}

TEST_F(StoredPlayerTest, ASuperstarWhoseRowIsMissingIsKeptForLater) {
    const JsonObject retired{{"ID", "CH_retired"}, {"Xp", 9}};
    AsHandler([&](Call& call) { call.State<StoredCollection>().wrestlers.push_back(retired); });
    EXPECT_EQ(Ask(UpdateLegacyRosterRequest{}).wrestlers.size(), 1);
    AsHandler([&](Call& call) { EXPECT_THAT(call.State<StoredCollection>().wrestlers, testing::Contains(retired)); });
}

TEST_F(StoredPlayerTest, AWonBoostStartsAtOnceAndASecondOneExtendsIt) {
    const auto win = [this](int seconds) {
        WonBoosts::Run run;
        AsHandler([&](Call& call) {
            StoredPlayer::Of(call).Grant("Boost_Pep", seconds);
            run = call.State<WonBoosts>().runs.at("Boost_Pep");
        });
        return run.end - run.start;
    };
    EXPECT_EQ(win(3600), 3600);
    now += 30min;
    EXPECT_EQ(win(3600), 7200);
    now += 2h;
    EXPECT_EQ(win(60), 60);
}

TEST_F(StoredPlayerTest, AmountsStopAtTheirLimit) {
    for (int i = 0; i < 3; ++i) Give("SoftCurrency", 1'000'000'000);
    EXPECT_EQ(Held("SoftCurrency"), StoredPlayer::largestAmount);
}

TEST_F(StoredPlayerTest, TheDailyTokenComesOnceADay) {
    Ask(GetDailyGachaTokenRequest{});
    now += 23h;
    EXPECT_EQ(Post(GetDailyGachaTokenRequest{}).GetErrorCode(), ErrorCode::NotNow);
    now += 1h;
    Ask(GetDailyGachaTokenRequest{});
    EXPECT_EQ(Held("DailyGachaToken"), 2);
}

TEST_F(StoredPlayerTest, AClockThatWasOnceAheadLocksNothing) {
    const DateTime today = now;
    now += std::chrono::days(400);
    Ask(GetDailyGachaTokenRequest{});
    Ask(SetClientDataRequest{"{}", QZUtils::EpochTimeMillis()});

    now = today;
    Ask(SetClientDataRequest{R"({"n":2})", QZUtils::EpochTimeMillis()});
    Ask(GetDailyGachaTokenRequest{});
    EXPECT_EQ(Post(GetDailyGachaTokenRequest{}).GetErrorCode(), ErrorCode::NotNow);
}

TEST_F(StoredPlayerTest, TheTutorialsResetTopsUpOnceAndTakesNothing) {
    Give("HardCurrency", 900);
    Ask(ResetUserFromTutorialRequest{});
    EXPECT_EQ(Held("HardCurrency"), 950);
    EXPECT_EQ(Ask(GetRankXPRequest{}).xp, 5);
    Change([](StoredPlayer& state) { state.Charge("SoftCurrency", 5000); });
    Ask(ResetUserFromTutorialRequest{});
    EXPECT_EQ(Held("SoftCurrency"), 0);
}

}  // namespace
