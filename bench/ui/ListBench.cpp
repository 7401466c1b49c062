/*
 * Measures a long list while it scrolls: the time of a frame with 10,000 rows against 100, the
 * memory allocations, and the number of rows bound. Ranking builds the screen from a template and
 * gives the list one record per row, whose callback fills the cell that shows it. Its constructor
 * already scrolls, so what the list makes at first is not part of the measurements. Each Ranking
 * needs a World that is made before it and outlives it.
 */
#include "Figure.h"
#include "engine/app/Frame.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasBatch.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "ui/framework/lists/ScrollerController.h"

namespace {

constexpr float rowPitch = 100;
/// A hard flick: a new row in every second frame.
constexpr float unitsPerFrame = 50;

/// A screen that is one list, which a flick carries on and on.
class Ranking : public Object {
public:
    Ranking(int rows, bool changesTexts) : changesTexts(changesTexts) {
        const JsonDocument screen = JsonDocument::Parse(R"({"canvas": 0, "children": [
            {"use": "ui/list", "anchor": "fill", "tileSize": 86, "cellViewTemplate": {"style": "nightPanel", "children": [
                {"image": "wrestlers/owl-portrait", "box": 68, "anchor": "left"}, {"label": "Owl", "box": [200, 40]}]}}]})");
        canvas = Templates::Build(screen.GetRoot())->GetComponent<Canvas>();
        list = canvas->GetComponentInChildren<ScrollerController>();
        ScrollerController::Records records(rows);
        // The vector starts with empty pointers, so each row gets its own record here. The list
        // asks for a cell's content through the record's callback.
        for (auto& record : records) {
            record = std::make_shared<ScrollerDataBase>();
            record->dataPopulateCallback.Connect(this, &Ranking::Fill);
        }
        list->SetData(std::move(records));
        list->Reset();
        // A hundred frames of 50 units pass 5,000 units of the list before anything is measured.
        Scroll(100);
    }

    /// Whole frames, up to the point where the graphics driver takes over.
    void Scroll(int frames = 1) {
        for (int frame = 0; frame < frames; ++frame) {
            // The remainder takes the list back to its start when it passes the end, so even 100
            // rows can be scrolled for any number of frames.
            list->SetScrollerPos(std::fmod(list->GetScrollerPos() + unitsPerFrame, list->myScroller->GetScrollSize()));
            // The callback asks the canvas for its batch and does not draw it. DoNotOptimize keeps
            // the compiler from dropping the question.
            RunFrame(frameTime, [this] { benchmark::DoNotOptimize(canvas->GetBatch().GetQuadCount()); });
        }
    }

    // Counts calls of Fill, including those from the constructor, so a caller who wants a span
    // sets it to zero first.
    int boundRows = 0;

private:
    void Fill(ScrollerTileCellView& cell, ScrollerDataBase&) {
        ++boundRows;
        // The picture must stay the first child in the template above, as it is found by its
        // place. Even and odd rows alternate between two portraits, so a reused cell may have to
        // change its sprite.
        cell.GetObject().GetChildren()[0]->GetComponent<Image>()->SetSprite(portraits[cell.GetDataIndex() % 2]);
        if (changesTexts) cell.GetComponentInChildren<Label>()->SetText(std::to_string(cell.GetDataIndex()));
    }

    bool changesTexts;
    std::array<SpritePtr, 2> portraits{Sprite::Load("wrestlers/owl-portrait"), Sprite::Load("wrestlers/oma-portrait")};
    Ref<Canvas> canvas;
    Ref<ScrollerController> list;
};

double MeasureFrameMs(int rows) {
    World world;
    Ranking ranking(rows, true);
    return MeasureSeconds([&] { ranking.Scroll(); }) * 1000;
}

double CountScrollAllocations(int frames, bool changesTexts) {
    World world;
    Ranking ranking(10'000, changesTexts);
    // The list is built before the counting starts, so the scrolling alone is counted.
    return static_cast<double>(CountAllocations([&] { ranking.Scroll(frames); }));
}

}  // namespace

FIGURES(LongList) {
    const double frame = MeasureFrameMs(10'000);
    const double shortFrame = MeasureFrameMs(100);
    Figure{"a frame of scrolling 10,000 rows", frame, "ms", "100 rows", shortFrame, "under 0.5 ms", frame < 0.5}
        .Print();

    constexpr int frames = 1000;
    const double allocations = CountScrollAllocations(frames, false);
    const double withTexts = CountScrollAllocations(frames, true);
    Figure{"scrolling by 500 of 10,000 rows",
           allocations,
           "allocations",
           "each row shaping a new text",
           withTexts,
           "none",
           allocations == 0}
        .Print();

    World world;
    Ranking ranking(10'000, false);
    // Drops the rows that the constructor has bound.
    ranking.boundRows = 0;
    ranking.Scroll(frames);
    const double bound = ranking.boundRows;
    // 1,000 frames of 50 units cover 50,000 units, which at a pitch of 100 are 500 rows.
    const double cameIntoView = frames * unitsPerFrame / rowPitch;
    Figure{"rows bound meanwhile", bound, "rows", "rows that came into view", cameIntoView, "no others",
           bound <= cameIntoView}
        .Print();
}
