#pragma once

#include "engine/animation/Curve.h"
#include "tutorial/panel/TutorialPointer.h"

class Image;
class RectTransform;

/// The glove that shows what to do: it taps at things in turn, or slides from the first over the others.
class TutorialHand : public TutorialPointer {
public:
    enum class Motion { Tap, Slide };
    /// Where the glove is, seen from the thing. `Auto` leaves it below unless there is no room.
    enum class Side { Auto, Below, Above };

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    void Begin(TutorialTargetsPtr newThings, Motion newMotion, Vec2 newOffset = Vec2(0), Side newSide = Side::Auto);
    /// Taps at once, for a player who has tapped somewhere else.
    void Urge();
    /// Where the glove lies while the finger taps; empty before the first tap.
    const Rect& GetGlovePlace() const { return glovePlace; }

private:
    void Tap(const std::vector<Rect>& places);
    void Slide(const std::vector<Rect>& places);
    /// Turns the glove to where it has room and hides little.
    void TurnTo(const Rect& place);
    /// `height` is a share of the full height above the tip's place.
    void PlaceGlove(Vec2 tip, float height);
    /// `seconds` after the finger has touched.
    void ShowRipple(Vec2 tip, float seconds);

    /// Its pivot is the tip of the finger.
    Ref<RectTransform> glove;
    Ref<Image> ripple;
    std::vector<Ref<Image>> trail;
    /// How high the finger is during one tap, from 0 on the thing to 1, and when it touches.
    Curve tapHeight;
    float touchTime = 0.5f;

    Motion motion = Motion::Tap;
    Side side = Side::Auto;
    /// Since the present tap or slide began.
    float time = 0;
    size_t tapCount = 0;
    /// In degrees; 0 while the glove has no place yet.
    float turn = 0;
    /// Where the last tap was.
    Vec2 lastTip{0};
    Rect glovePlace;
};
