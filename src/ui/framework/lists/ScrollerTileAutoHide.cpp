/*
 * Switches a tile's content on only while its rectangle meets the view's. The content starts
 * switched off, and each late frame compares both rectangles in world space.
 */
#include "ui/framework/lists/ScrollerTileAutoHide.h"

#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"

void ScrollerTileAutoHide::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, scrollRect, autoHideRoot);
}
COMPONENT(ScrollerTileAutoHide);

void ScrollerTileAutoHide::OnFirstFrame() {
    if (!scrollRect) scrollRect = GetComponentInParents<ScrollView>();
    if (autoHideRoot) autoHideRoot->GetObject().SetActive(false);
}

void ScrollerTileAutoHide::OnLateFrame() {
    if (!scrollRect || !autoHideRoot) return;
    const Rect view = scrollRect->GetViewport().GetWorldRect();
    const Rect tile = autoHideRoot->GetWorldRect();
    // The overlap runs from the larger minimum to the smaller maximum, and must not be negative on
    // either axis. Shared edges count: a view from 0 to 500 shows a tile that starts at 500, but
    // not one at 501.
    const bool touches =
        glm::all(glm::lessThanEqual(glm::max(view.min, tile.min), glm::min(view.GetMax(), tile.GetMax())));
    autoHideRoot->GetObject().SetActive(touches);
}
