#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"

/// A graphic that keeps giving off something short-lived. It draws in its object's plane: on a canvas in sibling
/// order, or in 3-D below a `SpriteRenderer`. It starts whenever it is enabled.
class Emitter : public Graphic {
public:
    Emitter() { SetRaycastTarget(false); }
    void Describe(Fields& f) override;

    /// From the beginning.
    virtual void Play() = 0;
    /// Gives off nothing more; what is there lives out its time.
    virtual void Stop() = 0;
    virtual void Clear() = 0;
    virtual bool IsPlaying() const = 0;
    /// Tints what is given off from now on.
    virtual void SetStartColor(Color value) = 0;
    /// Whether the colour of an `Effect` is meant for it.
    bool TakesColor() const { return takesColor; }

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

protected:
    virtual void Advance(float seconds) = 0;

    SpritePtr sprite;

private:
    bool playOnEnable = true;
    bool takesColor = false;
    /// Goes on while the game is paused or slowed.
    bool realTime = false;
};
