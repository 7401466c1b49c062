#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class ScrollView;

/// Makes an endless carousel of the cells in the `ScrollView` beside it, whose movement must be unrestricted: it
/// keeps the neighbours of the centred cell at its sides. Cells are ordered to the right, or upwards.
class ScrollLoopController : public Component {
public:
    /// It runs after the scroll view has moved.
    static constexpr int executionOrder = 1;

    Vec2 cellSize{0};
    Vec2 spacing{0};
    /// The cells: children of the content.
    std::vector<Ref<SceneObject>> objs;

    void Describe(Fields& f) override;
    void OnLateFrame() override;

    /// Starts the loop from where the cells stand now. Call it again after changing any of the fields.
    void Init();
    /// How many cells the content has moved on: negative, or beyond the last, once it has gone round.
    int GetCurrentIndex() const;
    /// Which of `objs` is in the middle.
    int GetCentredCell() const;
    /// Moves until the cell of that index is in the middle, as `GetCurrentIndex` counts.
    Routine GlideTo(int index, float seconds);
    /// Shows the cell of that index at once.
    void JumpTo(int index);
    /// Puts the cells back and takes the whole rounds out of the content's offset. Gives `GetCurrentIndex`.
    int ResetPosition();

private:
    int Wrap(int index) const;
    void MoveAlong(Transform& transform, float place) const;

    Ref<Transform> content;
    int axis = 0;
    /// From one cell to the next.
    float pitch = 0;
    /// Along the axis, as `Init` found them. Empty while the loop does not run.
    std::vector<float> places;
};
