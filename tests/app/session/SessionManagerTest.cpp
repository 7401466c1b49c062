#include "app/session/SessionManager.h"

#include "app/session/ArchiveCache.h"
#include "app/session/ContentArchives.h"
#include "core/language/Language.h"
#include "core/text/QelLocalization.h"
#include "core/util/Guid.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/Lifecycle.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/UserFolder.h"
#include "mail/notifications/IReminders.h"
#include "net/api/YKMultiplayer.h"
#include "net/transport/JVSettings.h"
#include "profile/PlayerInfoScript.h"
#include "services/platform/IPlatformIdentity.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "support/LaunchTest.h"
#include "support/LogCapture.h"
#include "tutorial/tables/TipsData.h"
#include "ui/framework/scenes/Homecoming.h"

namespace {

using States = SessionManager::States;

class SessionManagerTest : public LaunchTest {
protected:
    static States GetState() { return SessionManager::Instance()->state; }

    LogCapture log;

private:
    void TearDown() override { EXPECT_THAT(log.errors, testing::IsEmpty()); }
};

TEST_F(SessionManagerTest, AReloadLogsTheSamePlayerInAndDownloadsOnlyWhatHasChanged) {
    Launch();
    AwaitArrival();
    const std::string playerId = SessionManager::PlayerID();
    EXPECT_TRUE(SessionManager::IsReady());
    EXPECT_FALSE(playerId.empty());
    Play("expect value SessionManager downloadCount 3");

    Language::SwitchLanguage(LanguageCode::DE);
    Homecoming::Set({ReturnLocation::Roster});
    Reload();
    EXPECT_FALSE(SessionManager::IsReady());
    AwaitArrival();
    EXPECT_TRUE(Homecoming::IsOver());
    EXPECT_EQ(SessionManager::PlayerID(), playerId);
    EXPECT_EQ(QelLocalization::Get("!!TIP_BELT"), "Gürtel her!");
    Play("expect value SessionManager downloadCount 1");
}

TEST_F(SessionManagerTest, ADamagedCacheIsDownloadedAgainWithoutAWord) {
    Launch();
    AwaitArrival();
    std::filesystem::resize_file(UserFolder::Locate("archives/blueprints.zip"), 100);
    std::filesystem::remove(UserFolder::Locate("archives/levels.zip"));

    Reload();
    AwaitArrival();
    Play("expect value SessionManager downloadCount 2");
}

TEST_F(SessionManagerTest, ABrokenTableIsToldAndARestartFetchesTheTablesAgain) {
    Launch();
    AwaitArrival();
    const ArchiveCache cache("blueprints");
    cache.Store(ZipArchive::Pack({{"blueprints/db_SegmentationVars.json", "{"}}), cache.Open()->entityTag);

    Reload();
    Play(R"(wait exists "text:DATA ERROR")");
    EXPECT_EQ(GetState(), States::LOAD_BOOTSTRAP_DATA);
    log.errors.clear();
    Play("tap text:Restart");
    AwaitArrival();
}

TEST_F(SessionManagerTest, WhoeverIsInNoFactionStartsWithoutWhatItsMembersHave) {
    for (const char* path : {"get_heal_request_data", "get_feud_state"})
        server.Spoil({.fault = ServerFault::Refuse, .pathPart = path});
    Launch();
    AwaitArrival();
}

TEST_F(SessionManagerTest, ARefusedStepWaitsForThePlayerAndIsThenRunAgain) {
    const std::pair<const char*, States> steps[] = {
        {"get_blueprints_zip_url", States::LOAD_BLUEPRINTS_DICT_URL},
        {"account/auth/", States::LOGGING_IN},
        {"get_settings", States::LOAD_SERVER_SETTINGS},
        {"level_progress", States::LOADING},
    };
    for (const auto& [path, state] : steps) server.Spoil({.fault = ServerFault::Refuse, .pathPart = path});
    // A feature that is refused twice is left out, and the first battle begins in spite of a refusal.
    for (const char* path : {"level_progress", "reset_user"})
        server.Spoil({.fault = ServerFault::Refuse, .pathPart = path});
    Launch();
    for (const auto& [path, state] : steps) {
        Play("wait reachable text:Retry \n wait 1");
        EXPECT_EQ(GetState(), state) << path;
        EXPECT_TRUE(SessionManager::Instance()->UserLoginFailed());
        Play("tap text:Retry");
    }
    AwaitArrival();
}

TEST_F(SessionManagerTest, ARetriedDownloadAsksForItsAddressAgain) {
    server.Spoil({.fault = ServerFault::Pretend,
                  .pathPart = "get_blueprints_zip_url",
                  .messages = R"([], "url": "http://127.0.0.1:1/moved.zip")"});
    Launch();
    Play("wait exists \"text:Download failed\" \n tap text:Retry");
    AwaitArrival();
}

TEST_F(SessionManagerTest, ASegmentGetsTheTablesOfItsVariantUntilItIsTakenOutOfIt) {
    const auto countTips = [] { return TipsDataManager::Instance().GetDatabase().size(); };
    const std::filesystem::path segment = UserFolder::Locate("segmentation.json");
    ASSERT_TRUE(WriteFileAtomically(segment, R"({"vars": {"BlueprintID": "PowerTips"}})"));
    Launch();
    AwaitArrival();
    EXPECT_EQ(SessionManager::Instance()->blueprintVariantId, "PowerTips");
    const size_t tipsOfVariant = countTips();

    Reload();
    AwaitArrival();
    EXPECT_EQ(countTips(), tipsOfVariant);
    Play("expect value SessionManager downloadCount 0");

    std::filesystem::remove(segment);
    Reload();
    AwaitArrival();
    EXPECT_EQ(SessionManager::Instance()->blueprintVariantId, "Default");
    EXPECT_GT(countTips(), tipsOfVariant);
}

TEST_F(SessionManagerTest, AVariantThatTheServerLacksIsPassedOver) {
    GameSegmentationManager::Instance().SetBlueprintVariants("../nowhere", true);
    Launch();
    AwaitArrival();
    EXPECT_THAT(log.warnings, testing::Contains(testing::HasSubstr("blueprints_../nowhere")));
    EXPECT_EQ(SessionManager::Instance()->blueprintVariantId, "Default");
}

TEST_F(SessionManagerTest, OnlyAClientBelowTheLeastVersionMustUpdate) {
    JVSettings::clientVersion = "0.10.7";
    Launch();
    Play("wait exists text:Update");
    EXPECT_EQ(GetState(), States::WAITING_FOR_VERSION_CHECK);

    JVSettings::clientVersion = "1";
    Reload();
    AwaitArrival();
}

struct SilentSocialClient : Component, IPlatformIdentity {
    void Init(Completion initialized) override { neverAnswered = initialized; }
    Completion neverAnswered;
};
COMPONENT(SilentSocialClient);

TEST_F(SessionManagerTest, TheLogInGoesOnWithoutASocialClientThatHangs) {
    World::GetPersistentParent().AddComponent<SilentSocialClient>();
    Launch();
    AwaitArrival();
    EXPECT_THAT(log.warnings, testing::Contains(testing::HasSubstr("social network")));
}

TEST_F(SessionManagerTest, AnAliasThatTheServerDoesNotKnowIsSignedOutAndIsNoDeviceName) {
    Preferences::SetString("socialAlias", "fb_42");
    Preferences::SetString("lastUserName", "fb_42");
    Launch();
    AwaitArrival();
    EXPECT_EQ(Neighbour<IPlatformIdentity>().GetSocialIdToken(), "");
    EXPECT_EQ(LoginIdentity::LoadPlayerName().size(), 36u);
}

TEST_F(SessionManagerTest, APlayerWhoseNameIsGoneIsAskedBeforeANewAccountIsMade) {
    Launch();
    AwaitArrival();
    const std::string playerId = SessionManager::PlayerID();
    LoginIdentity::ResetPlayerName();
    Reload();
    Play("wait exists \"text:New account\" \n wait 1");
    EXPECT_EQ(GetState(), States::WAITING_FOR_USERID);
    EXPECT_EQ(LoginIdentity::LoadPlayerName(), "");
    Play("tap \"text:New account\"");
    AwaitArrival();
    EXPECT_NE(SessionManager::PlayerID(), playerId);
}

TEST_F(SessionManagerTest, APlayerWhomTheServerHasForgottenIsToldOnceAndPlaysOn) {
    LoginIdentity::KeepPlayedName(NewGuid());
    Launch();
    Play("wait exists \"text:Not on the list\" \n tap text:OK");
    AwaitArrival();
    const std::string playerId = SessionManager::PlayerID();
    Reload();
    AwaitArrival();
    EXPECT_EQ(SessionManager::PlayerID(), playerId);
}

TEST_F(SessionManagerTest, OneWrongCharacterInTheStoredNameLeavesNoAccountBehind) {
    Launch();
    AwaitArrival();
    const std::string playerId = SessionManager::PlayerID();
    const std::string name = LoginIdentity::LoadPlayerName();
    std::string damaged = name;
    damaged.back() = damaged.back() == '0' ? '1' : '0';
    ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("lastUserName"), damaged));
    Reload();
    AwaitArrival();
    EXPECT_EQ(SessionManager::PlayerID(), playerId);
    EXPECT_EQ(ReadWholeFile(UserFolder::Locate("lastUserName")), name);
}

TEST_F(SessionManagerTest, ADamagedTagCostsOnlyADownload) {
    Launch();
    AwaitArrival();
    ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("archives/levels.zip.tag"), "levels\n\"dama\nged"));
    Reload();
    AwaitArrival();
    Play("expect value SessionManager downloadCount 1");
}

struct Reminders : Component, IReminders {
    void ScheduleLocalNotifications() override { areScheduled = true; }
    void CancelLocalNotifications() override { areScheduled = false; }
    bool areScheduled = false;
};
COMPONENT(Reminders);

TEST_F(SessionManagerTest, APauseSchedulesRemindersAndAReturnRefreshesTheAmounts) {
    const auto reminders = World::GetPersistentParent().AddComponent<Reminders>();
    Launch();
    ASSERT_TRUE(RunUntil(SessionManager::IsLoggedIn));
    Lifecycle::TellAll(&Component::OnProgramPaused);
    EXPECT_FALSE(reminders->areScheduled) << "the start-up is not over";
    AwaitArrival();

    for (const bool isResume : {false, true}) {
        Lifecycle::TellAll(&Component::OnProgramPaused);
        EXPECT_TRUE(reminders->areScheduled);
        Play("wait answered");
        SessionManager::useResumeAnalytics = isResume;
        Lifecycle::TellAll(&Component::OnProgramResumed);
        EXPECT_FALSE(reminders->areScheduled);
        EXPECT_EQ(YKMultiplayer::Instance()->HasPendingRequests(), isResume);
    }
}

TEST_F(SessionManagerTest, FilesAreReadByTheirBlueprintPathOnly) {
    Launch();
    AwaitArrival();
    const Ref<SessionManager> session = SessionManager::Instance();
    EXPECT_TRUE(session->GetJsonAssetFromZip("Blueprints/db_Tips.json").value().is_array());
    for (const char* path :
         {"db_Tips.json", "Other/db_Tips.json", "Blueprints/../db_Tips.json", "Blueprints/db_No.json"})
        EXPECT_EQ(session->GetJsonStringFromZip(path), std::nullopt) << path;

    ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("Blueprints/db_Tips.json"), "[]"));
    EXPECT_EQ(session->GetJsonStringFromZip("Blueprints/db_Tips.json"), "[]") << "that of the user's folder";
}

TEST(ContentArchives, ATableComesFromTheLastVariantThatHoldsItAndTextsFromTheirOwnArchive) {
    const auto pack = [](std::initializer_list<std::string> tables, std::string text) {
        ZipArchive::Files files;
        for (const std::string& table : tables) files["blueprints/db_" + table + ".json"] = text;
        return ZipArchive(ZipArchive::Pack(files));
    };
    ContentArchives content;
    content.blueprints = pack({"A", "B", "C", "Localization"}, "base");
    content.variants.push_back(pack({"B", "C"}, "first"));
    content.variants.push_back(pack({"C"}, "second"));
    content.localization = pack({"Localization"}, "texts");

    EXPECT_EQ(content.ReadTable("db_A.json"), "base");
    EXPECT_EQ(content.ReadTable("db_B.json"), "first");
    EXPECT_EQ(content.ReadTable("db_C.json"), "second");
    EXPECT_EQ(content.ReadTable("db_Localization.json"), "texts");
    EXPECT_EQ(content.ReadTable("db_D.json"), std::nullopt);
}

using ArchiveCacheTest = SceneTest;

TEST_F(ArchiveCacheTest, ABadDownloadKeepsTheOldCopyAndAnotherLanguageDoesNotGetIt) {
    const ArchiveCache english("localization_EN");
    english.Store(ZipArchive::Pack({{"a", "old"}}), "tag-1");
    EXPECT_THROW(english.Store(ZipArchive::Pack({{"../a", "new"}}), "tag-2"), std::runtime_error);

    EXPECT_EQ(english.Open().value().entityTag, "tag-1");
    EXPECT_EQ(english.Open().value().archive.Read("a"), "old");
    EXPECT_FALSE(ArchiveCache("localization_DE").Open());
}

}  // namespace
