#include "frontend/home/CarouselScroller.h"

#include <numbers>

#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "ui/framework/lists/ScrollLoopController.h"
#include "ui/framework/tweens/Ramp.h"

COMPONENT(CarouselScroller);

void CarouselScroller::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, RegularAdCycleSec, adScrollSec, adRecoveryMinVelocity);
}

void CarouselScroller::OnFrame() {
    const bool isDragged = GetComponent<ScrollView>()->IsDragging();
    if (std::exchange(wasDragged, isDragged) == isDragged) return;
    scrolling.Stop();
    if (!isDragged) scrolling = StartRoutine(Run(0));
}

void CarouselScroller::RestartScrollRoutine() {
    scrolling.Stop();
    secondsRested = 0;
    scrolling = StartRoutine(Run(0));
}

void CarouselScroller::Step(bool isRight) {
    scrolling.Stop();
    secondsRested = 0;
    GetComponent<ScrollView>()->SetVelocity(Vec2(0));
    scrolling = StartRoutine(Run(isRight ? 1 : -1));
}

Routine CarouselScroller::Run(int firstStep) {
    const Ref<ScrollView> view = GetComponent<ScrollView>();
    const Ref<ScrollLoopController> loop = GetComponent<ScrollLoopController>();
    do {
        co_await NextFrame();
    } while (glm::length(view->GetVelocity()) > adRecoveryMinVelocity);
    view->SetVelocity(Vec2(0));

    for (int step = firstStep; loop->objs.size() > 1; step = 1) {
        co_await GlideTo(loop->GetCurrentIndex() + step);
        for (; secondsRested < RegularAdCycleSec; secondsRested += World::GetClock().GetFrameTime())
            co_await NextFrame();
        secondsRested = 0;
    }
}

Routine CarouselScroller::GlideTo(int index) {
    const Ref<RectTransform> content = GetComponent<ScrollView>()->content;
    const Ref<ScrollLoopController> loop = GetComponent<ScrollLoopController>();
    const Vec2 start = content->GetAnchoredPosition();
    const Vec2 end(-(loop->cellSize.x + loop->spacing.x) * index, start.y);
    if (start == end) co_return;
    const Callback<float> move(this, [=](float fraction) {
        content->SetAnchoredPosition(glm::mix(start, end, std::sin(fraction * std::numbers::pi_v<float> / 2)));
    });
    co_await Ramp(0, 1, adScrollSec, move);
}
