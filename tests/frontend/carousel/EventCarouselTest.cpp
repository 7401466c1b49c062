/*
 * Checks which cards the home carousel shows, in what order, and how a row's colour and link are
 * made. A test fills the shared announcements, AddAnnouncements passes them to the list, and the
 * table loaded by the fixture supplies titles, links and priorities. Tests move the clock by
 * changing now, then run some time so that the carousel can rebuild before GetCards reads it. The
 * last test drives the scroller alone, without home.
 */
#include <set>

#include "engine/scene/Transform.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "frontend/carousel/LiveEventAdvertisementTileScript.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "frontend/navigation/FrontEndTest.h"
#include "ui/framework/lists/ScrollLoopController.h"

using testing::ElementsAre;

namespace {

struct Announcement {
    std::string carouselId;
    DateTime end;
};
// This outlives a single test, so the fixture's destructor empties it; otherwise cards would leak
// into the next test.
std::vector<Announcement> announcements;

// Their link leads to the factions, which the player does not have yet. Most of the rows have links of their own.
void AddAnnouncements(LimitedTimeEventList& list) {
    for (const auto& [row, end] : announcements) list.Add(row, {.link = "dat.action.factionwar", .end = end});
}
CAROUSEL(0, AddAnnouncements);

/// Home, whose carousel has no other cards.
class EventCarouselTest : public FrontEndTest {
protected:
    EventCarouselTest() {
        account.currentLevel = 5;
        EventCarouselDataManager::Instance().Unload();
        // The priorities 9, 10 and 30 tell numeric order from textual order, in which 9 would come
        // last, and the rows are deliberately not listed in that order.
        EventCarouselDataManager::Instance().LoadText(R"([
            {"ID": "third", "Title": "Third", "LinkUri": "dat.action.gacha", "Priority": 30},
            {"ID": "first", "Title": "First", "LinkUri": "dat.action.gacha", "Priority": 9},
            {"ID": "second", "Title": "Second", "LinkUri": "dat.action.roster", "Priority": 10},
            {"ID": "locked", "Title": "Locked", "Priority": 1}, {"ID": "Superstars", "StartDate": "2090-01-01"}])");
        OpenHome();
    }

    ~EventCarouselTest() override { announcements.clear(); }

    DateTime In(int seconds) const { return QZUtils::EpochToDateTime(now + seconds); }

    static std::vector<std::string> GetCards() {
        std::vector<std::string> names;
        for (const Ref<SceneObject> card : FindFirst<ScrollLoopController>()->objs)
            names.push_back(card->GetComponent<LiveEventAdvertisementTileScript>()->GetItem().GetName());
        return names;
    }
};

TEST_F(EventCarouselTest, CardsComeAndGoWithTheServersClockWhileTheOneInViewStays) {
    // Six entries give three cards. The locked row has no link of its own and so falls back to the
    // closed factions, unknown has no row, and the two entries for third share one card.
    announcements = {{"third", In(400)},  {"second", In(500)},  {"first", In(100)},
                     {"locked", In(900)}, {"unknown", In(900)}, {"third", In(390)}};
    now += 60;
    RunSeconds(1.5);
    EXPECT_THAT(GetCards(), ElementsAre("First", "Second", "Third"));
    Play("flick Carousel by -90 0 \n wait 1 \n expect reachable text:Second");

    // The clock now stands 60 + 40 = 100 seconds on, exactly at the end of first. Its removal
    // moves second from index 1 to 0, yet second must stay in view.
    now += 40;
    RunSeconds(1.1);
    EXPECT_THAT(GetCards(), ElementsAre("Second", "Third"));
    Play("expect reachable text:Second");

    // At 400 seconds both entries for third have ended, while second still has 100 seconds left.
    // With a single card a flick comes back to that same card.
    now += 300;
    RunSeconds(1.1);
    EXPECT_THAT(GetCards(), ElementsAre("Second"));
    Play("flick Carousel by -90 0 \n wait 1 \n expect reachable text:Second");
}

TEST_F(EventCarouselTest, AdvertisedSuperstarsTakeTurnsOnOneCard) {
    now = QZUtils::EpochTime(*QZUtils::TryParseDateTime("2090-01-01 12:00"));
    std::vector<std::string> shown;
    // Four names from four rounds mean one card at a time. Three different names, with the fourth
    // equal to the first, mean that the turn starts over after three minutes.
    for (int minute = 0; minute < 4; ++minute, now += 60) {
        RunSeconds(1.5);
        std::ranges::copy(GetCards(), std::back_inserter(shown));
    }
    ASSERT_EQ(shown.size(), 4);
    EXPECT_EQ(std::set(shown.begin(), shown.end()).size(), 3);
    EXPECT_EQ(shown[3], shown[0]);
}

TEST_F(EventCarouselTest, ARowsColourNeedsThreeNumbers) {
    // Channels are divided by 255, so 51 becomes 0.2, and alpha is 1 when absent. An unreadable
    // part such as red counts as 0 but keeps its place, the fourth number is alpha, and a fifth is
    // ignored.
    const std::pair<const char*, std::optional<Color>> cases[] = {{"255,0,51", Color{1, 0, 0.2f, 1}},
                                                                  {"red,0,51,0,9", Color{0, 0, 0.2f, 0}},
                                                                  {"255,128", std::nullopt},
                                                                  {"", std::nullopt}};
    for (const auto& [text, color] : cases) {
        EventCarouselData row;
        row.Populate({{"BGColor", text}});
        EXPECT_EQ(row.BGColor, color) << text;
    }
}

TEST_F(EventCarouselTest, TheLinkOfALiveEventEndsWithItsIdAlsoInTheRow) {
    EventCarouselData row;
    // The item points to the row, so the later change of LinkUri shows without a new item. A link
    // in the row wins over the item's own, and the id is appended only for a live event.
    LimitedTimeEventItem item{.EventCarousel = &row, .id = "Cup", .link = "dat.action.rbe", .isLiveEvent = true};
    EXPECT_EQ(item.GetUri(), "grindle://dat.action.rbe/Cup");
    row.LinkUri = "dat.action.missions";
    EXPECT_EQ(item.GetUri(), "grindle://dat.action.missions/Cup");
    item.isLiveEvent = false;
    EXPECT_EQ(item.GetUri(), "grindle://dat.action.missions");
}

using CarouselScrollerTest = PlayTest;

TEST_F(CarouselScrollerTest, MovesOnAfterItsRestSnapsAfterADragAndFollowsASwipe) {
    const auto loop = Show(R"({"name": "Carousel", "class": "ScrollLoopController", "components": ["CarouselScroller"],
        "horizontal": true, "movementType": "Unrestricted", "box": 200, "cellSize": 190, "spacing": 10,
        "scroll": {"box": 200, "children": [{"id": "objs"}, {"id": "objs", "at": [200, 0]}, {"id": "objs", "at": [400, 0]}]}})")
                          ->GetComponent<ScrollLoopController>();
    loop->Init();
    // A cell at x = 0 is centred, so this offset shows whether the scroller has really snapped
    // instead of stopping between two cells. A step is 190 + 10 = 200.
    const auto getOffset = [&] { return loop->objs[loop->GetCentredCell()]->GetTransform().GetPosition().x; };
    RunSeconds(8.5);
    EXPECT_EQ(loop->GetCentredCell(), 0);
    RunSeconds(2);
    EXPECT_EQ(loop->GetCentredCell(), 1);

    // Each gesture starts from the cell where the last one ended, beginning at 1. A drag of 150
    // passes half a step and moves on, one of 50 springs back, but a flick of 90 is enough by its
    // speed. From 2 it wraps round to 0, and the opposite flick returns to 2.
    const std::pair<const char*, int> gestures[] = {
        {"drag Carousel by -150 0", 2}, {"drag Carousel by -50 0", 2}, {"flick Carousel by -90 0", 0},
        {"flick Carousel by 90 0", 2},  {"wheel Carousel -1", 1},
    };
    for (const auto& [gesture, cell] : gestures) {
        Play(fmt::format("{} \n wait 1.5", gesture));
        EXPECT_EQ(loop->GetCentredCell(), cell) << gesture;
        EXPECT_NEAR(getOffset(), 0, 0.1) << gesture;
    }
}

}  // namespace
