/*
 * Decides each frame whether the carousel is held, let go, gliding or resting. A release or a fast
 * movement picks a target through `OnReleased`; `GlideTo` stores both ends of the way, and `Glide`
 * moves the content along it on later frames. Rest time grows only when no glide is under way.
 */
#include "frontend/carousel/CarouselScroller.h"

#include <numbers>

#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "ui/framework/lists/ScrollLoopController.h"

COMPONENT(CarouselScroller);

void CarouselScroller::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, RegularAdCycleSec, adScrollSec, swipeMinVelocity);
}

void CarouselScroller::OnFrame() {
    const Ref<ScrollView> view = GetComponent<ScrollView>();
    const Ref<ScrollLoopController> loop = GetComponent<ScrollLoopController>();
    // Stands still during a drag, so a swipe counts from the tile where it began, not from one it
    // has already reached.
    if (!wasDragged) indexBeforeDrag = loop->GetCurrentIndex();
    const bool isDragged = view->IsDragging();
    const bool isReleased = std::exchange(wasDragged, isDragged) && !isDragged;
    if (isDragged || loop->objs.size() < 2) return;
    if (isReleased || std::abs(view->GetVelocity().x) >= swipeMinVelocity) OnReleased();

    const float seconds = World::GetClock().GetFrameTime();
    if (secondsGlided < adScrollSec) return Glide(seconds);
    secondsRested += seconds;
    if (secondsRested < RegularAdCycleSec) return;
    secondsRested = 0;
    GlideTo(loop->GetCurrentIndex() + 1);
}

void CarouselScroller::OnReleased() {
    const Ref<ScrollView> view = GetComponent<ScrollView>();
    const float velocity = view->GetVelocity().x;
    // Cleared so that the same throw does not count as another swipe on the next frame.
    view->SetVelocity(Vec2(0));
    if (std::abs(velocity) < swipeMinVelocity) return GlideTo(GetComponent<ScrollLoopController>()->GetCurrentIndex());
    secondsRested = 0;
    // Leftward movement is negative: -300 from tile 2 leads to tile 3.
    GlideTo(indexBeforeDrag + (velocity < 0 ? 1 : -1));
}

void CarouselScroller::RestartScrollRoutine() {
    secondsRested = 0;
    GlideTo(GetComponent<ScrollLoopController>()->GetCurrentIndex());
}

void CarouselScroller::GlideTo(int index) {
    const Ref<ScrollLoopController> loop = GetComponent<ScrollLoopController>();
    glideStart = GetComponent<ScrollView>()->content->GetAnchoredPosition().x;
    // With cells of 300 and spacing of 20, index 2 lies at -640. The index is not wrapped here.
    glideEnd = -(loop->cellSize.x + loop->spacing.x) * static_cast<float>(index);
    // With no way to go, the glide counts as finished at once.
    secondsGlided = glideStart == glideEnd ? adScrollSec : 0;
}

void CarouselScroller::Glide(float seconds) {
    secondsGlided = std::min(secondsGlided + seconds, adScrollSec);
    // A quarter of a sine wave starts fast and slows down: half the time covers about 0.71 of the
    // way.
    const float share = std::sin(secondsGlided / adScrollSec * std::numbers::pi_v<float> / 2);
    RectTransform& content = *GetComponent<ScrollView>()->content;
    content.SetAnchoredPosition({glm::mix(glideStart, glideEnd, share), content.GetAnchoredPosition().y});
}
