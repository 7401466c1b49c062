#pragma once

#include "battle/fight/scene/set/RingCamera.h"
#include "battle/fight/scene/set/RingRopes.h"
#include "engine/canvas/Sprite.h"

/// The root of an arena: the hall around the ring, and how the ring is dressed in it. Each arena is a template
/// BattleBG/NAME/NAME that gives battle/hall its pictures and colours.
class OSPBattleBGModel : public Component {
public:
    RingColors ringColors;
    Color floorColor;
    /// It frames the picture.
    SpritePtr curtain;

    void Describe(Fields& f) override;
    void OnCreate() override;

    /// The view of a wave, counted from 0. Waves beyond the last view begin again with the first. Null if the arena has
    /// no views.
    const CameraShot* FindCameraPosition(int wave) const;
    /// Puts a league's picture on the hall's screens, which a low-end device does without.
    void ShowScreens(std::string_view picture);

private:
    std::vector<CameraShot> CameraPositions;
    Ref<SceneObject> screens;
    /// These of the hall's optional parts are switched on.
    std::vector<Ref<SceneObject>> shown;
};
