#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

/// Lets the distances between a rectangle and its anchors grow and shrink with its parent.
class IrregularScaleAnchorHelper : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override { RecordOffsets(); }
    void OnFrame() override;

    /// The present distances become those for the parent's present size.
    void SetInitalValues();

private:
    void RecordOffsets();
    Vec2 GetParentSize() const;

    /// The size for which the template's distances are meant. On an axis where it is 0 they stay as they are.
    Vec2 initialParentSize{0};
    Vec2 initialMin{0};
    Vec2 initialMax{0};
    std::optional<Vec2> fittedParentSize;
};
