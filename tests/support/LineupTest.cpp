#include "support/LineupTest.h"

SCREEN("test_lineup", TestLineupScreen);

LineupTest::LineupTest() {
    Templates::AddGenerator(UITemplates::GetPath("test_lineup"),
                            [] { return JsonDocument::Parse(R"({"canvas": 5, "class": "TestLineupScreen"})"); });
    Build(R"({"class": "BoostController", "children": [{"use": "audio/Sound"}, {"use": "ui/services"}]})");
    ReceiveRoster({"CH_comet", "CH_diva_2", "CH_oma_3", "CH_chef"});
}

void LineupTest::Settle() {
    RunFrames(2);
    ASSERT_TRUE(RunUntil(
        [] { return UIManager::Instance()->IsScreenTransitionIdle() && !QelTouchInputModule::IsInputBlocked(); }));
}

TestLineupScreen& LineupTest::OpenLineup() {
    UIManager::Instance()->QueuePush("test_lineup");
    Settle();
    return *UIManager::Instance()->GetScreen<TestLineupScreen>();
}
