/*
 * Tests a list that lays out items as tiles in columns, in sections with their own titles, column
 * counts and tile templates. A fill function writes each item into a tile, and NumberTile counts
 * these fills and names its object after the number, so the tests can find item 5 as "n5". They
 * check positions, reuse of tiles, measured heights, shelves that scroll sideways, fills that
 * throw or replace the list, and taps on items that are out of view.
 */
#include "ui/framework/lists/TileList.h"

#include <numeric>

#include "engine/input/Things.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "support/LogCapture.h"
#include "support/PlayTest.h"
#include "support/ScreenTemplate.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

struct NumberTile : Component {
    // Shared by all tiles, and so also by all tests; the fixture sets it back to 0.
    static inline int fills = 0;
    Ref<Label> text;

    void Describe(Fields& f) override { FIELDS(f, text); }
    void Show(int number) {
        ++fills;
        // A reused tile gets a new name with its new number, so a name finds the tile that shows
        // that item now.
        GetObject().SetName(fmt::format("n{}", number));
        text->SetText(std::to_string(number));
    }
};
SCREEN("test_number_tile", NumberTile);
SCREEN("test_wordy_tile", NumberTile);

std::vector<int> Count(int first, int count) {
    std::vector<int> numbers(count);
    std::iota(numbers.begin(), numbers.end(), first);
    return numbers;
}

Rect GetBounds(std::string_view thing) {
    return GetThing(thing).GetRect().GetWorldRect();
}

class TileListTest : public PlayTest {
protected:
    // The list member below is shown before this body runs. That works because the tile templates
    // aren't needed until a test adds items.
    TileListTest() {
        AddScreenTemplate("test_number_tile", R"({"frame": "tile", "class": "NumberTile", "box": [100, 88],
            "children": [{"id": "text", "label": "", "anchor": "fill"}]})");
        AddScreenTemplate("test_wordy_tile",
                          R"({"class": "NumberTile", "col": [{"id": "text", "label": "", "wrap": true}]})");
        NumberTile::fills = 0;
    }

    Ref<TileList> list = Show(R"({"use": "ui/tile-list", "box": [612, 400], "columns": 4, "emptyText": "Nobody"})")
                             ->GetComponent<TileList>();
};

TEST_F(TileListTest, SectionsHaveTheirDividersAndColumnsAndTilesKeepTheirSize) {
    list->Add<NumberTile>(Count(0, 5), &NumberTile::Show, {.title = "First"});
    // A section without items shows no title either.
    list->Add<NumberTile>(Count(0, 0), &NumberTile::Show, {.title = "Empty"});
    list->Add<NumberTile>(Count(10, 2), &NumberTile::Show, {.columns = 2});
    Play("wait 0.5 \n expect exists text:First \n expect gone text:Empty \n expect gone text:Nobody");
    EXPECT_EQ(GetBounds("n0").size, Vec2(100, 88));
    // Four columns with gaps of 12 in a width of 612 are 144 wide each, so a step is 156 and three
    // steps are 468. The tiles stay 100 wide inside them.
    EXPECT_EQ(GetBounds("n3").GetCenter() - GetBounds("n0").GetCenter(), Vec2(468, 0));
    EXPECT_EQ(GetBounds("n4").GetCenter() - GetBounds("n0").GetCenter(), Vec2(0, -100));
    // Two columns are 300 wide each with a gap of 12, so their centres lie 156 to either side of
    // the middle.
    EXPECT_EQ(GetBounds("n10").GetCenter().x, -156);
    EXPECT_EQ(GetBounds("n11").GetCenter().x, 156);

    list->Clear();
    Play("frames 1 \n expect exists text:Nobody \n expect gone n0 \n expect gone text:First");
}

TEST_F(TileListTest, OnlyTilesInViewAreFilledAndNewItemsKeepTheScrollPosition) {
    list->Show<NumberTile>(Count(0, 10'001), &NumberTile::Show);
    RunSeconds(0.5);
    // A view of 400 touches at most five lines of four tiles.
    EXPECT_LE(NumberTile::fills, 20);
    list->ScrollToEnd();
    // 10,001 items fill 2,500 lines and leave one item for the last line.
    EXPECT_EQ(list->GetTiles<NumberTile>().size() % 4, 1u)
        << "A recycled line must hide the tiles that it does not need";

    // Item 5002 is in the line that starts with item 5000, so that line comes to the top.
    list->ScrollTo(5002);
    const Rect place = GetBounds("n5000");
    EXPECT_NEAR(place.GetMax().y, 200, 12);
    // The numbers start one higher, so 5001 must now stand exactly where 5000 was.
    list->Show<NumberTile>(Count(1, 10'001), &NumberTile::Show);
    RunFrames();
    EXPECT_EQ(GetBounds("n5001"), place);
}

TEST_F(TileListTest, ATileWithoutAHeightIsAsHighAsItsItemNeeds) {
    // Needs at least one line, since the count less one is the number of line breaks. Setting the
    // text after Show replaces the number but keeps the name.
    const auto fill = [](NumberTile& tile, int lines) {
        tile.Show(lines);
        tile.text->SetText(std::string(lines - 1, '\n') + "Line");
    };
    list->Show<NumberTile>(std::vector{1, 5, 2}, fill, {.columns = 1, .tile = "test_wordy_tile"});
    RunSeconds(0.5);
    EXPECT_NEAR(GetBounds("n5").size.y, 5 * GetBounds("n1").size.y, 1);
    EXPECT_NEAR(GetBounds("n5").min.y - GetBounds("n2").GetMax().y, 12, 0.01);
    EXPECT_EQ(GetBounds("n5").size.x, 612);

    const LogCapture log;
    const auto fillMost = [fill](NumberTile& tile, int lines) {
        // Only the middle item fails; the items before and after it must still appear.
        if (lines == 5) Throw("Bad item");
        fill(tile, lines);
    };
    list->Show<NumberTile>(std::vector{1, 5, 2}, fillMost, {.columns = 1, .tile = "test_wordy_tile"});
    Play("wait exists n1 \n expect exists n2");
}

TEST_F(TileListTest, AShelfCountsItsColumnsAsRows) {
    const Ref<TileList> shelf =
        Show(R"({"name": "shelf", "use": "ui/tile-list", "horizontal": true, "columns": 2, "box": [400, 198]})")
            ->GetComponent<TileList>();
    shelf->Show<NumberTile>(Count(0, 40), &NumberTile::Show);
    RunSeconds(0.5);
    EXPECT_EQ(GetBounds("n0").size, Vec2(100, 88));
    // Items run down a column first, so item 3 is in the second column and the second row: 100 +
    // 12 to the right and 88 + 12 down.
    EXPECT_EQ(GetBounds("n3").GetCenter() - GetBounds("n0").GetCenter(), Vec2(112, -100));
    Play("tap shelf/n39");
}

TEST_F(TileListTest, AFillThatFailsOrChangesTheListDoesNoHarm) {
    const LogCapture log;
    list->Show<NumberTile>(Count(0, 12), [this](NumberTile& tile, int number) {
        if (number == 1) Throw("Bad item");
        // Replaces the list from inside a fill. The line after it still writes to the old tile,
        // which must therefore last until the fill returns.
        if (number == 2) list->Show<NumberTile>(Count(50, 1), &NumberTile::Show);
        tile.Show(number);
    });
    Play("frames 3 \n expect exists n50 \n expect gone n3");
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr("Bad item")));
}

TEST_F(TileListTest, TheRobotScrollsToWhatItTaps) {
    list->Show<NumberTile>(Count(0, 200), &NumberTile::Show);
    // Item 150 starts out of view, so the tap has to scroll to it first; tapping 3 scrolls back,
    // and the tile of 150 is given up.
    Play("tap list/n150 \n expect heard ui/paper \n tap list/text:3 \n expect gone n150");
    // The same search has to work in an ordinary scroll view, where all 40 boxes exist from the
    // start.
    Show(R"({"box": [300, 300], "scroll": {"col": [{"repeat": 40, "name": "Box$i", "toggle": "Box"}]}})");
    Play("tap Box33 \n expect value Box33 isOn true");
}

}  // namespace
