#include "battle/board/view/pieces/BlockMotion.h"

#include <complex>
#include <numbers>

#include "battle/board/rules/level/BoardTimes.h"
#include "battle/board/view/BoardGeometry.h"
#include "battle/board/view/pieces/Gesture.h"

namespace {

constexpr float pi = std::numbers::pi_v<float>;
/// How far pieces draw together in the middle of a shuffle.
constexpr float whirlPull = 0.3f;
constexpr float stepHeight = 0.3f;

Vec2 Turn(Vec2 vector, float radians) {
    const std::complex turned = std::complex(vector.x, vector.y) * std::polar(1.f, radians);
    return {turned.real(), turned.imag()};
}

}  // namespace

void BlockMotion::Rest(CellIndex newCell) {
    cell = newCell;
    isFall = false;
    startTime = endTime = 0;
}

void BlockMotion::Fall(Vec2 from, CellIndex to, double time, double landingTime) {
    if (!isFall || endTime <= time) {
        path.assign({from});
        startTime = time;
    }
    path.push_back(BoardGeometry::GetPlace(to));
    cell = to;
    isFall = true;
    endTime = landingTime;
}

void BlockMotion::Glide(const BoardChange& change, Vec2 middle) {
    path.assign({BoardGeometry::GetPlace(change.from), BoardGeometry::GetPlace(change.to)});
    cell = change.to;
    isFall = false;
    motion = change.motion;
    whirlCenter = middle;
    startTime = change.time;
    endTime = change.endTime;
}

Vec2 BlockMotion::GetPlace(double time) const {
    if (time >= endTime) return BoardGeometry::GetPlace(cell);
    return isFall ? GetFallingPlace(time) : GetGlidingPlace(Gesture::GetShare(time, startTime, endTime - startTime));
}

Vec2 BlockMotion::GetFallingPlace(double time) const {
    const auto seconds = static_cast<float>(time - startTime);
    const float row = path.front().y + fallGravity * seconds * seconds / 2;
    for (size_t leg = 1; leg < path.size(); ++leg) {
        const Vec2 top = path[leg - 1];
        if (row < path[leg].y) return glm::mix(top, path[leg], (row - top.y) / (path[leg].y - top.y));
    }
    return path.back();
}

Vec2 BlockMotion::GetGlidingPlace(float share) const {
    using enum BoardChange::Motion;
    const Vec2 from = path.front();
    const Vec2 to = path.back();
    const float eased = glm::smoothstep(0.f, 1.f, share);
    const Vec2 straight = glm::mix(from, to, eased);
    const float arch = std::sin(pi * share);
    switch (motion) {
    case Swap: return straight;
    case Shuffle: return whirlCenter + ::Turn(straight - whirlCenter, 2 * pi * eased) * (1 - whirlPull * arch);
    // It takes a run-up.
    case Merge: return glm::mix(from, to, share * share * (3.5f * share - 2.5f));
    case Turn: {
        // A quarter of a circle, clockwise.
        const Vec2 center = (from + to) / 2.f + ::Turn(to - from, pi / 2) / 2.f;
        return center + ::Turn(from - center, eased * pi / 2);
    }
    case Step: return straight - Vec2(0, stepHeight * arch);
    }
    return straight;
}
