#pragma once

#include "core/tables/DataManager.h"

/// What may happen at one moment of a fight's animation. An index of -1 is none.
class AnimationEventData : public LoadableData {
public:
    int IDIndex = -1;
    int SoundIndex = -1;
    int VFXIndex = -1;
    std::string VFXBoneName;
    float DamagePercent = 0;
    std::string FacialAnim;
    bool AnimFinished = false;
    bool RopeFadeEnabled = false;
    bool RopeFadeDisabled = false;
    bool PropEnabled = false;
    bool PropDisabled = false;
    bool SuspendCamera = false;
    bool SkipAnim = false;
    bool SkipRing = false;

    void Populate(const JsonObject& row) override;
};

class AnimationEventDataManager : public DataManager<AnimationEventDataManager, AnimationEventData> {
public:
    AnimationEventDataManager() : DataManager("db_AnimationEvent.json") {}
};
