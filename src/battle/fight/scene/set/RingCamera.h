#pragma once

#include <array>

#include "engine/animation/Curve.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class Camera;

/// One way of looking at the ring.
struct CameraShot {
    /// In degrees. With a positive yaw the camera stands to the right, from where it sees the left fighter's face.
    float yaw = 0;
    float pitch = 0;
    /// The yaw goes on by so many degrees during the shot's first seconds.
    float drift = 0;
    /// The picture shows at least so many units from side to side.
    float width = 700;
    /// This point of the mat is in the middle of the picture's width, and at this fraction of its height.
    Vec3 foot{0};
    float footHeight = 0.12f;
    /// How briskly the camera travels here; it has nearly arrived after 4 / `pace` seconds.
    float pace = 6;

    void Describe(Fields& f);
    CameraShot GetMirrored() const;
    bool operator==(const CameraShot&) const = default;
};

/// Leads the cameras in and below its object. It travels to the shot that it was given, and leaves that as far as it
/// must to keep the wrestlers in the picture and their faces clear of the HUD. It shakes under blows.
class RingCamera : public Component {
public:
    /// It moves after the wrestlers have been posed and reported.
    static constexpr int executionOrder = 5;

    enum class Shot { Rest, Charge, Move, Finisher, Hold, Knockout, Tag, Wide, Aisle, Victory };
    /// A face has to be clear of the HUD, and a limb only in the picture.
    enum class Subject { Face, Limb };

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    /// Shots are made for the left fighter, and `isMirrored` for the right one.
    void SetShot(Shot name, bool isMirrored = false);
    /// Replaces the shot `Rest`, as each wave does.
    void SetRest(const CameraShot& value);
    /// Brings every shot closer to short fighters. `tallest` is the scale of the taller one's build.
    void UpdateWrestlerSizeParameters(float tallest);
    /// For this frame, keeps a ball of the world in the picture.
    void Keep(Subject subject, Vec3 place, float radius);
    /// A `strength` of 1 is a heavy hit. It does nothing during a tutorial, whose pointers would slip.
    void DoCameraShake(float strength, float delay);

    Camera& GetCamera() const;
    bool Sees(Vec3 place, float radius) const;

private:
    /// A value that glides to its goal without overshooting.
    struct Glide {
        float value = 0;
        float speed = 0;

        void Approach(float goal, float pace, float seconds);
    };
    /// What is to be kept in the picture, in world units across and up from the shot's foot.
    struct Extent {
        Vec2 low{1e6f};
        Vec2 high{-1e6f};
    };
    /// The picture's middle, measured like an `Extent`, and the world units that a screen unit covers there.
    struct Framing {
        Vec2 middle{0};
        float scale = 1;
    };

    Framing FindFraming(Vec2 size) const;
    /// How far the subjects reach into their margins now, in screen units.
    float GetTrespass(Vec2 size) const;
    void Travel(Vec2 size, float seconds);
    void Place(Vec2 size);
    Vec3 GetFocus() const { return {focus[0].value, focus[1].value, focus[2].value}; }
    Quat GetTurn() const { return FromEulerDegrees({-pitch.value, yaw.value, 0}); }

    std::array<CameraShot, 10> shots;
    /// From side to side, in degrees.
    float widthOfView = 38;
    /// For each subject, the screen units that it leaves free at the left, top, right and bottom.
    std::array<Vec4, 2> margins{};
    /// How far the picture swings, in screen units, over the seconds since a shake began.
    Curve shake;

    std::vector<Ref<Camera>> cameras;
    CameraShot shot;
    float sizeScale = 1;
    float secondsInShot = 0;
    /// The first frame finds the camera in place.
    bool isCut = true;
    std::array<Extent, 2> extents;
    Glide yaw, pitch;
    Glide scale{1};
    /// The point of the world in the picture's middle.
    std::array<Glide, 3> focus;
    float distance = 1;
    float shakeStrength = 0;
    float sinceShake = 0;
};
ENUM_NAMES(RingCamera::Shot, Rest, Charge, Move, Finisher, Hold, Knockout, Tag, Wide, Aisle, Victory);
