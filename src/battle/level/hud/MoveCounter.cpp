#include "battle/level/hud/MoveCounter.h"

#include "core/params/MiscParams.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(MoveCounter);

void MoveCounter::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, medal, moves, usualColor, lowColor);
}

void MoveCounter::OnFrame() {
    medal->SetLocalScale(Vec3(hop.GetPose(World::GetClock().GetTime()).scale, 1));
}

void MoveCounter::Show(int movesLeft, bool isWon) {
    const std::optional<int> before = std::exchange(shownMoves, movesLeft);
    if (before == movesLeft) return;
    const bool isLow = movesLeft <= MiscParams::LowMoveValue() && !isWon;
    medal->GetObject().SetActive(movesLeft >= 0);
    moves->SetText(std::to_string(movesLeft));
    moves->SetColor(isLow ? lowColor : usualColor);
    if (!before) return;

    if (isLow || isWon || movesLeft > *before) hop = Gesture::Start(Gesture::Kind::Bump, World::GetClock().GetTime());
    if (isLow && movesLeft == MiscParams::LowMoveValue() && movesLeft < *before) becameLow.Raise(movesLeft);
}
