#pragma once

#include "core/QelSingleton.h"

class Label;

/// The tester mode of this device (`Platform::iapIgnoreMode`), which lasts until it is switched off again. A star at
/// the upper left shows it. Testers switch it without any menu, by a hidden gesture and an access word: see
/// docs/services.md.
class TesterMode : public QelSingleton<TesterMode> {
public:
    static void Switch(bool on);

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

private:
    void WatchFingers();
    void AskForWord();

    Ref<Label> mark;
    /// The touches of the gesture so far, and the real time of the first.
    int touchCount = 0;
    double firstTouchTime = 0;
    /// The fingers of the last touch have not all been lifted yet.
    bool isTouchHeld = false;
};
