#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

/// Gives a rectangle the size of another one, within limits.
class MatchRectSize : public Component {
public:
    /// Its own when empty.
    Ref<RectTransform> slaveRect;
    Ref<RectTransform> masterRect;
    /// Negative for no limit on that axis. A template gives them under "set", as `minSize` is also a word.
    Vec2 minSize{-1};
    Vec2 maxSize{-1};

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    std::optional<Vec2> lastKnownSize;
};
