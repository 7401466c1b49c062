#pragma once

#include "engine/scene/Component.h"

class LayoutElement;
class ScrollView;

/// The first child of a scroll view's row or column: it grows until content that is shorter than the view is centred.
class ScrollRectCenterSpacer : public Component {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnFrame() override;

private:
    /// The nearest one above when empty.
    Ref<ScrollView> scrollRect;
    Ref<LayoutElement> layoutElement;
};
