#include "core/params/MiscParams.h"
#include "core/util/Guid.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/UserFolder.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/StoreRecords.h"
#include "profile/FirstTimeBootstrap.h"
#include "profile/RankupRewardNoticeNode.h"
#include "profile/StackCountManager.h"
#include "profile/tables/PlayerRankRewardsData.h"
#include "services/platform/IAdverts.h"
#include "store/contracts/CashContracts.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

using testing::ElementsAre;
using Kind = StackCountManager::CountStackType;
using Delta = StackCountManager::DeltaType;

/// The features around the profile, as each test sets them.
struct Features : Component, IAdverts, ITutorial {
    std::optional<RewardTiming> FindRewardTiming(std::string_view) const override { return timing; }
    std::optional<GRAdsPlacementInfo> FindPlacementInfo(std::string_view) const override { return limits; }
    bool IsFTUEComplete() const override { return !completeBlocks; }
    bool IsBlockComplete(std::string_view id) const override {
        return !completeBlocks || completeBlocks->find(id) != std::string::npos;
    }

    std::optional<RewardTiming> timing;
    std::optional<GRAdsPlacementInfo> limits;
    /// None for a player who is through with the tutorial.
    std::optional<std::string> completeBlocks;
};

class AccountTest : public ProfileTest {
protected:
    Features& features = *screen->AddComponent<Features>();
    StackCountManager& badges = *StackCountManager::Instance();
    Object listener;
};

TEST_F(AccountTest, TheDeviceKeepsItsNameWhateverHappensToThePreferences) {
    EXPECT_EQ(account.PlayerName.size(), 36);
    Preferences::DeleteAll();
    EXPECT_EQ(LoginIdentity::LoadPlayerName(), account.PlayerName);

    LoginIdentity::ResetPlayerName();
    Preferences::SetString("lastUserName", account.PlayerName);
    EXPECT_EQ(LoginIdentity::LoadPlayerName(), account.PlayerName) << "as earlier versions kept it";
    Preferences::DeleteAll();
    EXPECT_EQ(LoginIdentity::LoadPlayerName(), account.PlayerName);
}

TEST_F(AccountTest, ADamagedNameIsNone) {
    const std::string& whole = account.PlayerName;
    for (const std::string& damaged :
         {std::string(36, '\0'), whole.substr(0, 20), whole + whole, std::string("fb_42")}) {
        ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("lastUserName"), damaged));
        EXPECT_EQ(LoginIdentity::LoadPlayerName(), "") << damaged;
        LoginIdentity::ResetPlayerName();
        Preferences::SetString("lastUserName", damaged);
        EXPECT_EQ(LoginIdentity::LoadPlayerName(), "") << damaged;
    }
}

TEST_F(AccountTest, ADamagedNameIsReplacedByTheOneThatWorkedLast) {
    const std::string name = account.PlayerName;
    const auto spoil = [](std::string text) {
        text[9] = text[9] == '0' ? '1' : '0';
        return text;
    };
    const auto load = [](const char* file, std::string_view text) {
        EXPECT_TRUE(WriteFileAtomically(UserFolder::Locate(file), text));
        return LoginIdentity::LoadPlayerName();
    };
    LoginIdentity::KeepPlayedName(name);
    for (const std::string& damaged : {spoil(name), std::string(36, '\0'), name.substr(0, 20), std::string()})
        EXPECT_EQ(load("lastUserName", damaged), name) << damaged;
    const std::string other = NewGuid();
    EXPECT_EQ(load("lastUserName", other), other) << "The player has put the file of another account there.";

    LoginIdentity::KeepPlayedName(name);
    const std::string copy = ReadWholeFile(UserFolder::Locate("playedUserName")).value();
    for (const std::string& damaged : {spoil(copy), std::string(36, '\0'), copy.substr(0, 36), std::string()})
        EXPECT_EQ(load("playedUserName", damaged), name) << damaged;
}

TEST_F(AccountTest, AFactionCanBeAskedAgainAfterAWhile) {
    account.Social.SaveJoinRequest("f");
    now += 60 * MiscParams::FactionJoinRequestBlockMin() - 1;
    EXPECT_FALSE(account.Social.CanMakeNewRequest("f"));
    EXPECT_TRUE(account.Social.CanMakeNewRequest("g"));
    ++now;
    EXPECT_TRUE(account.Social.CanMakeNewRequest("f"));
}

TEST_F(AccountTest, APlacementWaitsForItsCooldownItsTimeFrameAndItsLifetime) {
    AdvertCounters& adverts = account.Adverts;
    features.timing = {.cooldownMinutes = 120, .AllowedViewsTimeFrameInHours = 3};
    features.limits = {.rateLimit = 2, .lifetimeLimit = 3};
    adverts.AdvertLastRewardedTime = static_cast<uint32_t>(now - 600);
    adverts.WatchedAdvert("Home");
    EXPECT_EQ(adverts.GetAdvertAvailableRewardTime("Home"), 6600);

    now += 10'700;
    adverts.WatchedAdvert("Home");
    adverts.CheckResetAdvertCountTimeFrame("Home");
    EXPECT_EQ(adverts.GetAdvertAvailableRewardTime("Home"), 100) << "The second view does not move the frame's end";
    EXPECT_TRUE(adverts.AnyMainMenuAdPlacementActiveOrOnCooldown());

    now += 100;
    adverts.CheckResetAdvertCountTimeFrame("Home");
    EXPECT_EQ(adverts.GetAdvertCountsThisTimeFrame("Home"), 0);
    adverts.WatchedAdvert("Home");
    EXPECT_EQ(adverts.GetAdvertAvailableRewardTime("Home"), AdvertCounters::never);
    EXPECT_FALSE(adverts.IsAdPlacementActiveOrOnCooldown("Home"));
}

TEST_F(AccountTest, AClockThatWasAheadLocksNoVideo) {
    AdvertCounters& adverts = account.Adverts;
    features.timing = {.cooldownMinutes = 120, .AllowedViewsTimeFrameInHours = 3};
    features.limits = {.rateLimit = 1};
    now += 1'000'000;
    adverts.AdvertLastRewardedTimeDict["Home"] = now;
    adverts.WatchedAdvert("Home");
    now -= 1'000'000;
    EXPECT_EQ(adverts.GetAdvertAvailableRewardTime("Home"), 0);
}

TEST_F(AccountTest, AContractDropsItsBagsOneIntervalApart) {
    EXPECT_FALSE(GRCashContract::FromServer({.contractId = "unknown"}));
    account.CashContract = GRCashContract::FromServer({.contractId = "Contract_Week", .claims = 5});
    account.CashContract->data->DropIntervalInHours = 0.5f;
    GRCashContractOffers::Current().validOffers = {{"Contract_Month"}};
    GRCashContract& contract = account.CashContract.value();
    EXPECT_TRUE(contract.IsBagReadyToOpen());
    contract.OpenBag();
    now += 1000;
    EXPECT_EQ(contract.GetNextBagAvailableTime(), 800);
    EXPECT_FALSE(contract.IsBagReadyToOpen());

    Give("ContractToken_Week", 1);
    EXPECT_FALSE(GRCashContract::IsReadyToStartCashContract());
    now += 800;
    contract.OpenBag();
    EXPECT_TRUE(contract.IsContractFinished());
    EXPECT_TRUE(GRCashContract::IsReadyToStartCashContract());
    EXPECT_TRUE(GRCashContractOffers::Current().validOffers.empty());
}

TEST_F(AccountTest, ABadgeThatWasSeenComesBackOnlyWithAHigherCount) {
    constexpr StackCountType pushed = StackCountType::Stack_WarGame;
    std::vector<int> shown;
    badges.SubscribeToChanged(pushed, {&listener, [&](int count) { shown.push_back(count); }});
    badges.UpdateCountData(pushed, Delta::Set, Kind::Session, 5);
    badges.UpdateCountData(pushed, Delta::Set, Kind::Visible, 0);
    badges.UpdateCountData(pushed, Delta::Set, Kind::Session, 5);
    badges.UpdateCountData(pushed, Delta::Set, Kind::Session, 4);
    badges.UpdateCountData(pushed, Delta::Set, Kind::Session, 6);
    badges.UpdateCountData(pushed, Delta::Decrement, Kind::Session, 2);
    badges.UpdateCountData(pushed, Delta::Increment, Kind::Session, 1);
    badges.UpdateCountData(pushed, Delta::Increment, Kind::Session, 0);
    EXPECT_THAT(shown, ElementsAre(0, 5, 0, 0, 0, 6, 6, 7, 0));
    EXPECT_EQ(badges.Get(StackCountType::Stack_TournamentOfChamps), -1);
}

TEST_F(AccountTest, UnreadChatMessagesAddToThoseOfTheLastStart) {
    constexpr StackCountType chat = StackCountType::stack_GlobalChat;
    int& stored = account.StoredBadgeCounts["stack_GlobalChat"] = 3;
    EXPECT_EQ(badges.UpdateCountData(chat, Delta::Increment, Kind::Persistent, 1), 4);
    EXPECT_EQ(badges.Get(chat), 4);
    EXPECT_EQ(stored, 4);
    account.Social.ResetChatStackCounter();
    EXPECT_EQ(badges.Get(chat), 0);
    EXPECT_EQ(stored, 0);
    EXPECT_EQ(account.Social.ChatLastReceivedAt, now);
}

TEST_F(AccountTest, TokensShowInTheBadgesAtOnce) {
    int bags = -1, pulls = -1;
    badges.SubscribeToChanged(StackCountType::Stack_Inventory, {&listener, [&](int count) { bags = count; }});
    badges.SubscribeToChanged(StackCountType::Stack_Loot, {&listener, [&](int count) { pulls = count; }});
    Give("BagToken_Common", 2);
    Give("BagToken_Rare", 1);
    Give("DailyGachaToken", 4);
    EXPECT_EQ(bags, 3);
    EXPECT_EQ(pulls, 4);
}

TEST_F(AccountTest, AModeIsUnlockedFromTheRankOfItsRow) {
    const auto& ranks = PlayerRankRewardsDataManager::Instance();
    EXPECT_FALSE(ranks.IsModeUnlocked("Gacha", 2));
    EXPECT_TRUE(ranks.IsModeUnlocked("Gacha", 3));
    EXPECT_FALSE(ranks.IsModeUnlocked("Nothing", 99));
}

TEST_F(AccountTest, ARankWithoutARowHidesNoRewardOfALaterOne) {
    auto& ranks = PlayerRankRewardsDataManager::Instance();
    ranks.LoadText(R"([{"Level": "1"}, {"Level": "3", "Rewards": "SoftCurrency:5"}])");
    EXPECT_EQ(ranks.SumRewards(1, 3).size(), 1);
}

TEST_F(AccountTest, ARankUpInTheTutorialIsShownAndRewardedOnce) {
    Build(R"({"use": "ui/services"})");
    features.completeBlocks = "";
    RankupRewardNoticeNode::Show(2);
    Play(R"(wait text rankText 1
            wait text rankText 2
            tap all_player_levelup/OK
            wait gone all_player_levelup
            wait 1
            expect gone all_player_levelup)");
    EXPECT_EQ(inventory.SoftCurrency(), 500);
    EXPECT_FALSE(GameNoticeManager::Instance()->IsShowingNotification());
}

TEST_F(AccountTest, TheFirstTimeFlowSeedsWhatItsCompletedBlocksBrought) {
    QuestDataManager::Instance().LoadText(R"([{"QuestID": "Q_FTUE_000", "c0": "XP_Small:2", "b5": "10"},
        {"QuestID": "Q_FTUE_001", "c0": "^", "b5": "^"}, {"QuestID": "Q_FTUE_002", "c0": "^", "b5": "^"}])");
    // The demo's second wrestler is free, which would hide whether his fee is taken.
    const_cast<WrestlerData*>(WrestlerDataManager::Instance().GetData("CH_yeti"))->UnlockSCCost = 500;
    const struct {
        const char* blocks;
        int soft, hard, rankXP, xpItems;
    } cases[] = {
        {"", 1000, 50, 0, 0},
        {"Fight1_v2", 1000, 50, 0, 2},
        {"Fight1_v2 Meta1_v2 Fight2_v2", 500, 0, 10, 4},
        {"Fight1_v2 Meta1_v2 Fight2_v2 Meta2_v2 Fight3_v2", 15000, 0, 170, 2},
        {"Fight1_v2 Meta1_v2 Fight2_v2 Meta2_v2 Fight3_v2 Meta3_v2", 5000, 150, 5, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.blocks);
        features.completeBlocks = c.blocks;
        inventory.ReplaceCurrencyInventory({});
        account.RankXP = 0;
        FirstTimeBootstrap::AddDefaultWrestlers_V2();
        FirstTimeBootstrap::InitializePlayerDataWhile_FTUE_V2();
        EXPECT_EQ(inventory.SoftCurrency(), c.soft);
        EXPECT_EQ(inventory.HardCurrency(), c.hard);
        EXPECT_EQ(account.RankXP, c.rankXP);
        EXPECT_EQ(inventory.GetCurrencyAmount("XP_Small"), c.xpItems);
    }
    EXPECT_EQ(inventory.Wrestlers.size(), 2);
    EXPECT_EQ(inventory.GetCurrentWrestler()->Form->ID, "CH_yeti");
    EXPECT_GT(inventory.GetCurrentWrestler()->Xp, 0);
}

TEST_F(AccountTest, TheFourthFightPutsTheNewcomerBeforeTheTrainedPartner) {
    QuestDataManager::Instance().LoadText(R"([{"QuestID": "Q_FTUE_003"}])");
    features.completeBlocks = "";
    ReceiveRoster({"CH_comet", "CH_yeti", "CH_diva"});
    FirstTimeBootstrap::FTUEV2_Start_Fight4();
    EXPECT_THAT(player.StateData.PlayerWrestlers,
                ElementsAre(inventory.Wrestlers[2], inventory.Wrestlers[1], nullptr, nullptr, nullptr));
    EXPECT_EQ(inventory.Wrestlers[1]->Level(), 5);
    EXPECT_EQ(player.StateData.CurrentActiveQuest.value().ID, "Q_FTUE_003");
}

}  // namespace
