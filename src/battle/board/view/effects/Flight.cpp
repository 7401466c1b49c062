#include "battle/board/view/effects/Flight.h"

#include <glm/gtx/spline.hpp>

#include "battle/board/view/pieces/Gesture.h"
#include "core/motion/Numerics.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(Flight);

void Flight::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, image, trail);
}

void Flight::Launch(SpritePtr sprite, const Course& newCourse, Callback<> onArrival) {
    course = newCourse;
    age = -course.delay;
    arrived = std::move(onArrival);
    image->SetSprite(std::move(sprite));
    image->GetRect().SetSize(course.size);
    Pose();
}

void Flight::SetTrailColor(Color color) {
    if (trail) trail->SetColor(color);
}

void Flight::OnFrame() {
    if (!image) {
        if (!trail) Destroy(GetObject());
        return;
    }
    age += World::GetClock().GetFrameTime();
    Pose();
    if (age < course.seconds) return;
    Destroy(image->GetObject());
    if (trail) trail->Stop();
    arrived();
}

Vec2 Flight::GetPoint(float share) const {
    if (!course.wayPoints.empty()) {
        const int last = static_cast<int>(course.wayPoints.size()) + 1;
        const auto at = [&](int index) {
            return index <= 0 ? course.from : index >= last ? course.to : course.wayPoints[index - 1];
        };
        const float along = share * static_cast<float>(last);
        const int leg = std::min(static_cast<int>(along), last - 1);
        return glm::catmullRom(at(leg - 1), at(leg), at(leg + 1), at(leg + 2), along - static_cast<float>(leg));
    }
    const Vec2 control = (course.from + course.to) / 2.f + course.bend;
    return EngineUtils::QuadraticCurveLerp(Vec3(course.from, 0), Vec3(control, 0), Vec3(course.to, 0), share);
}

float Flight::GetScale(float share) const {
    if (course.scales.empty()) return 1;
    const float along = share * static_cast<float>(course.scales.size() - 1);
    const auto first = static_cast<size_t>(along);
    return glm::mix(course.scales[first], course.scales[std::min(first + 1, course.scales.size() - 1)],
                    glm::fract(along));
}

void Flight::Pose() {
    const float share = std::pow(Gesture::GetShare(age, 0, course.seconds), course.acceleration);
    const Vec2 heading = course.to - course.from + course.bend * (2 - 4 * share);
    const float degrees = course.noseFirst ? glm::degrees(std::atan2(-heading.x, heading.y)) : course.degrees;
    GetTransform().SetPosition(Vec3(GetPoint(share), 0));
    image->GetTransform().SetLocalScale(Vec3(GetScale(share)));
    image->GetTransform().SetLocalEulerAngles({0, 0, degrees + course.turn * share});
}
