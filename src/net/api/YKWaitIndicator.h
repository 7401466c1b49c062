#pragma once

#include "core/QelSingleton.h"
#include "engine/base/Color.h"
#include "ui/framework/screens/ScreenNeighbours.h"

class CanvasGroup;
class Image;

/// The belt's plate that turns while the game waits, and the dark panel behind it. It shows for as long as anybody
/// holds it, and locks no input.
class YKWaitIndicator : public QelSingleton<YKWaitIndicator>, public IWaitIndicator {
public:
    /// What lies behind the plate while no dark panel is held.
    Color defaultBGColor;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// The plate appears only if the wait lasts half a second.
    Hold Show() { return Count(&YKWaitIndicator::patientHolds); }
    Hold ShowInstant() override { return Count(&YKWaitIndicator::instantHolds); }
    Hold ShowDarkPanelWithoutInputLock() override { return Count(&YKWaitIndicator::darkHolds); }

    bool IsShown() const override { return patientHolds + instantHolds + darkHolds > 0; }
    bool IsDarkPanelShown() const { return darkHolds > 0; }

private:
    Hold Count(int YKWaitIndicator::*holds);
    void SetAlpha(float alpha);

    Ref<CanvasGroup> overlay;
    Ref<Image> background;
    Ref<SceneObject> plate;
    Color darkColor;

    int patientHolds = 0;
    int instantHolds = 0;
    int darkHolds = 0;
    float secondsWaited = 0;
    float secondsTurned = 0;
};
