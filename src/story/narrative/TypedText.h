#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

/// Writes a text into the `Label` beside it letter by letter, as fast as one reads, and mumbles along. The text has its
/// final size at once.
class TypedText : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    /// A deeper voice has a lower pitch; 1 is that of the sound.
    void Type(std::string newText, float newPitch = 1);
    /// Shows the rest at once.
    void Finish();
    bool IsTyping() const { return shownBytes < text.size(); }

private:
    void ShowBytes(size_t count);

    /// Letters of three bytes, such as the Japanese, take three times as long.
    float bytesPerSecond = 55;
    AudioClip voice;
    float secondsBetweenSyllables = 0.13f;

    std::string text;
    size_t shownBytes = 0;
    float time = 0;
    float secondsToSyllable = 0;
    float pitch = 1;
};
