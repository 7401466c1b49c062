#pragma once

#include <vector>

#include "engine/base/Color.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

class Image;
class ScrollView;

/// Turns the horizontal scroll view beside it into pages with pips. The pages are the active children of its content,
/// and a drag or a turn of the wheel leads to the next one in its direction.
class BattleCharInfoPopupScroller : public Component, public IDragHandler, public IWheelHandler {
public:
    void Describe(Fields& f) override;

    /// Counts the pages anew, and shows that one or the last.
    void Init(int startPage);
    int GetPageCount() const { return pageCount; }
    int GetCurrentPage() const { return currentPage; }

    void OnBeginDrag(PointerEvent&) override { snapping.Stop(); }
    void OnDrag(PointerEvent&) override;
    void OnEndDrag(PointerEvent&) override;
    void OnWheel(PointerEvent& event) override;

private:
    /// These two count in pages, so 1.5 lies between the second and the third.
    float GetScrollIndex() const;
    void SetScrollIndex(float index);
    void LightPip(int page);
    void GlideTo(int page);

    Ref<ScrollView> view;
    /// There is one for each page that there can be.
    std::vector<Ref<Image>> pips;
    Color litColor, dimColor;
    float scrollSnapTime = 0.25f;
    int pageCount = 0;
    int currentPage = 0;
    RoutineHandle snapping;
};
