#pragma once

#include "battle/board/view/pieces/Gesture.h"
#include "engine/scene/Component.h"

class Label;

/// The points of a move, over the place where they were won. It grows while more come in, then rises and goes.
class RisingNumber : public Component {
public:
    void Describe(Fields& f) override;
    void OnLateFrame() override;

    void Add(int morePoints);
    /// False once it has begun to rise.
    bool TakesMore() const;

private:
    Ref<Label> label;

    int points = 0;
    int shownPoints = 0;
    double lastAddTime = 0;
    Gesture gesture;
};
