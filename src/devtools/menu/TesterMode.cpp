/*
 * Switches the tester mode by a gesture and a typed word, and keeps it in the preferences. OnFrame
 * counts touches of several fingers; the last one of a gesture opens a popup, and TryWord compares
 * the answer with the words in a JSON file. Switch is the one place here that both sets the
 * platform's flag and saves it, while OnCreate brings the saved value back at the next start.
 */
#include "devtools/menu/TesterMode.h"

#include "core/json/FieldReaders.h"
#include "core/platform/Platform.h"
#include "core/util/Strings.h"
#include "devtools/screens/TempPopup.h"
#include "engine/files/Assets.h"
#include "engine/files/ReadFile.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/UserFolder.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(TesterMode);

namespace {

constexpr std::string_view testerModeKey = "IAP_IGNORE_MODE";
constexpr char wordsFile[] = "tester_words.json";

constexpr int touchesOfGesture = 3;
constexpr int fingersOfTouch = 5;
constexpr double longestGesture = 0.5;

/// The profile's copy of the file wins over the program's.
void TryWord(std::string_view typed) {
    const std::optional<std::string> own = ReadWholeFile(UserFolder::Locate(wordsFile));
    const JsonValue words = ParseJson(own ? *own : Assets::ReadText(wordsFile)).value_or(JsonValue());
    // A file that did not parse to an object, or an empty entry, changes nothing.
    if (!words.is_object() || typed.empty()) return;
    // The word for "on" is tried first, so it would win if both words were the same.
    for (const bool on : {true, false}) {
        if (EqualsIgnoringCase(typed, QZUtils::LoadString(words.get_object(), on ? "on" : "off", "")))
            return TesterMode::Switch(on);
    }
}

}  // namespace

void TesterMode::Switch(bool on) {
    Platform::iapIgnoreMode = on;
    Preferences::SetInt(testerModeKey, on ? 1 : 0);
    Preferences::Save();
}

void TesterMode::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, mark);
}

void TesterMode::OnCreate() {
    QelSingleton::OnCreate();
    Platform::iapIgnoreMode = Preferences::GetInt(testerModeKey) != 0;
}

void TesterMode::OnFrame() {
    // Follows the flag itself each frame, so the star is right whoever changed it.
    mark->GetObject().SetActive(Platform::iapIgnoreMode);
    WatchFingers();
}

// Asks for the word once three touches of five fingers have begun within half a second of the
// first. Touches at 0, 0.2 and 0.4 s do it; if the third comes at 0.6 s, the count has been reset
// and it becomes the first of a new gesture.
void TesterMode::WatchFingers() {
    const double now = World::GetClock().GetRealTime();
    if (touchCount > 0 && now > firstTouchTime + longestGesture) {
        touchCount = 0;
        isTouchHeld = false;
    }
    const auto fingers = std::ranges::count_if(GetInput().GetTouches(), [](const Touch& t) { return !t.IsLifted(); });
    // A touch lasts many frames but must count once, so nothing more is counted until all fingers
    // are up.
    if (isTouchHeld) {
        isTouchHeld = fingers > 0;
        return;
    }
    if (fingers != fingersOfTouch) return;

    isTouchHeld = true;
    if (touchCount++ == 0) firstTouchTime = now;
    if (touchCount < touchesOfGesture) return;
    // The touch is still marked as held, so the same fingers cannot begin the next gesture before
    // they are lifted.
    touchCount = 0;
    AskForWord();
}

void TesterMode::AskForWord() {
    TempPopup::Instance()->ShowPopup("", {"Click"},
                                     {this, [](int) { TryWord(TempPopup::Instance()->GetInputString()); }},
                                     DeveloperPrompt::Input{.contentType = InputField::ContentType::Password});
}
