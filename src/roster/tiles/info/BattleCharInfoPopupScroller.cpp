/*
 * Snaps a scroll view to whole pages and lights the pip of the present one. Init has to follow
 * each change of the pages, because it counts them and fixes the range that LightPip clamps to.
 * Drags and the wheel both end in GlideTo, which moves the view towards `currentPage`.
 */
#include "roster/tiles/info/BattleCharInfoPopupScroller.h"

#include "engine/canvas/Image.h"
#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "ui/framework/tweens/Ramp.h"

COMPONENT(BattleCharInfoPopupScroller);

namespace {

/// A slower drag counts as let go at rest. It is in units a second.
constexpr float flickSpeed = 40;

}  // namespace

void BattleCharInfoPopupScroller::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, view, pips, litColor, dimColor, scrollSnapTime);
}

void BattleCharInfoPopupScroller::Init(int startPage) {
    // A glide still under way would go on setting the offset after the jump to the start page.
    snapping.Stop();
    SceneObject& content = view->content->GetObject();
    pageCount = static_cast<int>(std::ranges::count_if(content.GetChildren(), &SceneObject::IsActiveSelf));
    for (int page = 0; page < std::ssize(pips); ++page) pips[page]->GetObject().SetActive(page < pageCount);
    // The layout has to be up to date before the offset is set for the new pages.
    Layout::RebuildNow(content);
    LightPip(startPage);
    SetScrollIndex(static_cast<float>(currentPage));
}

float BattleCharInfoPopupScroller::GetScrollIndex() const {
    return view->GetOffset().x / view->GetViewport().GetSize().x;
}

void BattleCharInfoPopupScroller::SetScrollIndex(float index) {
    view->SetOffset({index * view->GetViewport().GetSize().x, 0});
}

void BattleCharInfoPopupScroller::LightPip(int page) {
    // The inner `max` keeps the upper bound at 0 without pages, as `clamp` needs bounds in order.
    // With three pages, a request for 4 gives 2.
    currentPage = std::clamp(page, 0, std::max(pageCount - 1, 0));
    for (int index = 0; index < std::ssize(pips); ++index)
        pips[index]->SetColor(index == currentPage ? litColor : dimColor);
}

void BattleCharInfoPopupScroller::OnDrag(PointerEvent&) {
    LightPip(static_cast<int>(std::lrint(GetScrollIndex())));
}

void BattleCharInfoPopupScroller::OnEndDrag(PointerEvent&) {
    const float from = GetScrollIndex();
    const float speed = view->GetVelocity().x;
    // A positive speed leads back to the lower page. From 1.3, a speed of 100 ends at 1, -100 at
    // 2, and 10 at the nearest, 1.
    GlideTo(static_cast<int>(speed > flickSpeed    ? std::floor(from)
                             : speed < -flickSpeed ? std::ceil(from)
                                                   : std::rint(from)));
}

void BattleCharInfoPopupScroller::OnWheel(PointerEvent& event) {
    const float notches = event.wheel.x - event.wheel.y;
    // It counts from the page aimed at, not from the offset, so a second notch during a glide
    // leads one page further.
    if (notches != 0) GlideTo(currentPage + (notches > 0 ? 1 : -1));
}

void BattleCharInfoPopupScroller::GlideTo(int page) {
    const float from = GetScrollIndex();
    LightPip(page);
    const Callback<float> move(this, [this, from](float progress) {
        // The glide starts fast and slows down: halfway through the time, sqrt(0.5 * 1.5) is about
        // 0.87 of the way.
        const float eased = std::sqrt(progress * (2 - progress));
        SetScrollIndex(from + (currentPage - from) * eased);
    });
    snapping = StartRoutine(Ramp(0, 1, scrollSnapTime, move));
}
