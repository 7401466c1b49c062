/*
 * Times the push and pop of a screen with sixty rows, first as it comes and then after it has been
 * warmed up. The screen's name ties the parts together: SCREEN registers the class under it, the
 * generator supplies the template for its path, and the pushes ask for it.
 */
#include "Figure.h"
#include "engine/app/Frame.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

class BusyScreen : public UIScreen {};

/// Sixty rows of picture, text and button.
JsonDocument MakeBusyScreen() {
    return JsonDocument::Parse(R"({"canvas": 0, "class": "BusyScreen", "children": [
        {"name": "content", "anchor": "fill", "col": [{"repeat": 60, "box": [600, 60], "row": [
            {"image": "icons/mail", "box": [48, 48]},
            {"label": "Row $i", "style": "sentence", "flex": 1},
            {"button": "Open", "box": [140, 48]}]}]}]})");
}

double MeasurePushAndPop() {
    const Ref<UIManager> screens = UIManager::Instance();
    const auto runUntilIdle = [&] {
        while (!screens->IsScreenTransitionIdle()) RunFrame(frameTime);
    };
    // The pop is part of the timed work, so each repetition starts without the screen.
    return MeasureSeconds([&] {
        screens->QueuePush("bench_busy");
        runUntilIdle();
        screens->QueuePop();
        runUntilIdle();
    });
}

}  // namespace

SCREEN("bench_busy", BusyScreen);

FIGURES(PushingACachedScreen) {
    const World world;
    // The template must be known before the first push asks for it.
    Templates::AddGenerator(UITemplates::GetPath("bench_busy"), MakeBusyScreen);
    Instantiate("ui/services");
    // The baseline has to come first, because the warmup below changes how later pushes get the
    // screen.
    const double baseline = MeasurePushAndPop() * 1e3;
    UIManager::Instance()->WarmupScreen("bench_busy");
    const double milliseconds = MeasurePushAndPop() * 1e3;
    Figure{"push and pop of a cached screen of 60 rows",
           milliseconds,
           "ms",
           "made anew each time",
           baseline,
           "under 1 ms",
           milliseconds < 1}
        .Print();
}
