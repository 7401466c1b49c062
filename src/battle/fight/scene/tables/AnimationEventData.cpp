#include "battle/fight/scene/tables/AnimationEventData.h"

#include "core/json/FieldReaders.h"

TABLE(AnimationEventDataManager);

void AnimationEventData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    IDIndex = QZUtils::LoadInt(row, "IDIndex", -1);
    SoundIndex = QZUtils::LoadInt(row, "SoundIndex", -1);
    VFXIndex = QZUtils::LoadInt(row, "VFXIndex", -1);
    VFXBoneName = QZUtils::LoadString(row, "VFXBoneName", "");
    FacialAnim = QZUtils::LoadString(row, "FacialAnim", "");
    DamagePercent = QZUtils::LoadFloat(row, "DamagePercent");
    AnimFinished = QZUtils::LoadBool(row, "AnimFinished", false);
    RopeFadeEnabled = QZUtils::LoadBool(row, "RopeFadeEnabled", false);
    RopeFadeDisabled = QZUtils::LoadBool(row, "RopeFadeDisabled", false);
    PropEnabled = QZUtils::LoadBool(row, "PropEnabled", false);
    PropDisabled = QZUtils::LoadBool(row, "PropDisabled", false);
    SuspendCamera = QZUtils::LoadBool(row, "SuspendCamera", false);
    SkipAnim = QZUtils::LoadBool(row, "SkipAnim", false);
    SkipRing = QZUtils::LoadBool(row, "SkipRing", false);
}
