#pragma once

#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class Effect;
class Image;

/// A picture that flies along a curve, with the trail that its template gives it, and is gone when it has arrived: a
/// belt, a missile, a piece on its way to a goal.
class Flight : public Component {
public:
    /// Points are in the world.
    struct Course {
        Vec2 from{0};
        Vec2 to{0};
        /// From the middle of the straight way to the point that bends it.
        Vec2 bend{0};
        /// In place of the bend, it flies through these points.
        std::vector<Vec2> wayPoints;
        /// It waits at `from` for so many seconds first.
        float delay = 0;
        float seconds = 1;
        /// 1 is an even speed, 2 starts slowly.
        float acceleration = 1;
        Vec2 size{0};
        /// It passes through these at even shares of its way; none keep its size.
        std::vector<float> scales;
        float degrees = 0;
        /// The picture turns by so many more degrees on its way.
        float turn = 0;
        /// The picture's upper side leads.
        bool noseFirst = false;
    };

    void Describe(Fields& f) override;
    void OnFrame() override;

    void Launch(SpritePtr sprite, const Course& newCourse, Callback<> onArrival = {});
    void SetTrailColor(Color color);

private:
    Vec2 GetPoint(float share) const;
    float GetScale(float share) const;
    void Pose();

    Ref<Image> image;
    Ref<Effect> trail;

    Course course;
    Callback<> arrived;
    float age = 0;
};
