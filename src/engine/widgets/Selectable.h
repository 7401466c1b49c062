#pragma once

#include "engine/base/Color.h"
#include "engine/base/Event.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Sprite.h"
#include "engine/input/PointerEvent.h"
#include "engine/templates/Calls.h"

class Graphic;

enum class SelectionState { Normal, Highlighted, Pressed, Disabled };

/// One value for each state of a widget.
template <class T>
struct ByState {
    T normal;
    T highlighted;
    T pressed;
    T disabled;

    void Describe(Fields& f);
    const T& operator[](SelectionState state) const;
};

/// What the widgets under a finger share: a state, shown as a tint and a sprite on a graphic or by a `Plate`, and
/// a refusal while they are disabled.
class Selectable : public Component, public IPressHandler, public IHoverHandler, public ICanvasGroupListener {
public:
    void Describe(Fields& f) override;

    /// Also asks the canvas groups around it.
    bool IsInteractable() const;
    bool IsInteractableSelf() const { return interactable; }
    void SetInteractable(bool value);
    SelectionState GetState() const;
    /// True for a toggle that is on.
    virtual bool IsChosen() const { return false; }

    /// The state or the choice changed.
    Event<> lookChanged;
    /// The player used it.
    Event<> accepted;
    /// The player tried it while it was disabled: the moment to say why. In a template: `onRefused`.
    Event<> refused;

    void OnEnable() override { Refresh(); }
    void OnDisable() override;
    void OnParentChanged() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnCanvasGroupChanged() override { Refresh(); }

protected:
    /// Answers the player's try; true if the widget is to act on it.
    bool Accept();
    /// Calls the action that the template names under `on`.
    void CallAction(const Argument& value = {});
    virtual void Refresh();

    /// For widgets that stay pressed while their finger is off them.
    bool holdsOnToFinger = false;

private:
    bool interactable = true;
    ActionCall on;
    ActionCall onRefused;
    Ref<Graphic> targetGraphic;
    ByState<Color> colors;
    /// They override the sprite of a target that is an image; an empty one leaves it its own.
    ByState<SpritePtr> sprites;

    bool isPointerInside = false;
    bool isPointerDown = false;
};
