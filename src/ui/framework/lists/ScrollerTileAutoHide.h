#pragma once

#include "engine/scene/Component.h"

class ScrollView;

/// Switches a tile's content off while it lies outside the viewport, for tiles that are costly to keep running.
class ScrollerTileAutoHide : public Component {
public:
    /// It runs after the scroll view and the list have moved.
    static constexpr int executionOrder = 2;

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnLateFrame() override;

    void Init(Ref<ScrollView> view) { scrollRect = view; }

private:
    /// The nearest one above when empty.
    Ref<ScrollView> scrollRect;
    Ref<RectTransform> autoHideRoot;
};
