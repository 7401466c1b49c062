#include "ui/framework/screens/Screens.h"

#include "core/text/QelLocalization.h"
#include "engine/graphics/Display.h"
#include "engine/input/Input.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

// The notice queue would take a push of the screen whose notice is being shown for a repeated tap.
void Screens::OpenAgain(std::string_view shortName, const ScreenInfo& info) {
    UIManager& screens = *UIManager::Instance();
    const Ref<UIScreen> screen = screens.GetScreen(shortName);
    const bool isCovered = screen && screen != screens.TopScreen() && screens.IsScreenTransitionIdle();
    screens.QueuePush(shortName, info, isCovered);
}

void Screens::Refuse(std::string_view text, float yOffset, float seconds) {
    constexpr float secondsPerByte = 0.04f;
    const std::string translated = QelLocalization::Get(text);
    const float readingSeconds = static_cast<float>(translated.size()) * secondsPerByte;
    const std::span<const Touch> touches = GetInput().GetTouches();
    // The finger is gone when a link leads to what is locked.
    const Vec2 finger = touches.empty() ? Vec2(Display::GetWindowSize()) / 2.0f : touches.back().position;
    SimplePopupController::Instance()->ShowNotice(finger + Vec2(0, yOffset), translated,
                                                  std::max(seconds, readingSeconds));
    SimplePopupController::PlayErrorSound();
}

void Screens::SayComingSoon() {
    Refuse("!!ROSTER_SEC_COMING_SOON");
}
