#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// A dark pause between two story scenes. It closes by itself after "KEY_TIMER" seconds.
class UIGeneralBlackoutScreen : public UIScreen {
public:
    Routine PushRoutine(ScreenInfo info) override {
        if (info.KeyExists(timerKey)) timerDelay = info.Get<float>(timerKey);
        StartRoutine(CloseLater());
        co_await UIScreen::PushRoutine(info);
    }

private:
    static constexpr std::string_view timerKey = "KEY_TIMER";

    Routine CloseLater() {
        co_await NextFrame();
        co_await Seconds(timerDelay);
        CloseScreen();
    }

    float timerDelay = 1;
};

}  // namespace

SCREEN("general_blackout", UIGeneralBlackoutScreen);
