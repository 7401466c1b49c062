#include "inventory/rules/BoostItem.h"
#include "net/protocol/ProfileRecords.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/Saved.h"
#include "store/rules/StoreSaveData.h"
#include "superstars/rules/WrestlerSorting.h"
#include "superstars/tables/looks/SkinData.h"
#include "support/LogCapture.h"
#include "support/ProfileTest.h"
#include "tutorial/PopupTipsController.h"
#include "tutorial/rules/TutorialProgress.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"

namespace {

using testing::ElementsAre;

class PlayerSaveDataTest : public ProfileTest {
protected:
    JsonObject Write() { return ParseJson(tree.Serialize())->as_object(); }
    static JsonObject Parse(std::string_view text) { return ParseJson(text)->as_object(); }

    /// Reads a fresh save in which one section is replaced.
    void ReadWith(std::string_view section, std::string_view text) {
        JsonObject save = Parse(PlayerSaveData().Serialize());
        save[section] = *ParseJson(text);
        tree.Deserialize(WriteJson(save));
    }

    PlayerSaveData& tree = player.SaveData;
};

TEST_F(PlayerSaveDataTest, HasTenSectionsInTheirOrder) {
    std::vector<std::string> keys;
    for (const auto& [key, section] : Write()) keys.emplace_back(section.is_object() ? key : "no object");
    EXPECT_THAT(keys, ElementsAre("PlayerData", "ResourceData", "TournamentData", "MultiplayerData",
                                  "PVEProgressionData", "CompendiumData", "WinStreakData", "RBEEventSaveData",
                                  "PiggyBankSaveData", "RotatingStoreSaveData"));
}

TEST_F(PlayerSaveDataTest, WhatIsWrittenIsReadBack) {
    ReceiveRoster({"CH_comet", "CH_yeti"});
    inventory.Wrestlers[1]->Xp = 900;
    Saved<GRMultiplayerData>().DefensiveSS = {inventory.Wrestlers[1]};
    account.currentLevel = 12;
    account.FTECompleteAt = 1'900'000'000;
    account.SelectedConsumableIDs = {"a", ""};
    account.analyticsProperties["ratio"] = 2.0;
    account.Settings = {
        {DisableWarningType::Talent}, {DisableNotificationType::PiggyBank}, false, RosterSortType::Level};
    account.Social.BlockUser("u1", "Heel \"One\"");
    account.Social.SaveJoinRequest("f1");
    account.Social.MultiplayerBroadcastTimeLast = 17'000'000'000'000'001;
    account.Trackers.SetExperience("seen", 3);
    account.Adverts.WatchedAdvert("Home");
    AddOneTimeBoost(account.ActiveBoosts, *BoostDataManager::Instance().GetData("Boost_Pep"));
    player.AddNotice(BasicNoticeNode::Deserialize(Parse(
        R"({"Type": "UIScreenNoticeNode", "ID": "gift", "UIPrefabName": "x", "TriggerContext": "MainMenuEnter"})")));
    inventory.WrestlerSorts = {{SortTypeEnum::Era, true}};
    inventory.Skins = {SkinDataManager::Instance().GetData("Skin_yeti_Gala")};
    Saved<PiggyBankSaveData>().UpdateBankData(QZUtils::EpochTimeMillisToUTC(1'900'000'000'001), false);
    Saved<RotatingStoreSaveData>().UpdateSavedData(77);
    const std::string text = tree.Serialize();

    PlayerSaveData read;
    read.Deserialize(text);
    EXPECT_EQ(read.Serialize(), text);
    EXPECT_EQ(read.PlayerData.FTECompleteAt, 1'900'000'000);
    EXPECT_EQ(read.PlayerData.Social.FindBlockedUserName("u1"), "Heel \"One\"");
    EXPECT_EQ(read.PlayerData.Social.MultiplayerBroadcastTimeLast, 17'000'000'000'000'001u);
    EXPECT_EQ(read.PlayerData.Adverts.GetAdvertCountsLifetime("Home"), 1);
    EXPECT_EQ(read.PlayerData.ActiveBoosts.size(), 1);
    EXPECT_EQ(read.PlayerData.Notices.at(0)->GetNoticeData().ID, "gift");

    const JsonObject save = Parse(text);
    EXPECT_EQ(save.at("MultiplayerData").at("DefensiveSS").at(0).at("Xp"), 900);
    EXPECT_TRUE(save.at("PiggyBankSaveData").at("IndividualCurrentStart").is_string()) << "No double holds it";
    EXPECT_EQ(save.at("PlayerData").at("DisableNotificationPiggyBank"), true);
    EXPECT_EQ(save.at("PlayerData").at("RosterSortType"), "Level");
    EXPECT_EQ(WriteJson(save.at("PlayerData").at("FTETracker")), R"([{"KEY":"seen","VALUE":3}])");
}

/// What the version before `Saved` wrote of the features.
constexpr std::string_view earlierSave = R"({
    "TournamentData": {"CurrentLeague": "Gold"},
    "PVEProgressionData": {
        "AlreadyCollectedItems": ["Poster_diva", "Poster_oma"],
        "QuestNewStatus-2.0": {
            "Main": {"0": {"League_Book_1_A": {"Q_Book_1_A_001": {"clearfirsttime": 1}, "Q_Book_1_A_002": {"new": 1}}}},
            "unlock_seq": {"unlock_difficulty": {"League_Book_1_A": "1"}}},
        "CompletedQuestIDs": ["Q_Story_1_1"], "CompletedTaskIDCache": ["Q_Story_1_2_T1"],
        "CompletedTaskIDs": ["Q_Story_1_1_T1", "Q_Story_1_1_T2"], "ActiveQuestIDs": ["Q_Story_1_2"],
        "popupTips": ["first", "FeudRules"],
        "TutorialsDone": ["Fight1_v2", "Backstage4"], "TutorialsRepeated": {"RosterRoster1": 2}},
    "CompendiumData": {
        "EventFeedList": "[{\"type\":\"post\",\"id\":\"Feed_Hook\",\"time\":\"640355968000000000\"}]",
        "NewFeedIdList": ["Feed_Hook"],
        "compendiumBadgeData": "{\"Friends\":[\"Poster_oma\"],\"NeverUsedFriends\":null,\"Quests\":null}",
        "compendiumPhotoData": "{\"Unlocked\":[\"Photo_Hook\"],\"Badged\":[\"Photo_Hook\"]}"},
    "WinStreakData": {"CurrentWinStreakID": "HotWeek", "HighestStreakLevelDisplayed": 4,
        "CurrentStreakStartTime": "2030-03-17T17:44:32", "StreakReset": 3},
    "RBEEventSaveData": {"RBEeventStatuses": {"Individual1": {"eventID": "Event_Laundry", "IndexValue": 1,
        "EventType": "Individual", "ForceShowStatus": "NewShown", "CurrentStart": "2030-01-07T12:00:00Z",
        "LastShownProgressCount": 40}}},
    "PiggyBankSaveData": {"ForceShowIndividualStatus": "NothingToShow", "IndividualCurrentStart": "640355968000010000",
        "TimesHasBeenFull": 2, "HasBeenShown": 0},
    "RotatingStoreSaveData": {"LastSeenRefreshTime": 77, "IsNewDataAvailable": true}
})";

TEST_F(PlayerSaveDataTest, AnEarlierSaveIsReadAndWrittenUnchanged) {
    tree.Deserialize(earlierSave);
    const JsonObject written = Write();
    for (const auto& [key, section] : Parse(earlierSave)) EXPECT_EQ(written.at(key), section) << key;
}

TEST_F(PlayerSaveDataTest, WhatNobodyOwnsIsWrittenBackAsRead) {
    JsonObject save = Write();
    save["PlayerData"].as_object()["FactionFeudBrawlAnims"] = Parse(R"({"b1": true})");
    save["MuseumData"] = Parse(R"({"belts": 3})");

    tree.Deserialize(WriteJson(save));
    EXPECT_EQ(Write(), save);
}

TEST_F(PlayerSaveDataTest, AnOddValueCostsOnlyItself) {
    const LogCapture log;
    account.numLevelsSeen = 3;
    ReadWith("PlayerData",
             R"({"currentLevel": 9, "HighestPurchase": [], "SelectedWrestlerID": 5, "CreatedAt": 4294967297,
        "RosterSortType": "level", "AnalyticsProperties": "{", "AdvertCountsLifetime": 3, "Notices": [{"Type": "Gone"}],
        "BlockedUsers_uuid": ["a", "a", "b"], "BlockedUsers_name": ["A", "B", null],
        "RequestedFaction_id": ["f", "g"], "RequestedFaction_time": [1],
        "FTETracker": [7, {"KEY": "kept"}]})");
    EXPECT_EQ(account.currentLevel, 9);
    EXPECT_EQ(account.numLevelsSeen, -1);
    EXPECT_EQ(account.CreatedAt, 1);
    EXPECT_EQ(account.Settings.rosterSortType, RosterSortType::Stardom);
    EXPECT_TRUE(account.Settings.LocalNotificationsEnabled);
    EXPECT_EQ(account.Social.FindBlockedUserName("a"), "A");
    EXPECT_EQ(account.Social.FindBlockedUserName("b"), "");
    EXPECT_TRUE(account.Social.JoinRequestedFactions.empty());
    EXPECT_TRUE(account.Notices.empty());
    EXPECT_TRUE(account.Trackers.IsExperienced("kept"));
    EXPECT_EQ(log.warnings.size(), 5);
}

TEST_F(PlayerSaveDataTest, ALineUpMemberThatCannotBeReadKeepsItsPlaceUntilTheRosterArrives) {
    const LogCapture log;
    ReadWith("MultiplayerData",
             R"({"OffensiveSS": [], "DefensiveSS": [{"ID": "CH_retired"}, null, {"ID": "CH_yeti", "Xp": []}]})");
    ReceiveRoster({"CH_comet", "CH_yeti"});
    EXPECT_THAT(Saved<GRMultiplayerData>().DefensiveSS, ElementsAre(inventory.Wrestlers[1]));
    EXPECT_EQ(log.warnings.size(), 2);
}

TEST_F(PlayerSaveDataTest, ASectionThatCannotBeReadIsKeptAndCostsNoOther) {
    const std::pair<const char*, const char*> cases[] = {
        {"PlayerData", "[]"},
        {"ResourceData", R"({"Skins": [{"ID": "Skin_yeti_Gala"}], "WrestlerSorts": [7]})"},
        {"TournamentData", R"({"CurrentLeague": {}})"},
        {"MultiplayerData", R"({"OffensiveSS": 5})"},
        {"PVEProgressionData", R"({"LastActiveQuest": "Q", "AlreadyCollectedItems": [{}]})"},
        {"CompendiumData", "3"},
        {"WinStreakData", "[]"},
        {"RBEEventSaveData", R"("none")"},
        {"PiggyBankSaveData", R"({"TimesHasBeenFull": 2})"},
        {"RotatingStoreSaveData", "{}"}};
    const JsonObject fresh = Parse(PlayerSaveData().Serialize());
    for (const auto& [name, text] : cases) {
        const LogCapture log;
        JsonObject save = fresh;
        save["PlayerData"].as_object()["currentLevel"] = 9;
        save["RotatingStoreSaveData"].as_object()["LastSeenRefreshTime"] = 77;
        save[name] = *ParseJson(text);
        PlayerSaveData read;
        read.Deserialize(WriteJson(save));
        EXPECT_THAT(log.warnings, ElementsAre(testing::HasSubstr(name)));

        JsonObject expected = save;
        expected[fmt::format("{}.unreadable", name)] = save[name];
        expected.erase(name);
        if (fresh.contains(name)) expected[name] = fresh.at(name);
        EXPECT_EQ(Parse(read.Serialize()), expected);
    }
}

TEST_F(PlayerSaveDataTest, AnOddPartCostsNoOtherOfItsSection) {
    const LogCapture log;
    ReadWith("PVEProgressionData", R"({"popupTips": ["first"], "ActiveQuestIDs": [{}], "TutorialsDone": ["Plate"]})");
    EXPECT_TRUE(PopupTipsController::IsViewed("first"));
    EXPECT_TRUE(Saved<TutorialProgress>().IsDone("Plate"));
    EXPECT_EQ(log.warnings.size(), 1);
}

TEST_F(PlayerSaveDataTest, AMissingSectionKeepsItsDefaults) {
    PlayerSaveData read;
    read.Deserialize(R"({"PlayerData": {"currentLevel": 9}, "MultiplayerData": null})");
    EXPECT_EQ(read.PlayerData.currentLevel, 9);
    EXPECT_ANY_THROW(read.Deserialize(R"({"PlayerData": {)"));
}

TEST_F(PlayerSaveDataTest, TheServersFieldsWinOverTheSave) {
    account.LastRunRosterUpgradeVersion = "old";
    account.Adverts.AdsTheaterLastWatchedIndex = 3;
    JsonObject record = Parse(R"({"PlayerId": "p7", "RankXP": 26, "BanHammer": true, "BanHammerType": 7,
        "BanHammerLength": 1900000060000, "AdvertLastRewardedTimeDict": {"Home": "12", "Map": "soon"}})");
    record["client_data"] = tree.Serialize();

    ASSERT_TRUE(player.Load({.playerData = FromWire<PlayerRecord>(record)}));
    EXPECT_EQ(account.ID, "p7");
    EXPECT_EQ(account.GetRankLevel(), 3);
    EXPECT_EQ(account.LastRunRosterUpgradeVersion, std::nullopt);
    EXPECT_EQ(account.Adverts.AdsTheaterLastWatchedIndex, 0);
    EXPECT_EQ(account.Adverts.GetAdvertLastRewardTime("Home"), 12);
    EXPECT_EQ(account.Adverts.GetAdvertLastRewardTime("Map"), 0);
    EXPECT_EQ(account.Ban.UserBanStatus, BanType::EntireApp);
    EXPECT_EQ(account.Ban.UserBanType, BanStatus::Suspension);
    EXPECT_EQ(QZUtils::EpochTime(account.Ban.UserBannedUntil), now + 60);
}

TEST_F(PlayerSaveDataTest, ALaterOfferStartsANewPiggyBankAndAFullOneIsShownOnce) {
    PiggyBankSaveData bank;
    const DateTime expiry = QZUtils::EpochToDateTime(now);
    bank.TimesHasBeenFull = 2;
    bank.UpdateBankData(expiry, true);
    EXPECT_FALSE(bank.ShouldForceShow());
    EXPECT_EQ(bank.TimesHasBeenFull, 0);
    bank.UpdateBankData(expiry, true);
    EXPECT_TRUE(bank.ShouldForceShow());
    bank.ForceShowBankStatus = PiggyBankSaveData::ForceShownStatus::CompleteShown;
    bank.UpdateBankData(expiry, true);
    EXPECT_FALSE(bank.ShouldForceShow());
}

TEST_F(PlayerSaveDataTest, LineUpsFollowTheRoster) {
    GRMultiplayerData& lineUps = Saved<GRMultiplayerData>();
    for (const char* id : {"CH_comet", "CH_yeti", "CH_diva"})
        lineUps.DefensiveSS.push_back(std::make_shared<WrestlerItem>(id));
    lineUps.OffensiveSS = lineUps.DefensiveSS;
    lineUps.UpdateMultiplayerData();
    ReceiveRoster({});
    lineUps.UpdateMultiplayerData();
    EXPECT_EQ(lineUps.DefensiveSS.size(), 3) << "Neither a missing roster nor an empty one may empty them";

    ReceiveRoster({"CH_yeti", "CH_comet_2", "CH_chef"});
    const WrestlerPtr yeti = inventory.Wrestlers[0], comet = inventory.Wrestlers[1], chef = inventory.Wrestlers[2];
    yeti->InFightCard = true;
    lineUps.OffensiveSS = {comet, yeti, nullptr, chef};
    lineUps.UpdateMultiplayerData();
    EXPECT_THAT(lineUps.DefensiveSS, ElementsAre(comet, yeti));
    EXPECT_THAT(lineUps.OffensiveSS, ElementsAre(comet, chef));
    EXPECT_EQ(lineUps.TotalTalentOfOffensiveSS(), comet->Talent() + chef->Talent());
}

}  // namespace
