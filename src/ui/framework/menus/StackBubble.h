#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Label;
class UITweenController;

/// The red badge that counts what is new. It pops up, pulses when its count changes, and goes at 0.
class StackBubbleController : public Component {
public:
    /// As a count, it shows "!".
    static constexpr int attention = -1;

    void Describe(Fields& f) override;

    /// With `firstTime`, 0 hides it without an animation.
    void SetStackCount(int count, bool firstTime = false);
    /// A text or its key; "0" hides the badge.
    void SetStackString(std::string text, bool firstTime = false);

private:
    void Show(bool pulses);
    void Hide(bool atOnce);

    Ref<Label> stackCounter;
    Ref<CanvasGroup> canvasGroup;
    Ref<UITweenController> popUpTween;
    Ref<UITweenController> popDownTween;
    Ref<UITweenController> popAttractTween;

    std::optional<int> lastKnownCount;
    std::string lastKnownString;
};

/// Marks the place of a badge on a button or tile: `{"use": "ui/badge-spot"}`. It makes the badge in its first frame
/// and keeps what it is told before that.
class StackBubbleSpawner : public Component {
public:
    /// The badge exists now.
    Event<> onInit;

    void Describe(Fields& f) override;
    void OnFirstFrame() override;

    void SetCount(int count, bool firstTime = false);
    void SetCountString(std::string text, bool firstTime = false);

private:
    Ref<StackBubbleController> MakeBubble(std::string_view shortName);

    std::string templateName = "frontEnd_compendium_stackBubble";
    /// A badge of its own for `attention`, where a count means something else than news.
    std::string newsTemplateName;
    /// Scales the badge with this object's width.
    bool autoSize = true;
    std::optional<int> startingCount;
    std::string startingString;

    Ref<StackBubbleController> stackBubble, newsBubble;
};
