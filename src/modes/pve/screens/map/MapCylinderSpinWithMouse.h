#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"
#include "modes/pve/rules/CylinderSpin.h"

/// Lets a finger or the mouse's wheel turn the map. A drag that begins on a quest turns it too.
class MapCylinderSpinWithMouse : public Component, public IDragHandler, public IWheelHandler {
public:
    CylinderSpin spin;
    /// The first-time tutorial keeps this off.
    bool useTouchInput = true;

    void Describe(Fields& f) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;

private:
    /// A finger travels this many units to turn the map by one degree.
    float TouchDragSensitivity = 7;
    float degreesPerNotch = 6;

    /// Only the finger that began to drag last turns the map.
    std::optional<int> finger;
};
