#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class AudioSource;

/// The mood of the public. The `CrowdRow`s below it move by it, and the hum of the `AudioSource` beside it swells.
class Crowd : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    /// From 0 for a quiet hall to 1 for one that is on its feet.
    float GetExcitement() const { return excitement; }
    /// The excitement ebbs away by itself, down to the tension.
    void Excite(float amount);
    void SetTension(float value) { tension = value; }
    void Gasp();
    void Cheer();

private:
    AudioClip gaspSound;
    AudioClip cheerSound;

    Ref<AudioSource> hum;
    float excitement = 0;
    float peak = 0;
    float tension = 0;
};
