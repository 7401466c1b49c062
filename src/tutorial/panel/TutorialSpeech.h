#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "tutorial/tables/TutorialState.h"

class Image;
class Label;
class RectTransform;
class UITweenController;

/// A wrestler who says a few words, on a paper that keeps clear of what the words are about.
class TutorialSpeech : public Component {
public:
    void Describe(Fields& f) override;
    void OnLateFrame() override;

    void Show(const TutorialState& step);
    void Hide();
    bool IsShown() const { return isShown; }
    /// The paper moves to where it covers none of these, in the space of its parent.
    void KeepClearOf(std::vector<Rect> places) { busyPlaces = std::move(places); }

private:
    void ShowSpeaker(const TutorialState& step);
    float FindHeight(TutorialState::PopupLocationEnum place) const;
    TutorialState::PopupLocationEnum ChooseLocation() const;
    void Talk(float seconds);

    Ref<RectTransform> sheet;
    Ref<SceneObject> speaker;
    Ref<Image> portrait;
    Ref<Label> name;
    Ref<Label> title;
    Ref<Label> text;
    /// What stands below the text of one step only. Each child has the name of its step.
    Ref<SceneObject> extras;
    Ref<SceneObject> continueButton;
    Ref<SceneObject> leaveButton;
    Ref<UITweenController> showTween;
    Ref<UITweenController> hideTween;

    bool isShown = false;
    TutorialState::PopupLocationEnum wantedLocation = TutorialState::PopupLocationEnum::Low;
    TutorialState::PopupLocationEnum location = TutorialState::PopupLocationEnum::Low;
    float nudge = 0;
    std::vector<Rect> busyPlaces;
    /// False until the paper stands at its first place.
    bool isPlaced = false;
    float talkTime = 0;
};
