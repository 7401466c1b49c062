#include "battle/board/view/effects/RisingNumber.h"

#include "core/text/QelLocalization.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(RisingNumber);

namespace {

constexpr float holdSeconds = 0.3f;
constexpr float riseSeconds = 0.7f;
constexpr float riseHeight = 40;
constexpr float shrinkShare = 0.78f;
/// With so many points it has its full size.
constexpr float largePoints = 700;
constexpr float smallestScale = 0.62f;

}  // namespace

void RisingNumber::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, label);
}

void RisingNumber::Add(int morePoints) {
    lastAddTime = World::GetClock().GetTime();
    if (points == 0) gesture = Gesture::Start(Gesture::Kind::Appear, lastAddTime);
    points += morePoints;
}

bool RisingNumber::TakesMore() const {
    return World::GetClock().GetTime() < lastAddTime + holdSeconds;
}

void RisingNumber::OnLateFrame() {
    const double now = World::GetClock().GetTime();
    const float share = Gesture::GetShare(now, lastAddTime, riseSeconds);
    if (share == 1) return Destroy(GetObject());
    if (std::exchange(shownPoints, points) != points) label->SetText(QelLocalization::GetFormattedNumber(points));

    const float scale = glm::mix(smallestScale, 1.f, std::min(static_cast<float>(points) / largePoints, 1.f));
    // It shrinks away: half faded, cream and ink would mix to grey.
    const float left = 1 - glm::smoothstep(shrinkShare, 1.f, share);
    label->GetTransform().SetLocalScale(Vec3(gesture.GetPose(now).scale * scale * left, 1));
    label->GetRect().SetAnchoredPosition({0, riseHeight * share * share});
}
