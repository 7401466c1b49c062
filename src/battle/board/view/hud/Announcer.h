#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class Label;
class RectTransform;

/// A strap that sweeps across the board with a few words on it.
class Announcer : public Component {
public:
    void Describe(Fields& f) override;

    /// It has left again after `seconds`. A later announcement replaces an earlier one.
    void Announce(std::string_view textKey, float seconds);
    void Hide();

private:
    Routine Sweep(float seconds);

    Ref<RectTransform> strap;
    Ref<Label> words;
    AudioClip sound;
};
