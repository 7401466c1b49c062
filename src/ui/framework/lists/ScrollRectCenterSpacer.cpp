/*
 * Sizes a spacer in each frame to half the room that the other content leaves in the view, along
 * the one axis that scrolls. A view that scrolls both ways, or neither, gets no spacing.
 */
#include "ui/framework/lists/ScrollRectCenterSpacer.h"

#include "engine/layout/LayoutElement.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"

void ScrollRectCenterSpacer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, scrollRect);
}
COMPONENT(ScrollRectCenterSpacer);

void ScrollRectCenterSpacer::OnFirstFrame() {
    if (!scrollRect) scrollRect = GetComponentInParents<ScrollView>();
    layoutElement = GetObject().GetOrAddComponent<LayoutElement>();
}

void ScrollRectCenterSpacer::OnFrame() {
    if (!scrollRect) return;
    // Its own size is taken out, or its growth would feed back. View 500, content 340, spacer 40:
    // the others take 300, so it becomes 100 and stays there.
    const Vec2 others = scrollRect->content->GetSize() - GetRect().GetSize();
    const Vec2 room = glm::max(scrollRect->GetViewport().GetSize() - others, 0.0f);
    const Vec2 half = glm::round(room / 2.0f);  // whole units, or rounding errors would lay it out in every frame
    layoutElement->SetMin(Horizontal, scrollRect->horizontal && !scrollRect->vertical ? half.x : 0);
    layoutElement->SetMin(Vertical, scrollRect->vertical && !scrollRect->horizontal ? half.y : 0);
}
