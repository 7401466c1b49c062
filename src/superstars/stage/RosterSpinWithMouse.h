#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

class CharacterLoader;

/// Lets the player turn the figure of the `CharacterLoader` above it with a finger, and poke him with a tap.
class RosterSpinWithMouse : public Component, public IDragHandler, public IClickHandler {
public:
    void OnDrag(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
};
