/*
 * Collects reports between frames and turns them into one steady picture per frame. Touches,
 * wheel, pressed keys, control letters and keystrokes wait in `reported...` members until
 * `BeginFrame` takes them over. The mouse position, the held keys and the add key change at once.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <utility>

#include "engine/scene/World.h"

Input& GetInput() {
    return WorldService<Input>();
}

void Input::ReportTouch(Contact contact, TouchPhase phase, Vec2 position) {
    reportedTouches.push_back({contact, phase, position});
}

void Input::ReportKeyDown(Key key, bool shift) {
    // A repeat of a held key is no new press, but it still adds a keystroke below.
    if (!IsKeyDown(key)) reportedKeys.set(static_cast<size_t>(key));
    keysDown.set(static_cast<size_t>(key));
    reportedKeystrokes.push_back({.key = key, .shift = shift});
}

void Input::ReportText(std::string text) {
    reportedKeystrokes.push_back({.text = std::move(text)});
}

void Input::ReportAllCancelled() {
    // Reports still waiting are dropped, so a finger that has not shown yet never will.
    reportedTouches.clear();
    for (size_t i = 0; i < touches.size(); ++i) ReportTouch(contacts[i], TouchPhase::Cancelled, touches[i].position);
    keysDown.reset();
    isAddKeyDown = false;
}

void Input::BeginFrame() {
    // Comes before the reports: it removes lifted touches and makes `Began` into `Stationary`, and
    // `Apply` refuses reports for a touch in either state.
    AgeTouches();
    // Stops at the first report that must wait, which keeps the order across all fingers. A tap
    // reported whole between two frames shows `Began` in the first frame, `Ended` in the second
    // and is gone in the third.
    auto waiting = reportedTouches.begin();
    while (waiting != reportedTouches.end() && Apply(*waiting)) ++waiting;
    reportedTouches.erase(reportedTouches.begin(), waiting);

    wheel = std::exchange(reportedWheel, Vec2(0));
    keysPressed = std::exchange(reportedKeys, {});
    controlLetters = std::exchange(reportedControlLetters, {});
    keystrokes.swap(reportedKeystrokes);
    // After the swap this holds the previous frame's keystrokes.
    reportedKeystrokes.clear();
}

void Input::AgeTouches() {
    // Runs backwards so that erasing does not shift entries still to be visited. Both lists lose
    // the same index, because they are matched by position.
    for (auto i = std::ssize(touches) - 1; i >= 0; --i) {
        if (!touches[i].IsLifted()) continue;
        touches.erase(touches.begin() + i);
        contacts.erase(contacts.begin() + i);
    }
    for (Touch& touch : touches) {
        touch.phase = TouchPhase::Stationary;
        touch.deltaPosition = Vec2(0);
    }
}

bool Input::Apply(const TouchReport& report) {
    const auto known = std::ranges::find(contacts, report.contact);
    if (known == contacts.end()) {
        // Counts as applied, or a stray report would block the queue.
        if (report.phase != TouchPhase::Began) return true;
        touches.push_back({.fingerId = FindFreeFingerId(), .position = report.position});
        contacts.push_back(report.contact);
        return true;
    }
    Touch& touch = touches[known - contacts.begin()];
    if (touch.phase == TouchPhase::Began || touch.IsLifted()) return false;
    if (report.phase == TouchPhase::Began) {
        touch.phase = TouchPhase::Cancelled;  // Its end was never reported.
        // The new `Began` stays queued and makes a fresh touch next frame, when the cancelled one
        // is gone.
        return false;
    }
    touch.phase = report.phase;
    // Several moves in a frame add up: from 10 to 13 to 18 gives 8.
    touch.deltaPosition += report.position - touch.position;
    touch.position = report.position;
    return true;
}

int Input::FindFreeFingerId() const {
    int id = 0;
    while (std::ranges::find(touches, id, &Touch::fingerId) != touches.end()) ++id;
    return id;
}
