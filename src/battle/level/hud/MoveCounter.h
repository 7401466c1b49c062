#pragma once

#include <optional>

#include "battle/board/view/pieces/Gesture.h"
#include "engine/base/Color.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Label;

/// The medal with the moves that are left. It turns red when they run low, and hops when they matter.
class MoveCounter : public Component {
public:
    /// Raised each time that the count steps down onto `MiscParams::LowMoveValue` while the level is open.
    Event<int> becameLow;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// A negative count stands for a level without a limit, and hides the medal.
    void Show(int movesLeft, bool isWon);

private:
    Ref<Transform> medal;
    Ref<Label> moves;
    Color usualColor;
    Color lowColor;

    std::optional<int> shownMoves;
    Gesture hop;
};
