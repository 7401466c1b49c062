/*
 * Tests which links the sidebar lists, in which order, and where a tap on them leads. Rows with
 * schedules go into the SidebarLinkDataManager, Features plays the services that the links ask
 * about, and a sidebar built from its template turns both into buttons. Tests move the clock by
 * raising now instead of waiting. They read the result from the buttons, and from the opened list
 * of Features. Rows and features are set before the sidebar is shown; later changes are picked up
 * on a refresh or by LoadSidebarLinkButtons.
 */
#include "frontend/sidebar/Sidebar.h"

#include "frontend/links/DeepLinkManager.h"
#include "frontend/navigation/FrontEndTest.h"
#include "frontend/sidebar/SidebarLinks.h"
#include "modes/events/ILiveEvents.h"
#include "modes/events/IWinStreak.h"
#include "profile/PlayerInfoScript.h"
#include "profile/save/Saved.h"
#include "services/platform/IAdverts.h"
#include "store/offers/OffersDataManager.h"
#include "store/rules/StoreSaveData.h"
#include "ui/framework/screens/ITutorial.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Location = SidebarLinkLocation;

namespace {

// One component answers for four services. Tests set its fields to choose the answers, and the
// calls that would open something are written to opened instead.
struct Features : Component, ILiveEvents, IWinStreak, IAdverts, ITutorial {
    bool IsFTUEComplete() const override { return isTutorialOver; }

    int GetNumCurrentRunningRBEofType(SidebarLinkSubtype kind) const override {
        // Counting the ids keeps this number in step with the list below.
        return static_cast<int>(GetCurrentRBEIds(kind).size());
    }
    std::vector<std::string> GetCurrentRBEIds(SidebarLinkSubtype kind) const override {
        // Events are running for the Faction kind alone; other kinds get an empty list.
        return kind == SidebarLinkSubtype::Faction ? order : std::vector<std::string>();
    }
    std::optional<SidebarEvent> GetCurrentRBE(std::string_view eventId) const override {
        // Throws for an unknown id, so an id in order needs its entry in events.
        return events.at(std::string(eventId));
    }
    DateTime GetFirstEndOfCurrentRBEs() const override {
        // Starts from the latest possible time, which is also the answer when no event is running.
        DateTime first = DateTime::max();
        for (const std::string& id : order) first = std::min(first, events.at(id).end);
        return first;
    }
    void MarkProgressShown(std::string_view eventId) override {
        SidebarEvent& event = events.at(std::string(eventId));
        // From now on no progress is new, so a plate that showed +3 has nothing more to announce.
        event.lastShownProgress = event.progress;
    }
    void OpenEvent(std::string_view eventId) override { opened.push_back(fmt::format("event {}", eventId)); }
    void OpenEventList() override { opened.push_back("events"); }

    bool IsAdvertPlacementActive(std::string_view) override { return true; }
    bool IsVideoExpectedToLoad() const override { return hasVideo; }
    bool IsRewardedVideoAvailable(std::string_view) override { return hasVideo; }
    void ShowRewardedVideo(std::string_view placement, Completion) override {
        opened.push_back(fmt::format("video {}", placement));
    }

    std::optional<WinStreak> GetRunningWinStreak() const override {
        // Without an end there is no streak, so resetting streakEnd finishes it.
        if (!streakEnd) return {};
        WinStreak streak;
        streak.end = *streakEnd;
        return streak;
    }

    std::optional<DateTime> streakEnd;
    bool isTutorialOver = true;
    bool hasVideo = false;
    std::map<std::string, SidebarEvent> events;
    // Decides which events are running and in which order they are listed. The map cannot do that,
    // because it sorts by name and may hold events that are not running.
    std::vector<std::string> order;
    std::vector<std::string> opened;
};

class SidebarTest : public FrontEndTest {
protected:
    // Replaces the rows of an earlier call and returns the first new one. The reference points
    // into the manager's table, so fetch it anew after each call.
    static const SidebarLinkData& Load(std::string_view rows) {
        SidebarLinkDataManager::Instance().Unload();
        SidebarLinkDataManager::Instance().LoadText(fmt::format("[{}]", rows));
        return *SidebarLinkDataManager::Instance().GetData(0);
    }

    DateTime In(int seconds) const { return QZUtils::EpochToDateTime(now + seconds); }
    /// Returns a row that is open between these seconds from now.
    std::string Row(std::string_view id, int start, int end, std::string_view more = R"("Type": "")") const {
        return fmt::format(R"({{"ID": "{0}", "Text": "{0}", "LinkUri": "to.{0}", "Schedules": [["{1}", "{2}"]], {3}}})",
                           id, QZUtils::ToIsoText(In(start)), QZUtils::ToIsoText(In(end)), more);
    }

    void ShowSidebar(Location location) {
        sidebar = Show(fmt::format(R"({{"use": "frontend/sidebar", "location": "{}", "fitContent": "height"}})",
                                   GetEnumName(location)))
                      ->GetComponent<Sidebar>();
    }

    // Gives the column time to refresh and then returns the ids in the order of the buttons.
    std::vector<std::string> GetButtons() const {
        RunSeconds(1.5);
        std::vector<std::string> ids;
        for (const auto button : sidebar->GetObject().GetComponentsInChildren<SidebarLinkButton>())
            ids.push_back(button->GetBinding().link->ID);
        return ids;
    }

    Ref<Features> features = screen->AddComponent<Features>();
    Ref<Sidebar> sidebar;
};

TEST_F(SidebarTest, AWeeklyScheduleOpensEveryWeekAndBrokenOnesAreDropped) {
    // The third value makes the first schedule weekly. The others are dropped: one ends when it
    // starts, one has no readable times and one is empty.
    const SidebarLinkData& link = Load(R"({"ID": "a", "Schedules": [
        ["2024-01-01T10:00:00Z", "2024-01-01T12:00:00Z", true], ["2024-01-02", "2024-01-02"], ["soon", 5], []]})");
    EXPECT_EQ(link.Schedules.size(), 1u);
    // The first schedule covers a Monday from 10 to 12. Nine weeks later the start itself is open,
    // while the second before it and the end are not. The week before the first date counts as
    // well.
    const std::pair<const char*, const char*> cases[] = {{"2024-03-04T10:00:00Z", "2024-03-04T12:00:00Z"},
                                                         {"2024-03-04T09:59:59Z", ""},
                                                         {"2024-03-04T12:00:00Z", ""},
                                                         {"2024-03-03T11:00:00Z", ""},
                                                         {"2023-12-25T11:00:00Z", "2023-12-25T12:00:00Z"}};
    for (const auto& [time, end] : cases)
        EXPECT_EQ(link.GetActiveEnd(*QZUtils::TryParseDateTime(time)), QZUtils::TryParseDateTime(end)) << time;
}

// A comma joins conditions that must all hold, "|" separates alternatives, and a range includes
// both of its ends. With talent t, "t-t" therefore fits and "0-(t-1)" just misses.
TEST_F(SidebarTest, RequirementsHoldOnlyAtTheirLocation) {
    const WrestlerItem comet("CH_comet");
    const int talent = comet.Talent();
    const std::pair<std::string, bool> cases[] = {
        {"SS_GROUP_ID:SS_oma|SS_comet", true},           {"SS_GROUP_ID:SS_oma", false},
        {"Class:Color_Yellow, GearLevel:1", true},       {"Class:Color_Yellow, GearLevel:2-4", false},
        {"Class:Color_Red|Color_Blue", false},           {fmt::format("Talent:{0}-{0}", talent), true},
        {fmt::format("Talent:0-{}", talent - 1), false},
    };
    for (const auto& [conditions, isMet] : cases) {
        const auto& link = Load(Row("a", 0, 1, fmt::format(R"("Requirements": {{"Superstar": "{}"}})", conditions)));
        EXPECT_EQ(link.FulfillsOfferRequirements(comet, Location::Superstar), isMet) << conditions;
        // The conditions are tied to the Superstar location, so even unmet ones do not matter on
        // the map.
        EXPECT_TRUE(link.FulfillsOfferRequirements(comet, Location::Map));
    }
}

TEST_F(SidebarTest, ListsWhatIsOpenHereOldestFirstWithAdvertsLastAndDropsWhatHasEnded) {
    SetGates({});
    features->hasVideo = true;
    // "video" is the oldest but goes last as an advert, and its type is read in lower case too.
    // Left out are "later", which has not begun, "ending" with just 29 seconds to go, "nowhere"
    // without a location, "map", which belongs elsewhere, and "contract", as there is no contract.
    Load(Row("video", -900, 999, R"("Type": "rewardedvideo")") + "," + Row("young", -10, 60) + "," +
         Row("old", -500, 999) + "," + Row("later", 10, 999) + "," + Row("ending", -5, 29) + "," +
         Row("nowhere", -5, 999, R"("Locations": [])") + "," +
         Row("map", -5, 999, R"("Locations": ["Map, Nonsense"])") + "," +
         Row("contract", -5, 999, R"("Type": "CashContract")"));
    ShowSidebar(Location::Home);
    EXPECT_THAT(GetButtons(), ElementsAre("old", "young", "video"));
    Play("tap Link[1]");
    EXPECT_EQ(DeepLinkManager::CachedTargetURI(), "grindle://to.young");

    // "young" ended at 60 and is dropped without a reload. "later" has begun by now, but this does
    // not bring it into the column.
    now += 60;
    EXPECT_THAT(GetButtons(), ElementsAre("old", "video"));
    // Before the tutorial is over the sidebar stays empty, whatever is open.
    features->isTutorialOver = false;
    sidebar->LoadSidebarLinkButtons();
    EXPECT_THAT(GetButtons(), IsEmpty());
}

TEST_F(SidebarTest, AColumnTakesOnlyItsKindsAndThePictureHouseStandsForAllVideos) {
    features->hasVideo = true;
    // "plain" is of neither kind that the column takes. "video" would fit, but the theatre stands
    // in for it.
    Load(Row("video", -9, 999, R"("Type": "RewardedVideo")") + "," + Row("plain", -9, 999) + "," +
         Row("theatre", -9, 999, R"("Type": "AdsTheater")"));
    sidebar = Show(R"({"use": "frontend/sidebar", "types": ["RewardedVideo", "AdsTheater"]})")->GetComponent<Sidebar>();
    EXPECT_THAT(GetButtons(), ElementsAre("theatre"));
}

TEST_F(SidebarTest, OffersTakeTurnsInTheOnePlaceAtHome) {
    Load(Row("a", -9, 999, R"("Type": "Offer", "Duration": 10)") + "," + Row("b", -5, 999, R"("Type": "Offer")"));
    sidebar = Show(R"({"use": "frontend/sidebar", "sidebarLinkMaxCount": 1})")->GetComponent<Sidebar>();
    // "a" brings its own duration of 10 seconds, and "b" has none and gets 12. The third turn
    // shows that the round starts again with "a".
    for (const auto& [id, duration] : {std::pair("a", 10), {"b", 12}, {"a", 10}}) {
        Play(fmt::format("wait exists text:{}", id));
        EXPECT_EQ(GetButtons().front(), id);
        now += duration;
    }
}

TEST_F(SidebarTest, WithALimitTheOtherLinksWaitForTheirTurn) {
    // Two places for three links. After 10 seconds the time of "a" is up and "c" takes its place,
    // while "b" keeps its own because it may stay for 99.
    Load(Row("a", -9, 999, R"("Duration": 10)") + "," + Row("b", -7, 999, R"("Duration": 99)") + "," +
         Row("c", -5, 999, R"("Duration": 99)"));
    Show(R"({"use": "frontend/sidebar", "location": "Map", "sidebarLinkMaxCount": 2, "fitContent": "height"})");
    Play("wait exists text:a \n expect exists text:b \n expect gone text:c");
    now += 10;
    Play("wait exists text:c \n expect exists text:b \n expect gone text:a");
}

TEST_F(SidebarTest, NoLinkKeepsTheOnlyPlaceToItself) {
    Load(Row("a", -9, 999) + "," + Row("b", -7, 999));
    Show(R"({"use": "frontend/sidebar", "location": "Map", "sidebarLinkMaxCount": 1, "fitContent": "height"})");
    Play("wait exists text:a \n expect gone text:b");
    // Neither row names a duration, so the place changes hands after the usual 12 seconds.
    now += 12;
    Play("wait exists text:b \n expect gone text:a");
}

TEST_F(SidebarTest, AtHomeEachRunningEventHasAPlateThatLeadsToTheirList) {
    Build(R"({"use": "frontend/bars"})");
    // At home a finished event such as Cup keeps its plate. Brawl has gone from 2 to 5 since it
    // was last shown, which makes the +3.
    features->events = {
        {"Cup", {.icon = "", .end = In(3600), .isFinished = true}},
        {"Brawl", {.icon = "", .end = In(59), .progress = 5, .progressNeeded = 10, .lastShownProgress = 2}}};
    features->order = {"Cup", "Brawl"};
    ShowSidebar(Location::Home2);
    // The timer shows the earliest end of the running events: Cup has an hour left, but its plate
    // says 59s because Brawl ends then.
    Play(
        "wait text Link[0]/progressText 59s \n expect text Link[1]/progressText +3 \n expect text Link[1]/Name Events");
    std::ranges::reverse(features->order);
    Play("wait text Link[1]/progressText 59s");
    // Showing the gain has marked it as seen.
    EXPECT_EQ(features->events["Brawl"].lastShownProgress, 5);
    // With Brawl gone, the hour of Cup counts: 3600 - 60 = 3540 seconds, or 59m.
    now += 60;
    features->order = {"Cup"};
    Play("wait text Link/progressText 59m \n tap Link");
    EXPECT_THAT(features->opened, ElementsAre("events"));
}

TEST_F(SidebarTest, ElsewhereAnEventHasItsOwnPlateUntilItIsFinished) {
    features->events = {
        {"Cup", {.icon = "", .end = In(3600), .progress = 5, .progressNeeded = 10, .lastShownProgress = 2}}};
    features->order = {"Cup"};
    Load(Row("cups", -5, 9999, R"("Type": "RBE", "Subtype": "Faction", "ShowTimer": true)"));
    ShowSidebar(Location::Map);
    // The plate first announces the new progress, 5 - 2 = 3, and then turns to the time left. A
    // tap opens this very event and not the list.
    Play("wait text Link/progressText +3 \n wait text Link/progressText 1h \n tap Link");
    EXPECT_THAT(features->opened, ElementsAre("event Cup"));
    features->events["Cup"].isFinished = true;
    sidebar->LoadSidebarLinkButtons();
    EXPECT_THAT(GetButtons(), IsEmpty());

    // Cup is still first in the order but finished, so the one plate now goes to Brawl.
    features->events["Brawl"] = {.icon = "", .end = In(3600)};
    features->order = {"Cup", "Brawl"};
    sidebar->LoadSidebarLinkButtons();
    Play("wait reachable Link \n tap Link");
    EXPECT_EQ(features->opened.back(), "event Brawl");
}

TEST_F(SidebarTest, ThePiggyBankIsActivatedOnceAndAVideoJoinsWhenItHasLoaded) {
    SetGates({"gate_video_ads"});
    const JsonArray bank = ParseJsonOrThrow(R"([{"OffersID": "PiggyBank", "OfferType": "PiggyBank", "StockQuantity": 1,
        "Bonus1": "HardCurrency:99", "CurrentFill": 40, "OfferExpiresSecondsFromNow": 999}])")
                               .as_array();
    OffersDataManager::Instance()->SetOffers(ReadOffers(bank));
    // The row of the piggy bank has no schedule; it is the offer set above that makes it appear.
    Load(R"({"ID": "PiggyBank", "Type": "Offer", "LinkUri": "dat.action.offer/PiggyBank"},)" +
         Row("Video", -5, 999, R"("Type": "RewardedVideo")"));
    ShowSidebar(Location::Home);
    EXPECT_THAT(GetButtons(), ElementsAre("PiggyBank"));
    // No reload is asked for here: the sidebar must notice by itself that a video has become
    // available.
    features->hasVideo = true;
    RunSeconds(5);
    EXPECT_THAT(GetButtons(), ElementsAre("PiggyBank", "Video"));
    Play("expect text Link[0]/progressText 40 \n tap Link[1]");
    EXPECT_THAT(features->opened, ElementsAre("video Home"));
    // The list has been refreshed several times by now, yet the bank may count as shown just once.
    EXPECT_EQ(Saved<PiggyBankSaveData>().HasBeenShown, 1);
}

TEST_F(SidebarTest, AWinStreakCountsDownAndGivesWayToARunningContract) {
    SetGates({"gate_hc_contract"});
    features->streakEnd = In(7200);
    Load(Row("streak", -5, 999, R"("Type": "WinStreak", "ShowTimer": true)"));
    ShowSidebar(Location::Home);
    Play("wait text Link/progressText 2h \n expect text Link/Name streak");

    // A contract with one bag to collect takes the place of the streak. Opening that bag leaves
    // nothing to collect, so the streak returns, as it is still running.
    account.CashContract = GRCashContract{.CashContractID = "Weekly", .data = CashContractTerms{.bagCount = 1}};
    Play("wait gone Link \n expect exists contractBagButton/sparkle \n expect text contractBagButton Collect");
    account.CashContract->OpenBag();
    Play("wait reachable Link \n expect gone contractBagButton");
    features->streakEnd.reset();
    EXPECT_THAT(GetButtons(), IsEmpty());
}

TEST_F(SidebarTest, TheTheatreBeginsOneNewSetWhenItsTimeIsUp) {
    features->hasVideo = true;
    Load(Row("theatre", -5, 9999, R"("Type": "AdsTheater")"));
    AdvertCounters& counters = account.Adverts;
    // The set is used up and the next one is due in 100 seconds, so the plate is marked as not
    // ready until then.
    counters.AdsTheaterExpirationTime = now + 100;
    counters.AdsTheaterLastWatchedIndex = 5;
    ShowSidebar(Location::Home);
    Play("wait exists notReadyMark");
    now += 100;
    Play("wait gone notReadyMark \n expect text Link/Name theatre");

    // Stands for a video watched in the new set. If the sidebar began a set on every refresh after
    // the time is up, this progress would be lost within the next 3 seconds.
    counters.AdsTheaterLastWatchedIndex = 1;
    RunSeconds(3);
    EXPECT_EQ(counters.AdsTheaterLastWatchedIndex, 1);
}

}  // namespace
