/*
 * Follows analytics events from the Track functions through the managers to a sink, which in
 * nearly all tests just records them. Until a player with a session is in the scene, events wait
 * in a bounded buffer, so a test either calls LoadPlayer first or looks at what is replayed after
 * it. Several tests empty the sink before the part they examine, so that their indices count from
 * the first event they mean. The last test writes to a real file instead and counts its lines.
 */
#include "app/session/SessionManager.h"
#include "core/tables/ContentFolder.h"
#include "engine/files/ReadFile.h"
#include "engine/storage/UserFolder.h"
#include "loot/RewardEvents.h"
#include "modes/events/EventAnalytics.h"
#include "net/transport/Session.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/GRPlayerData.h"
#include "services/analytics/CommonEvents.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/analytics/GRCloudAnalyticsManager.h"
#include "services/analytics/NavigationEvents.h"
#include "services/analytics/TechnicalEvents.h"
#include "services/platform/CrashReporter.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/LogCapture.h"
#include "support/ProfileTest.h"
#include "support/SceneTest.h"
#include "support/TextTables.h"
#include "tutorial/TipEvents.h"
#include "tutorial/tables/PopupTipsData.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

// Keeps events in the order of their arrival. With isBroken set, Start throws, which lets a test
// see what a failing sink does to the managers.
struct RecordingSink : AnalyticsSink {
    void Start() override {
        if (isBroken) Throw("No disk");
    }
    void Record(const CustomEvent& event) override { events.push_back(event); }
    void SetPaused(bool) override {}

    bool isBroken = false;
    std::vector<CustomEvent> events;
};

class AnalyticsTest : public SceneTest, public Object {
protected:
    // The member initialisers run before this body, so the sink already exists. The client owns it
    // from here on; the member is only a view, valid until a test puts another client in place.
    AnalyticsTest() { cloud.client.reset(sink); }

    /// Puts a player into the scene as the start-up leaves one.
    void LoadPlayer() {
        player = SceneObject::Create("Player");
        player->AddComponent<PlayerInfoScript>();
        player->AddComponent<SessionManager>()->state = SessionManager::States::READY;
        SessionManager::Instance()->session = Session::Instance();
        Session::Instance()->sessionToken = "token";
        // The frame lets the managers notice the player and send what has waited, so a test can
        // look at the sink right after this call.
        RunFrames();
    }
    /// The names of the events since the last call.
    std::vector<std::string> TakeNames() {
        std::vector<std::string> names;
        // The exchange leaves an empty list in the sink, while the loop runs over the old one,
        // which lives until the loop ends.
        for (const CustomEvent& event : std::exchange(sink->events, {})) names.push_back(event.name);
        return names;
    }

    GRAnalyticsManager& analytics = *GRAnalyticsManager::Instance();
    GRCloudAnalyticsManager& cloud = *GRCloudAnalyticsManager::Instance();
    RecordingSink* sink = new RecordingSink;
    Ref<SceneObject> player;
};

TEST_F(AnalyticsTest, WhatWaitedForThePlayerIsReplayedPropertiesFirst) {
    analytics.TrackEvent("first", {}, "default");
    analytics.SetProperty("ab_group", "B");
    analytics.UpdateProperty("battles_won", 1);
    analytics.TrackEvent("second", {}, "default");
    analytics.TrackEvent("nobody_subscribes");
    RunFrames(3);
    EXPECT_THAT(sink->events, IsEmpty());

    LoadPlayer();
    // The property was set after "first" was tracked, yet "first" carries it, because properties
    // are replayed before events. It arrives as ab_test, not under the name it was set with.
    EXPECT_EQ(sink->events.at(0).attributes["ab_test"], "B");
    EXPECT_THAT(TakeNames(), ElementsAre("first", "second"));
    analytics.UpdateProperty("battles_won", 2);
    analytics.ClearProperty("ab_group");
    // UpdateProperty adds: 1 from before the player was there and 2 from after make 3. The cleared
    // ab_group is gone from the profile too.
    EXPECT_EQ(GRPlayerData::Current().analyticsProperties, (JsonObject{{"battles_won", 3}}));
}

TEST_F(AnalyticsTest, APromotionTellsTheStatsBeforeAndAfterAndUsesItsSnapshotOnce) {
    const TextTables emptiedAtTheEnd;
    Tables::LoadAll(ContentFolder::Demo());
    LoadPlayer();
    const WrestlerItem before("CH_oma_3");
    const WrestlerItem after("CH_oma_4");
    TakeNames();
    // The snapshot has to be taken before the promotion is tracked, as the "before" values come
    // from it. The promotion uses it up, so the level-up that follows has none and reports the
    // stats of the later item as its "before". The cost of 500 is sent as -500.
    Analytics::TakeCharacterStatsSnapshot(before);
    Analytics::SetCharacterUpgradeCost(500);
    Analytics::TrackCharacterPromote(after, "t1");
    Analytics::TrackCharacterLevelup(after, "t2");

    EXPECT_THAT(sink->events.at(0).metrics,
                testing::IsSupersetOf({Pair("character_base_rarity", 3), Pair("character_rarity", 4)}));
    EXPECT_EQ(sink->events.at(0).metrics["soft_currency"], -500);
    EXPECT_EQ(sink->events.at(0).metrics["health_before"], before.HP());
    EXPECT_EQ(sink->events.at(0).metrics["health_after"], after.HP());
    EXPECT_EQ(sink->events.at(1).metrics["health_before"], after.HP());
}

TEST_F(AnalyticsTest, AMissionIsReportedCompleteWhenItReachesAMilestone) {
    const TextTables emptiedAtTheEnd;
    Tables::LoadAll(ContentFolder::Demo());
    LoadPlayer();
    TakeNames();
    const auto event = std::make_shared<RBEEventData>();
    event->Populate(RBEEventDataManager::Instance().GetData("Achievement_Win")->columns);
    MissionTileCell before(event, nullptr);
    // The milestones are at 10 and 50 points. The first is never claimed.
    for (const auto& [score, action] :
         {std::pair(9, "progress"), {11, "complete"}, {12, "progress"}, {50, "complete"}}) {
        const EventProgressRecord progress{.eventID = event->ID, .score = score, .claimableMilestones = {3001}};
        const MissionTileCell now(event, std::make_shared<RBEUser>(event, progress));
        // The exchange hands over the previous tile and keeps the present one for the next round,
        // so each report compares two neighbours. From 9 to 11 the score passes 10 and from 12 to
        // 50 it reaches 50, which is "complete". From 11 to 12 it meets no milestone, and the
        // unclaimed first one does not count again.
        Analytics::TrackMissionProgress(std::exchange(before, now), now);
        EXPECT_EQ(sink->events.back().attributes["action"], action) << score;
    }
}

TEST_F(AnalyticsTest, OnlyPopupTipsAreReportedAsTips) {
    const TextTables emptiedAtTheEnd;
    PopupTipsDataManager::Instance().LoadText(R"([{"TipID": "Tip", "TipCode": "Level", "Description": "!!TIP"}])");
    LoadPlayer();
    TakeNames();
    // The call without a time reports the start of a tip and the one with 2500 its end.
    // LockedBooster is not in the table loaded above, so its two calls send nothing.
    for (const char* id : {"Tip", "LockedBooster"}) {
        Analytics::TrackTipsPopup(id);
        Analytics::TrackTipsPopup(id, 2500);
    }
    ASSERT_EQ(sink->events.size(), 2u);
    EXPECT_EQ(sink->events[1].attributes["description"], "!!TIP");
    EXPECT_EQ(sink->events[1].attributes["dismiss_button"], "True");
    EXPECT_EQ(sink->events[1].metrics["dismiss_timer"], 2500);
    EXPECT_THAT(TakeNames(), ElementsAre("tutorial_step_starts", "tutorial_step_ends"));
}

TEST_F(AnalyticsTest, ItGoesOnAfterAReloadAndBuffersOnlySoMuch) {
    LoadPlayer();
    // Without the player the manager goes back to buffering, as it did before the first load.
    Destroy(*player);
    // Runs once more than the limit allows. The oldest event, "0", is dropped to make room, and
    // "1" is the first to be replayed.
    for (size_t i = 0; i <= GRAnalyticsManager::pendingLimit; ++i)
        analytics.TrackEvent(std::to_string(i), {}, "default");
    // A property set while the buffer is full neither takes the place of an event nor gets lost.
    analytics.SetProperty("player_level", 4);
    EXPECT_THAT(TakeNames(), IsEmpty());

    LoadPlayer();
    EXPECT_EQ(sink->events.size(), GRAnalyticsManager::pendingLimit);
    EXPECT_EQ(sink->events.at(0).name, "1");
    EXPECT_EQ(analytics.GetProperty("player_level"), 4);
}

TEST_F(AnalyticsTest, ASinkThatCannotStartHoldsNothingUp) {
    const LogCapture log;
    sink->isBroken = true;
    analytics.StoreFirstPlayTime();
    LoadPlayer();
    // The exception from Start must not leave the manager waiting for ever. The waiting ends, the
    // property set before is kept, and the text of the error goes into a crash report.
    EXPECT_FALSE(analytics.IsPending());
    EXPECT_TRUE(analytics.GetProperty("first_play_time").is_string());
    EXPECT_THAT(CrashReporter::Instance().GetKeptReports().at(0).text, testing::HasSubstr("No disk"));
}

TEST_F(AnalyticsTest, HandlersHearTheNameInTheirOrderAndOneThatFailsStopsNoOther) {
    const LogCapture log;
    std::string heard;
    // Each handler notes its name and then throws, so hearing a second one proves that the failure
    // of the first was caught in between.
    const auto listen = [&](std::string who) -> QelAnalyticsManager::TrackEventDelegate {
        return {this, [&heard, who](const std::string& name, const JsonObject&) {
                    heard += who + name;
                    Throw("Broken");
                }};
    };
    const auto first = listen("A");
    // Subscribing the first handler again moves it behind B instead of adding it twice, hence
    // "B!A!" and not "A!B!A!".
    for (const auto& handler : {first, listen("B"), first}) analytics.hub.SubscribeEvent("key", handler);
    analytics.hub.Route("key", "!", {});
    EXPECT_EQ(heard, "B!A!");
}

TEST_F(AnalyticsTest, ParametersBecomeMetricsOrAttributes) {
    std::string longText;
    // In UTF-8 this letter takes two bytes, so the text has 512. The expected value lacks one
    // whole letter and has 510, which shows that the cut never splits a character.
    for (int i = 0; i < 256; ++i) longText += "ä";
    CustomEvent event;
    // Whatever reads as a number becomes a metric: the text "1200", true as 1, null as 0, and
    // 1.23456 rounded to 1.2346. The blank text is dropped, and "NaN" stays a word among the
    // attributes.
    event.AddParameters({{"score", "1200"},
                         {"won", true},
                         {"none", nullptr},
                         {"share", 1.23456},
                         {"blank", " "},
                         {"word", "NaN"},
                         {"long", longText}});
    EXPECT_THAT(event.metrics,
                ElementsAre(Pair("none", 0), Pair("score", 1200), Pair("share", 1.2346), Pair("won", 1)));
    EXPECT_THAT(event.attributes, ElementsAre(Pair("long", longText.substr(2)), Pair("word", "NaN")));
}

TEST_F(AnalyticsTest, TheSinkRenamesAndReshapesEvents) {
    LoadPlayer();
    // The sink sends this as economy_transactions, turns trans_desc into the subtype and leaves
    // the balance out.
    analytics.TrackEvent("sys.transaction.buy.Health", {{"trans_desc", "Health"}, {"balance", 5}}, "sys.transaction");
    EXPECT_EQ(sink->events.back().attributes["subtype"], "Health");
    EXPECT_FALSE(sink->events.back().metrics.contains("balance"));
    Analytics::TrackAgeGate(true);
    EXPECT_EQ(sink->events.back().metrics.at("underage"), 1);
    Analytics::TrackFinishPurchase(Analytics::FinishPurchaseResult::ReceiptFail, "order");
    Analytics::TrackReceiveAttributionData({});
    // The second call sends nothing, as the list of names below has attribution_data just once.
    Analytics::TrackReceiveAttributionData({});
    EXPECT_THAT(TakeNames(),
                ElementsAre("economy_transactions", "age_gate", "purchase_receipt_fail", "attribution_data"));

    // The amount is in hundredths, so 499 is shown as 4.99, and a blank currency name is replaced
    // by XXX. A successful payment gives two events, a failed one gives one.
    Analytics::TrackPayment({.success = true, .amountLocal = 499, .localCurrencyName = " ", .storeSku = "gems"});
    EXPECT_EQ(sink->events.at(0).attributes["formatted_item_price"], "XXX4.99");
    Analytics::TrackPayment({.success = false});
    EXPECT_THAT(TakeNames(), ElementsAre("_monetization.purchase", "payment_success", "payment_failure"));
}

TEST_F(AnalyticsTest, StartUpPhasesAreTimedFromTheFirstMark) {
    // This time lies before the first mark and does not count. The total of 2.5 at B is the 1.5
    // seconds up to A plus the 1 second after it. No player is there yet, so the times have to be
    // taken when a phase is reported and not when its event is sent.
    RunSeconds(2.5);
    Analytics::ReportStartupTime("LAUNCH");
    RunSeconds(1.5);
    Analytics::ReportStartupTime("A");
    RunSeconds(1);
    Analytics::ReportStartupTime("B");
    LoadPlayer();
    EXPECT_EQ(sink->events.at(0).attributes["phase_completed"], "START");
    EXPECT_EQ(sink->events.at(1).metrics.at("total_time"), 0);
    EXPECT_NEAR(sink->events.at(3).metrics.at("phase_time"), 1, 0.02);
    EXPECT_NEAR(sink->events.at(3).metrics.at("total_time"), 2.5, 0.04);
}

TEST_F(AnalyticsTest, ACrashReportStaysUntilTheSinkHasItOnce) {
    const LogCapture log;
    CrashReporter& reporter = CrashReporter::Instance();
    reporter.ReportError("Title", "Message");
    // Asking twice must not send the report twice. It is removed only once the sink has it, so the
    // frames without a player leave it where it is.
    Analytics::TrackKeptCrashReports();
    Analytics::TrackKeptCrashReports();
    RunFrames(3);
    EXPECT_EQ(reporter.GetKeptReports().size(), 1u);

    LoadPlayer();
    EXPECT_THAT(TakeNames(), ElementsAre("client_crash"));
    EXPECT_THAT(reporter.GetKeptReports(), IsEmpty());
}

TEST_F(AnalyticsTest, NavigationTellsWhereThePlayerWasOrWhereHisLinkBegan) {
    const WantedDemoTables tables;
    LoadPlayer();
    Build(R"({"use": "ui/services", "components": ["NavigationReporter"]})");
    // Opens a screen or popup by its short name, with sample data if its registration can make
    // some, and gives the first event this causes as element/sub-element/origin>result.
    const auto open = [&](const char* shortName) {
        sink->events.clear();
        const auto makeSample = UITemplates::FindRegistration(shortName)->makeSample;
        UIManager::Instance()->QueuePush(shortName, makeSample ? makeSample() : ScreenInfo(), true);
        RunSeconds(1);
        auto& sent = sink->events.at(0).attributes;
        return fmt::format("{}/{}/{}>{}", sent["nav_element_name"], sent["sub_nav_element_name"], sent["origin"],
                           sent["result"]);
    };
    EXPECT_EQ(open("frontEnd_evoSequence"), "//>frontEnd_evoSequence");
    Analytics::TrackDeeplinkStart("rank");
    // The origin is told only between the start and the end of the link. The popup opened here
    // counts as a sub-element, so in the next line frontEnd_evoSequence still stands in front of
    // it.
    EXPECT_EQ(open("all_player_levelup"), "frontEnd_evoSequence//rank>all_player_levelup");
    Analytics::TrackDeeplinkEnd();
    EXPECT_EQ(open("frontEnd_credits"), "frontEnd_evoSequence/all_player_levelup/>frontEnd_credits");
}

TEST_F(AnalyticsTest, SimulatedFightsAreCountedByHowMuchTheyLooted) {
    const WantedDemoTables tables;
    LoadPlayer();
    sink->events.clear();
    const RewardEntry listed("HardCurrency"), other("SoftCurrency");
    Analytics::StartSimBattle({.questId = "Q", .simCount = 3, .lootRewards = {{{listed}}}});
    // Each box counts the fights that gave at least so many listed rewards; others are ignored.
    // The three fights gave 2, 0 and 1 of them, so box 1 was opened twice, box 2 once and box 3
    // not at all.
    for (const std::vector<RewardEntry>& loot : {std::vector{listed, other, listed}, {other}, {listed}})
        Analytics::UpdateSimBattleResult(loot);
    Analytics::TrackSimBattle("one");
    // The first report uses up the counts, so this one sends nothing.
    Analytics::TrackSimBattle("again");
    ASSERT_EQ(sink->events.size(), 1);
    EXPECT_EQ(sink->events[0].metrics["loot_box1_opens"], 2);
    EXPECT_EQ(sink->events[0].metrics["loot_box2_opens"], 1);
    EXPECT_FALSE(sink->events[0].metrics.contains("loot_box3_opens"));
}

TEST_F(AnalyticsTest, LoggedErrorsAreReportedButCannotFloodTheFile) {
    const LogCapture log;
    // This destroys the recording sink, so the fixture's pointer to it must not be used in the
    // rest of the test.
    cloud.client = std::make_unique<FileSink>();
    LoadPlayer();
    Log::Warning("Only a warning");
    // The number of errors has to stay above the limit per minute, or the count at the end would
    // prove nothing.
    for (int i = 0; i < 100; ++i) {
        Log::Error("Every frame");
        RunFrames();
    }
    int reported = 0;
    std::istringstream file(ReadWholeFile(UserFolder::Locate(FileSink::fileName)).value());
    // Each line holds one event as JSON. The comparison adds 1 for an error and 0 for other
    // events, and a line that cannot be parsed fails the test.
    for (std::string line; std::getline(file, line);) reported += ParseJson(line).value().at("event") == "app_error";
    EXPECT_EQ(reported, GRCloudAnalyticsManager::mostErrorsPerMinute);
}

}  // namespace
