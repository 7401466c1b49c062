#pragma once

#include <bitset>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/Math.h"
#include "engine/input/Keystroke.h"

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

/// A finger during one frame, in screen pixels. Fingers take the lowest free id, so a single one is always 0.
struct Touch {
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 position{0};
    Vec2 deltaPosition{0};

    bool IsLifted() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

/// What fingers, mouse and keyboard do in this frame. The mouse with its left button down is a finger like any
/// other. The window or the robot reports what happens; it shows from the next `BeginFrame` on.
class Input {
public:
    /// Tells the fingers of the device apart; any number will do.
    using Contact = int64_t;
    static constexpr Contact mouseContact = -1;

    /// In the order in which they came down.
    std::span<const Touch> GetTouches() const { return touches; }
    /// Empty while there is no mouse over the window.
    std::optional<Vec2> GetMousePosition() const { return mousePosition; }
    /// In notches; y is positive away from the player.
    Vec2 GetWheel() const { return wheel; }
    std::span<const Keystroke> GetKeystrokes() const { return keystrokes; }
    bool IsKeyDown(Key key) const { return keysDown[static_cast<size_t>(key)]; }
    /// True in the frame in which the key went down, unless a widget has used it up.
    bool WasKeyPressed(Key key) const { return keysPressed[static_cast<size_t>(key)]; }
    /// Whether this letter, in lower case, went down in this frame with the control key held.
    bool WasControlPressed(char letter) const { return controlLetters.find(letter) != std::string::npos; }
    /// What is picked while shift, control or command is held joins what is picked already.
    bool IsAddKeyDown() const { return isAddKeyDown; }
    void UseUpKey(Key key) { keysPressed.reset(static_cast<size_t>(key)); }

    void ReportTouch(Contact contact, TouchPhase phase, Vec2 position);
    void ReportMouse(std::optional<Vec2> position) { mousePosition = position; }
    void ReportWheel(Vec2 notches) { reportedWheel += notches; }
    /// Report it again while the key repeats.
    void ReportKeyDown(Key key, bool shift = false);
    void ReportKeyUp(Key key) { keysDown.reset(static_cast<size_t>(key)); }
    void ReportText(std::string text);
    void ReportControlLetter(char letter) { reportedControlLetters += letter; }
    void ReportAddKey(bool isDown) { isAddKeyDown = isDown; }
    /// For when the window loses the player's attention, and with it the ends of all presses.
    void ReportAllCancelled();

    /// A finger comes down and lifts in frames of their own, however fast it was.
    void BeginFrame();

private:
    struct TouchReport {
        Contact contact;
        TouchPhase phase;
        Vec2 position;
    };
    using Keys = std::bitset<static_cast<size_t>(Key::Paste) + 1>;

    void AgeTouches();
    /// False when the report has to wait for the next frame.
    bool Apply(const TouchReport& report);
    int FindFreeFingerId() const;

    std::vector<Touch> touches;
    /// One for each touch.
    std::vector<Contact> contacts;
    std::vector<TouchReport> reportedTouches;
    std::optional<Vec2> mousePosition;
    Vec2 wheel{0};
    Vec2 reportedWheel{0};
    std::vector<Keystroke> keystrokes;
    std::vector<Keystroke> reportedKeystrokes;
    Keys keysDown;
    Keys keysPressed;
    Keys reportedKeys;
    std::string controlLetters;
    std::string reportedControlLetters;
    bool isAddKeyDown = false;
};

Input& GetInput();
