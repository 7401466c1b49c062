/*
 * Measures what a canvas costs per frame when it is still, when its parts move and when a list
 * scrolls, and how many draw calls a mixed screen needs. Each figure makes a World, builds its
 * screen from JSON text, and then runs frames that end with a request for the canvas's batch.
 * Three of the figures share one printer, which sets a limit in milliseconds and also demands that
 * a frame allocates nothing. The draw call figure reads its number from a single frame instead.
 */
#include "Figure.h"
#include "engine/app/Frame.h"
#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasBatch.h"
#include "engine/input/Input.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"

namespace {

/// A canvas whose only child holds `nodes`.
Canvas& BuildScreen(std::string_view holder, std::string_view nodes) {
    // The holder is pasted in front of a colon and the list of nodes, so its last word must be the
    // key that takes the list. With "children" the inner object becomes {"children": [nodes]}.
    const std::string text = fmt::format(R"({{"canvas": 0, "children": [{{{}: [{}]}}]}})", holder, nodes);
    return *Templates::Build(JsonDocument::Parse(text).GetRoot())->GetComponent<Canvas>();
}

/// A whole frame up to the point where the graphics driver takes over.
void RunFrameOf(Canvas& canvas) {
    RunFrame(frameTime, [&] { benchmark::DoNotOptimize(canvas.GetBatch().GetQuadCount()); });
}

void PrintFrameFigure(std::string_view name, const std::function<void()>& frame, std::string_view baselineName,
                      const std::function<void()>& baseline, double limitMs) {
    const double milliseconds = MeasureSeconds(frame) * 1000;
    // The frame has already run under the clock when its allocations are counted, so what only a
    // first frame allocates is left out. If the time limit is missed, the count is skipped.
    const bool isMet = milliseconds < limitMs && CountAllocations(frame) == 0;
    const std::string goal = fmt::format("under {} ms, no allocation", limitMs);
    Figure{name, milliseconds, "ms", baselineName, MeasureSeconds(baseline) * 1000, goal, isMet}.Print();
}

}  // namespace

FIGURES(StillScreen) {
    World world;
    Canvas& canvas = BuildScreen(R"("anchor": "fill", "cell": [60, 20], "grid")", R"(
        {"repeat": 500, "button": "Fight", "style": "teal"},
        {"repeat": 250, "label": "Level $i"}, {"repeat": 250, "image": "gems/red"})");
    GetInput().ReportMouse(Vec2(320, 600));
    // Marking the canvas object as changed before each frame is the only difference from the
    // measured still frame.
    const auto changedFrame = [&] {
        canvas.GetObject().MarkChanged();
        RunFrameOf(canvas);
    };
    PrintFrameFigure(
        "still screen of 1,000 widgets", [&] { RunFrameOf(canvas); }, "gathered anew", changedFrame, 0.2);
}

FIGURES(SpritesAndLabels) {
    World world;
    // Each of the 100 cells has a panel and four images, which makes 500 sprites, and two labels,
    // which makes 200. One draw call for each would be the 700 of the baseline.
    Canvas& canvas = BuildScreen(R"("anchor": "fill", "cell": [60, 100], "grid")", R"(
        {"repeat": 100, "style": "paperPanel", "col": [
            {"image": "wrestlers/owl-portrait", "box": 40}, {"label": "Level $i", "style": "caption"},
            {"image": "gems/red", "effect": "Grey"}, {"image": "currency/coin"},
            {"label": "Сила", "style": "sentence"}, {"image": "icons/lock"}]})");
    RunFrameOf(canvas);
    const double calls = canvas.GetBatch().GetDrawCallCount();
    Figure{"500 sprites and 200 labels", calls, "draw calls", "one for each", 700, "at most 12", calls <= 12}.Print();
}

FIGURES(MovingBoard) {
    World world;
    Canvas& canvas = BuildScreen(R"("children")", R"(
        {"repeat": 81, "image": "", "color": "white", "box": 64}, {"repeat": 81, "children": [{"image": "gems/red"}]},
        {"repeat": 400, "image": "effects/star", "box": 16})");
    float place = 0;
    const auto move = [&] {
        // The place alternates between 1 and 0, so each call really moves all the parts and no
        // frame finds them where they were.
        place = 1 - place;
        // The first child is the holder from BuildScreen, and its children are the 562 parts: 81
        // squares, 81 gems and 400 stars.
        for (const auto& part : canvas.GetObject().GetChildren()[0]->GetChildren()) {
            part->GetTransform().SetLocalPosition({place, 0, 0});
        }
    };
    const auto frame = [&] {
        move();
        RunFrameOf(canvas);
    };
    PrintFrameFigure("moving board with 400 particles", frame, "moving alone", move, 0.5);
}

FIGURES(ScrollingList) {
    World world;
    Canvas& canvas = BuildScreen(R"("anchor": "fill", "mask": true, "children")", R"(
        {"name": "list", "anchor": "top-wide", "fitContent": "height", "col": [
            {"repeat": 200, "style": "nightPanel", "row": [{"image": "gems/red"}, {"label": "Entry $i"}]}]})");
    RectTransform& list = canvas.GetObject().FindByName("list")->GetRect();
    int step = 0;
    // The offset grows by 10 with each step and wraps after 100: step 1 gives 10, step 99 gives
    // 990 and step 100 gives 0. Two calls in a row thus never set the same position.
    const auto scroll = [&] { list.SetAnchoredPosition({0, ++step % 100 * 10}); };
    const auto frame = [&] {
        scroll();
        RunFrameOf(canvas);
    };
    PrintFrameFigure("scrolling list of 200 entries", frame, "moving alone", scroll, 0.5);
}
