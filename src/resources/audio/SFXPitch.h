#pragma once

#include "engine/scene/Component.h"

/// Each time its object is switched on, the audio source there takes the next pitch of a rising group.
class SFXPitch : public Component {
public:
    void Describe(Fields& f) override;
    void OnEnable() override;

private:
    int pitchGroup = 0;
};
