#pragma once

#include "core/Singleton.h"

class CanvasGroup;

/// The belt's plate that turns in a corner during downloads and scene loads. It stays across scenes, and its template
/// is "frontend/busy-icon".
class BusyIcon3DController : public Singleton<BusyIcon3DController> {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    void EnableBusyIcon(bool isEnabled) { StartFade(isEnabled ? 1 : 0); }
    /// Replaces a fade that is running.
    void StartFade(float targetAlpha);
    void StopFade() { fade.Stop(); }

private:
    Routine FadingSequence(float targetAlpha);

    Ref<CanvasGroup> alphaRoot;

    RoutineHandle fade;
};
