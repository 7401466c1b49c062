#include "modes/pve/rules/CylinderView.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int middleColumn = CylinderView::columnCount / 2;
constexpr float columnWidth = 20;

/// The camera stands this many radii from the axis.
constexpr float cameraDistance = 2.2f;
/// Both are fractions of the area's height, from its foot.
constexpr float focusHeight = 0.425f;
constexpr float horizonHeight = 0.7f;
/// Things shrink with their distance more than a true camera would have it, which leaves room at the horizon.
constexpr float perspective = 1.8f;
/// The ground drops by this many units towards the sides of the screen, which makes it look round.
constexpr float bow = 20;
/// Behind the horizon things sink faster than they would on a true cylinder, so that the skyline stays tidy.
constexpr float sinking = 0.22f;

// These are degrees from the focus.
constexpr float bossOffset = 10;
constexpr float nearEdge = -30;
constexpr float nearestInSight = -42;
constexpr float furthestInSight = 75;
constexpr float VisibleAngleNear = -20;
constexpr float VisibleAngleFar = 38;
constexpr float HideAngleNear = -24;
constexpr float HideAngleFar = 42;

constexpr float AnimationTimeAngle30 = 1;
constexpr float AnimationTimeAngle360 = 5;

/// How the camera sees the line that lies so many degrees above the one that faces it.
struct Sight {
    float depth;
    float height;
    float facing;

    explicit Sight(float degrees) {
        const float cosine = std::cos(glm::radians(degrees));
        depth = cameraDistance - cosine;
        height = std::sin(glm::radians(degrees)) / depth;
        facing = cameraDistance * cosine - 1;
    }
};

const float horizonAngle = glm::degrees(std::acos(1 / cameraDistance));
const Sight focus(CylinderView::focusAngle);
const Sight horizon(horizonAngle);

}  // namespace

std::optional<Vec2> CylinderView::GetGridPoint(int column, int row) {
    if (column < 0 || column >= columnCount || row < 0 || row >= rowCount) return {};
    return Vec2((column - middleColumn) * columnWidth, row);
}

float CylinderView::GetAngleToFocus(Vec2 ground, bool isBoss) {
    return ground.y - focusAngle - (isBoss ? bossOffset : 0);
}

float CylinderView::GetMoveSeconds(float degrees) {
    const float shortestTurn = std::abs(std::remainder(degrees, 360.0f));
    return std::lerp(AnimationTimeAngle30, AnimationTimeAngle360, std::max(shortestTurn - 30, 0.0f) / 330);
}

CylinderView::Projection CylinderView::Project(Vec2 ground) const {
    const Sight sight(ground.y - angle);
    const float scale = std::pow(focus.depth / sight.depth, perspective);
    const float x = ground.x * scale;
    const float side = 2 * x / area.size.x;
    const float rise = (sight.height - focus.height) / (horizon.height - focus.height);
    const float behind = std::max(ground.y - GetHorizon(), 0.0f);
    const float y = area.size.y * std::lerp(focusHeight, horizonHeight, rise) - bow * side * side;
    return {{area.GetCenter().x + x, area.min.y + y - sinking * behind * behind},
            scale,
            std::max(sight.facing / focus.facing, 0.0f)};
}

float CylinderView::GetNearEdge() const {
    return angle + focusAngle + nearEdge;
}

float CylinderView::GetHorizon() const {
    return angle + horizonAngle;
}

bool CylinderView::IsInSight(Vec2 ground) const {
    const float fromFocus = ground.y - angle - focusAngle;
    return fromFocus > nearestInSight && fromFocus < furthestInSight;
}

PortraitShowStatus CylinderView::IsQuestNodeVisible(Vec2 ground) const {
    const float fromFocus = ground.y - angle - focusAngle;
    if (fromFocus > HideAngleFar || fromFocus < HideAngleNear) return PortraitShowStatus::Hide;
    const bool isWellInside = fromFocus > VisibleAngleNear && fromFocus < VisibleAngleFar;
    return isWellInside ? PortraitShowStatus::Show : PortraitShowStatus::Stay;
}
