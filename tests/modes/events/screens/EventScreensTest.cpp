#include "core/language/Language.h"
#include "modes/events/EventScreens.h"
#include "modes/events/RBEManager.h"
#include "profile/PlayerLoader.h"
#include "support/OnlineTest.h"
#include "support/ProfileTest.h"

namespace {

class EventScreensTest : WantedDemoTables, public OnlineTest {
protected:
    EventScreensTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        for (const char* node : {R"({"use": "audio/Sound"})", R"({"use": "ui/services"})", ProfileTest::managers})
            Build(node);
        LogIn();
        Finish(loader.Run());
    }

    PlayerLoader loader;
    Ref<RBEManager> events = screen->AddComponent<RBEManager>();
};

TEST_F(EventScreensTest, AnEventMayHaveNothingButALeaderboard) {
    JsonObject row = RBEEventDataManager::Instance().GetData("Event_Spotlight")->columns;
    row["EndTime"] = QZUtils::ToIsoText(QZUtils::ServerTimeUtc() + std::chrono::hours(1));
    RBESegmentDataManager::Instance().LoadText(
        R"([{"SegmentGroup": "Event", "SegmentsID": "All", "Leaderboard": "Event"}])");
    events->ParseRBEEvents({{row}});
    EventScreens::OpenSimple(events->FindEvent("Event_Spotlight"));
    Play("wait reachable frontEnd_rbe_simple_event/Details \n expect gone currentScoreText");
    Play("tap frontEnd_rbe_simple_event/Details \n wait exists standings/MySelfGroup");
}

}  // namespace
