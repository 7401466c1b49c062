#pragma once

#include "engine/scene/Component.h"

class Label;
class TypedText;
class UITweenController;

/// What a wrestler says, below his name: `{"use": "story/bubble"}`. It begins hidden.
class SpeechBubble : public Component {
public:
    /// The name that the player knows for a superstar's group. Without a poster it is the id's second word.
    static std::string GetSpeakerName(std::string_view groupID);

    void Describe(Fields& f) override;

    /// Nobody's name is shown for an empty speaker, as when the story tells something itself.
    void Say(const std::string& speaker, const std::string& words);
    /// Shows the words that are still being written at once. Returns false if there are none.
    bool FinishWords();
    /// Moves the tail below this place, which is measured from the bubble's middle.
    void PointAt(float x);

private:
    Ref<SceneObject> bubble;
    Ref<SceneObject> nameplate;
    Ref<Label> speakerName;
    Ref<TypedText> speech;
    Ref<SceneObject> tail;
    bool hasTail = true;
    Ref<UITweenController> showTween;
};
