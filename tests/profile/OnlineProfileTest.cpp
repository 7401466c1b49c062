#include <thread>

#include "core/language/Language.h"
#include "engine/network/HttpClient.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/ProfileRecords.h"
#include "net/transport/Session.h"
#include "profile/PlayerLoader.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/Saved.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "support/LogCapture.h"
#include "support/OnlineTest.h"
#include "support/ProfileTest.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

constexpr char savePath[] = "set_client_data";

struct RunningTutorial : Component, ITutorial {
    bool IsFTUEComplete() const override { return false; }
};

/// The profile against the real server.
class OnlineProfileTest : WantedDemoTables, public OnlineTest {
protected:
    OnlineProfileTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"use": "ui/services"})");
        Restart();
        Play("wait saved");
    }

    /// The client's managers vanish without a last word, as in a kill -9, and new ones begin to load the player.
    void PullThePlugAndBeginLoading() {
        if (managers) Destroy(managers);
        if (const auto dispatcher = YKMultiplayer::FindInstance()) Destroy(dispatcher->GetObject());
        managers = Build(ProfileTest::managers);
        LogIn();
        loading = World::StartRoutine(loader.Run());
    }

    void Restart() {
        PullThePlugAndBeginLoading();
        ASSERT_TRUE(RunUntil([&] { return !loading.IsActive(); }));
    }

    static PlayerRecord GetStored() {
        const auto op = MakeOp(GetClientDataRequest{});
        Finish(op->Send());
        return op->reply.playerData;
    }

    static int GetStoredLevel() {
        return static_cast<int>(ParseJson(*GetStored().clientData)->at("PlayerData").at("currentLevel").as_int64());
    }

    static void ReachLevel(int level) {
        GRPlayerData::Current().currentLevel = level;
        PlayerInfoScript::SaveGR();
    }

    static GRResourceData& Inventory() { return GRResourceData::Current(); }

    Completion Listen() {
        return Completion([this](Outcome outcome) { heard = outcome; });
    }

    Ref<SceneObject> managers;
    PlayerLoader loader;
    RoutineHandle loading;
    std::optional<Outcome> heard;
};

TEST_F(OnlineProfileTest, ANewPlayerGetsAProfileThatIsThereAgainAfterARestart) {
    const int64_t createdAt = GRPlayerData::Current().CreatedAt;
    EXPECT_GT(createdAt, 0);
    EXPECT_EQ(Inventory().GetCurrentWrestler()->Form->ID, "CH_comet");
    EXPECT_EQ(Inventory().SoftCurrency(), 1000);
    EXPECT_EQ(Inventory().WeaponInventorySpace, 50);

    server.Give("Weapon_Pan_3", 2);
    server.Give("PlayerRankXP", 26);
    server.Give("Skin_comet_Gala");
    ReachLevel(7);
    Play("wait saved \n server kill \n server start \n server clock 1 days");
    Restart();

    EXPECT_EQ(GRPlayerData::Current().ID, Session::Instance()->player.playerId);
    EXPECT_EQ(GRPlayerData::Current().CreatedAt, createdAt);
    EXPECT_EQ(GRPlayerData::Current().currentLevel, 7);
    EXPECT_EQ(Inventory().GetRankLevel(), 3);
    EXPECT_EQ(Inventory().Weapons.size(), 2);
    EXPECT_EQ(Inventory().Skins.size(), 1);
    EXPECT_EQ(Inventory().GetCurrentWrestler()->acquiredSkinIDs.size(), 1);
    EXPECT_EQ(loader.GetStep(), PlayerLoader::stepCount);
}

TEST_F(OnlineProfileTest, ASaveThatFailsArrivesLaterWithoutTroublingThePlayer) {
    const LogCapture log;
    int level = 0;
    for (const std::string fault : {"refuse -1", "lose", "rubbish", "half", "delay 60"}) {
        SCOPED_TRACE(fault);
        Play("server " + fault + " at " + savePath);
        ReachLevel(++level);
        Play("wait 1.5 \n expect gone Modal");
        EXPECT_FALSE(InputLock::IsLocked());
        ReachLevel(++level);
        Play("wait saved within 60");
        EXPECT_EQ(GetStoredLevel(), level);
    }
}

TEST_F(OnlineProfileTest, AClientThatDiesInASaveLeavesTheOldProfileOrTheNew) {
    const LogCapture log;
    server.Give("Skin_comet_Gala");
    ReachLevel(1);
    RunSeconds(0.5);
    Restart();
    EXPECT_EQ(GRPlayerData::Current().currentLevel, 0) << "It died before the save left";
    EXPECT_EQ(Inventory().Skins.size(), 1) << "What the server has granted does not depend on a save";

    Play("wait saved");
    server.Spoil({ServerFault::Delay, savePath, 5});
    ReachLevel(2);
    RunSeconds(1.5);
    ASSERT_TRUE(PlayerInfoScript::Instance()->HasUnsavedChanges());
    Restart();
    EXPECT_EQ(GRPlayerData::Current().currentLevel, 2) << "It died before the reply came";
}

TEST_F(OnlineProfileTest, AServerThatDiesInASaveKeepsTheOldProfileOrTheNew) {
    PlayerRecord stored = GetStored();
    PlayerSaveData next;
    for (int round = 1; round <= 8; ++round) {
        next.PlayerData.MultiplayerPlayerName = std::string(50'000, static_cast<char>('a' + round));
        const SetClientDataRequest save{next.Serialize(), stored.savedAt + 1};
        HttpClient client;
        const HttpCall call = client.Send(MakeOp(save)->BuildHttpRequest());
        std::this_thread::sleep_for(std::chrono::microseconds(250 << round));
        const bool wasConfirmed = call.IsDone() && call.GetResponse().IsSuccess();
        server.Kill();
        server.Start();

        const PlayerRecord before = std::exchange(stored, GetStored());
        const bool isNew = stored.clientData == save.clientData && stored.savedAt == save.savedAt;
        const bool isOld = stored.clientData == before.clientData && stored.savedAt == before.savedAt;
        EXPECT_TRUE(isNew || (isOld && !wasConfirmed)) << "Round " << round;
    }
}

TEST_F(OnlineProfileTest, TheLastSaveLeavesBeforeTheProgramEnds) {
    ReachLevel(3);
    PlayerInfoScript::Instance()->OnProgramQuitting();
    Restart();
    EXPECT_EQ(GRPlayerData::Current().currentLevel, 3);
}

TEST_F(OnlineProfileTest, AFailedLoadNeverLeadsToASave) {
    const LogCapture log;
    const std::optional<std::string> stored = GetStored().clientData;
    Play("server refuse -1 at get_client_data times 2");
    PullThePlugAndBeginLoading();
    Play("wait exists \"text:Locker stuck\"");
    EXPECT_FALSE(PlayerLoader::ApplyGameRecord({.playerData = {.clientData = R"({"PlayerData":{)"}}));
    EXPECT_TRUE(PlayerInfoScript::Instance()->IsInitialized);

    ReachLevel(1);
    PlayerInfoScript::SaveGRForTutorialBlockComplete(Listen());
    PlayerInfoScript::FlushSave();
    Play("wait 2 \n tap text:Retry \n wait 2 \n expect exists \"text:Locker stuck\"");
    EXPECT_EQ(heard, Outcome::Failed);
    EXPECT_TRUE(loading.IsActive());
    EXPECT_EQ(GetStored().clientData, stored);
}

TEST_F(OnlineProfileTest, AGameRecordWithoutASaveIsNoNewPlayer) {
    EXPECT_FALSE(PlayerLoader::ApplyGameRecord({}));
    EXPECT_FALSE(PlayerLoader::ApplyGameRecord({.playerData = {.clientData = ""}}));
}

TEST_F(OnlineProfileTest, ARefusedStepIsToldAndTriedAgainAndNoSaveMeanwhileLosesTheLineUps) {
    const LogCapture log;
    const auto lineUps = []() -> GRMultiplayerData& { return Saved<GRMultiplayerData>(); };
    lineUps().DefensiveSS = {Inventory().GetCurrentWrestler()};
    ReachLevel(1);
    Play("wait saved \n server refuse -1 at superstars/get");
    PullThePlugAndBeginLoading();
    Play("wait exists \"text:Locker stuck\"");

    ReachLevel(2);
    Play("wait saved");
    EXPECT_THAT(*GetStored().clientData, testing::HasSubstr(R"("DefensiveSS":[{"ID":"CH_comet")"));
    Play("tap text:Retry");
    ASSERT_TRUE(RunUntil([&] { return !loading.IsActive(); }));
    EXPECT_THAT(lineUps().DefensiveSS, testing::ElementsAre(Inventory().GetCurrentWrestler()));
}

TEST_F(OnlineProfileTest, DuringTheTutorialOnlyItsOwnSavesLeaveAndThePlayerWaitsForThem) {
    const LogCapture log;
    screen->AddComponent<RunningTutorial>();
    GRPlayerData::Current().currentLevel = 1;
    PlayerInfoScript::SaveGR(Listen());
    EXPECT_FALSE(heard);
    RunSeconds(2);
    EXPECT_EQ(std::exchange(heard, {}), Outcome::Done);
    EXPECT_EQ(GetStoredLevel(), 0);

    server.Kill();
    PlayerInfoScript::SaveGRForTutorialBlockComplete(Listen());
    Play("wait reachable text:Retry");
    EXPECT_TRUE(YKMultiplayer::Instance()->IsBlocked());
    EXPECT_FALSE(heard);
    Play("server start \n tap text:Retry \n wait saved \n wait 1.5");
    EXPECT_EQ(heard, Outcome::Done);
    EXPECT_FALSE(InputLock::IsLocked());
    EXPECT_EQ(GetStoredLevel(), 1);
}

TEST_F(OnlineProfileTest, PostersRecruitTheirSuperstarsOnceEachEvenIfOneIsRefused) {
    const LogCapture log;
    // Only the owl takes a fee, so he must wait for the player's word.
    Play("server give SoftCurrency 50000 \n server give Poster_owl");
    Play(
        "server refuse -1 at recruit \n server give Poster_diva \n server give Poster_yeti \n server give Poster_chef");
    Finish([]() -> Routine { co_await EndOf(PlayerInfoScript::Instance()->UnlockCharacters()); }());
    EXPECT_EQ(Inventory().Wrestlers.size(), 3);
    EXPECT_EQ(Inventory().GetTotalPosterCount(), 2);
    EXPECT_FALSE(Inventory().GetWrestler("CH_diva"));
    EXPECT_FALSE(Inventory().GetWrestler("CH_owl"));
}

TEST_F(OnlineProfileTest, ShardsUnlockASuperstar) {
    server.Give("SoftCurrency", 1000);
    server.Give("Shard_lobster", 33);
    bool isInRosterAtCallback = false;
    Inventory().UnlockWrestler("CH_lobster", 1500, Completion([&](Outcome outcome) {
                                   isInRosterAtCallback =
                                       outcome == Outcome::Done && Inventory().GetWrestler("CH_lobster");
                               }));
    Play("wait answered");
    EXPECT_TRUE(isInRosterAtCallback);
    EXPECT_EQ(Inventory().GetCurrencyAmount("Shard_lobster"), 3);
    EXPECT_EQ(Inventory().SoftCurrency(), 500);
}

TEST_F(OnlineProfileTest, ADueTimerFetchesWhatHasGrownAndDoesNotPesterTheServer) {
    const LogCapture log;
    RegenerationTimers& timers = Inventory().Timers;
    EXPECT_EQ(timers.GetTimeToRefillHealthPack(), 0) << "The bank is full";
    EXPECT_NEAR(timers.GetTimeToRefillRegenerationCurrency("FactionToken", 60), 3600, 30);

    Play("server clock 2 hours \n server refuse -1 at regen_timers");
    timers.HealthPackLastUpdated = 1;
    timers.GetTimeToRefillHealthPack();
    Play("wait answered");
    timers.GetTimeToRefillHealthPack();
    EXPECT_FALSE(YKMultiplayer::Instance()->HasPendingRequests());

    Play("server clock 1 minutes");
    timers.GetTimeToRefillHealthPack();
    Play("wait answered");
    EXPECT_EQ(timers.HealthPackLastUpdated, 0);
    EXPECT_EQ(Inventory().GetCurrencyAmount("FactionToken"), 2);
}

TEST_F(OnlineProfileTest, TheDailyTokenIsNotOfferedAgainWhenItsSaveWasLost) {
    GRPlayerData::Current().ClaimDailyGachaToken();
    Play("wait answered");
    EXPECT_EQ(Inventory().GetCurrencyAmount("DailyGachaToken"), 1);
    Restart();
    EXPECT_FALSE(GRPlayerData::Current().CheckDailyGachaTokenAvailability());

    Play("server clock 1 days");
    GRPlayerData::Current().ClaimDailyGachaToken();
    Play("wait answered");
    EXPECT_EQ(Inventory().GetCurrencyAmount("DailyGachaToken"), 2);
}

TEST_F(OnlineProfileTest, WhatABlockedPlayerHasSaidIsThereOnceHeIsForgiven) {
    ChatChannel& chat = Build(R"({"class": "ChatChannelManager"})")
                            ->GetComponent<ChatChannelManager>()
                            ->GetChannel(ChatChannelType::GLOBAL);
    // The cast begins to talk.
    server.MoveClock(std::chrono::minutes(5));
    ASSERT_TRUE(RunUntil([&] { return !chat.GetEntries().empty(); }));
    const ChatChannel::Entry entry = chat.GetEntries().back();
    const auto isThere = [&] {
        return std::ranges::count(chat.GetEntries(), entry->timeToken, &ChatEntryInfo::timeToken) > 0;
    };

    SocialRecord& social = GRPlayerData::Current().Social;
    social.BlockUser(entry->UDID, entry->UserName);
    Play("wait saved");
    const std::string name = chat.GetChannelName();
    chat.Unsubscribe();
    chat.Subscribe(name);
    ASSERT_TRUE(RunUntil([&] { return !chat.GetEntries().empty(); }));
    EXPECT_FALSE(isThere());
    social.UnblockUser(entry->UDID);
    EXPECT_TRUE(RunUntil(isThere));
}

}  // namespace
