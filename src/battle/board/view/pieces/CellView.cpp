#include "battle/board/view/pieces/CellView.h"

#include "battle/board/rules/level/BoardTemplate.h"
#include "battle/board/view/BoardGeometry.h"
#include "core/json/FieldReaders.h"
#include "engine/templates/Fields.h"

COMPONENT(CellView);

namespace {

/// In cells.
constexpr float flightHeight = 0.8f;
constexpr float startScale = 0.3f;

}  // namespace

void CellView::Begin(const BoardChange& change) {
    SetLook(change.look);
    cell = change.to;
    pieceScale = QZUtils::LoadFloat(change.look.boardTemplate->keys, "pieceScale", 1);
    startPlace = BoardGeometry::GetPlace(change.from == noCell ? cell : change.from);
    startTime = change.time;
    arrivalTime = change.endTime;
    Play(change.from == noCell ? Gesture::Kind::Appear : Gesture::Kind::Bump, arrivalTime);
}

void CellView::Animate(const BoardGeometry& geometry, double time) {
    const float share = Gesture::GetShare(time, startTime, arrivalTime - startTime);
    const Vec2 straight = glm::mix(startPlace, BoardGeometry::GetPlace(cell), share);
    Pose(geometry, straight - Vec2(0, 4 * flightHeight * share * (1 - share)), glm::mix(startScale, 1.f, share), time);
}
