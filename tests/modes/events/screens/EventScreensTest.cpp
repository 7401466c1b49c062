#include "core/language/Language.h"
#include "modes/events/EventScreens.h"
#include "modes/events/RBEManager.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerLoader.h"
#include "support/OnlineTest.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/UIManager.h"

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
    RBESegmentDataManager::Instance().LoadText(
        R"([{"SegmentGroup": "Event", "SegmentsID": "All", "Leaderboard": "Event"}])");
    events->GetRBEEvents()->ExecuteQuietly();
    Play("wait answered");
    const RBEEventPtr event = events->GetLiveEvents(RBEEventData::valueRegularRBEPlacement).at(0);
    EventScreens::OpenSimple(event);
    Play("wait reachable frontEnd_rbe_simple_event/Details \n expect gone currentScoreText");
    Play("tap frontEnd_rbe_simple_event/Details \n wait exists standings/MySelfGroup");
}

}  // namespace
