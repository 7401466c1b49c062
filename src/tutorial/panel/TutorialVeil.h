#pragma once

#include "engine/base/Event.h"
#include "engine/base/Hold.h"
#include "engine/canvas/Graphic.h"
#include "engine/input/PointerHandlers.h"
#include "engine/templates/TemplateRef.h"
#include "tutorial/TutorialTargets.h"

/// Keeps the player's taps to what a lesson leaves open, and darkens the rest of the screen. It is a sheet with
/// openings that follow the things below it, so nothing in the scene has to be moved, copied or locked.
class TutorialVeil : public Graphic, public IClickHandler {
public:
    /// The player has tapped the veil itself.
    Event<> tapped;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;
    bool IsHitAt(Vec2 localPoint) const override;
    void OnPointerClick(PointerEvent&) override { tapped.Raise(); }

    /// Lets taps reach `open` only. `lit` can be seen, but not tapped. A later call replaces this one.
    Hold Cover(TutorialTargetsPtr open, TutorialTargetsPtr lit);
    /// Darkens what could only be seen.
    void HideLit() { litThings = nullptr; }
    bool IsCovering() const { return coverNumber != 0; }
    /// In the veil's own space. There are none while it fades away.
    std::vector<Rect> GetOpenings() const;

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    struct Opening {
        /// Where the thing is.
        Rect place;
        /// Where the opening set out from, and where it is on its way.
        Rect start;
        Rect shown;
        bool takesTaps = false;
        Ref<SceneObject> ring;
    };

    void Uncover(int number);
    void FollowThings();
    void AddOpenings(std::vector<Opening>& next, TutorialTargets* things, bool takesTaps);
    void PlaceRing(Opening& opening);
    void RemoveRings();

    /// Marks an opening that can be tapped.
    TemplateRef<> ring;
    /// Around one that can only be seen.
    TemplateRef<> edge;

    TutorialTargetsPtr openThings;
    TutorialTargetsPtr litThings;
    /// Each cover has its own; 0 for none.
    int coverNumber = 0;
    int lastNumber = 0;
    std::vector<Opening> openings;
    /// From 0 to 1 while the openings close in on their things.
    float arrival = 0;
    /// The opacity, as a share of the colour's.
    float darkness = 0;
    float fullAlpha = 1;
};
