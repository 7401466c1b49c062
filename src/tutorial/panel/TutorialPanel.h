#pragma once

#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "tutorial/ITutorialPanel.h"

class TutorialArrows;
class TutorialHand;
class TutorialPointer;
class TutorialPoster;
class TutorialSpeech;
class TutorialVeil;
struct PointerEvent;

/// What the player sees of a lesson, above all screens and below the modal popups: the veil, the wrestler who speaks,
/// the hand and the arrows. Every scene with screens has one. docs/lessons.md tells how lessons are written.
class TutorialPanel : public Component, public ITutorialPanel {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    bool IsReady() const override { return true; }
    Hold Show(const TutorialState& step, std::function<void(Answer)> answer) override;
    Hold PointAt(TutorialTargetsPtr targets, PointerLook look, std::function<void()> tapped) override;
    Hold Restrict(TutorialTargetsPtr open, TutorialTargetsPtr lit) override;
    void HideArrows() override;
    std::vector<Ref<SceneObject>> GetPointedThings() const override;
    Hold ShowSwipe(TutorialTargetsPtr things) override;
    void ShowToolTip(Ref<SceneObject> thing, const std::string& text) override;

    void OnClickContinue();
    /// Also for the back key.
    void OnClickLeave();

    /// Nothing of a lesson is on the screen, or about to be.
    bool IsClear() const;

private:
    /// A hand or some arrows, from `PointAt` until its hold is let go.
    struct Pointing {
        int number = 0;
        TutorialTargetsPtr things;
        std::function<void()> tapped;
        bool wasTapped = false;
    };

    void Hide(int showNumber);
    Ref<TutorialPointer> MakePointer(TutorialTargetsPtr targets, const PointerLook& look);
    void StopPointing(int number);
    void OnClicking(const PointerEvent& event);
    void OnVeilTapped();
    void Tell(Answer answer);
    void AwaitTap(bool isDue);
    Routine InviteTap();
    /// The places on the screen that the speech should not cover.
    std::vector<Rect> FindBusyPlaces() const;

    Ref<TutorialVeil> veil;
    Ref<TutorialSpeech> speech;
    Ref<TutorialPoster> poster;
    /// Tells a player who has waited for long that a tap leads on.
    Ref<SceneObject> tapHint;
    /// The hands and arrows are made below it.
    Ref<SceneObject> pointers;
    TemplateRef<TutorialHand> hand;
    TemplateRef<TutorialArrows> arrows;

    std::function<void(Answer)> answer;
    /// Nothing else ends the step that is shown, so a tap anywhere does.
    bool continuesAtTap = false;
    RoutineHandle invitation;
    /// While taps are restricted.
    bool takesBackKey = false;
    int lastNumber = 0;
    int shownNumber = 0;
    std::vector<Pointing> pointings;
};
