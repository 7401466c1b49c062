/*
 * Tests the scrolling lists: the offset search on its own, the list with cells of one size, and
 * the list that mixes cell templates and measures them. The fixture builds a list from a template
 * string, adds records that count how often they are bound, and hands them over with Reload. The
 * tests then drag, jump or resize and check which texts are shown, where the cells lie and how
 * often each record was bound. A list has to be shown before records are added, because their
 * callbacks are connected to the screen.
 */
#include "engine/files/Assets.h"
#include "engine/scene/RectTransform.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"
#include "support/LogCapture.h"
#include "support/PlayTest.h"
#include "ui/framework/lists/MultiViewScrollerController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

SCREEN("test_fixed_cell", ScrollerTileCellView);
SCREEN("test_text_cell", ScrollerTileCellView);

// A record that counts each call of its callback. Binding a cell only to measure it counts too,
// which the tests of mixed lists rely on.
struct Line : MultiViewScrollerData {
    std::string templateName;
    std::string text;
    int timesBound = 0;

    std::string_view GetTemplateName() const override { return templateName; }
};

struct Tutorial : Component, ITutorial {
    bool isComplete = false;
    bool IsFTUEComplete() const override { return isComplete; }
};

class ListTest : public PlayTest {
protected:
    // The text is a format string, so doubled braces stand for single ones. The keys are inserted
    // as an argument, and braces inside them are not read again.
    void ShowList(std::string_view keys) {
        list = Show(fmt::format(R"({{"box": [400, 300], "padding": 0, "spacing": 10, {}}})", keys))
                   ->GetComponent<ScrollerController>();
    }

    // Rows are 100 high with a gap of 10, so row n starts at 110 * n and the box of 300 shows
    // three or four of them.
    void ShowRows(int count, std::string_view moreKeys = "") {
        ShowList(fmt::format(R"("use": "ui/list", "tileSize": [150, 100], "cellViewTemplate": {{"label": ""}}, {})",
                             moreKeys));
        for (int i = 0; i < count; ++i) Add("", std::to_string(i));
        Reload();
    }

    // The returned reference stays valid while the record is in the list of records, even when
    // that vector grows, because each record is allocated on its own.
    Line& Add(std::string templateName, std::string text) {
        const auto line = std::make_shared<Line>();
        line->templateName = std::move(templateName);
        line->text = std::move(text);
        line->dataPopulateCallback.Connect(screen.Get(),
                                           [&line = *line](ScrollerTileCellView& cell, ScrollerDataBase&) {
                                               ++line.timesBound;
                                               cell.GetComponentInChildren<Label>()->SetText(line.text);
                                           });
        records.push_back(line);
        return *line;
    }

    // Passes a copy of the pointers, so the tests can still look at the same records and change
    // the vector afterwards.
    void Reload(bool keepPosition = false) {
        list->SetData(records);
        list->Reset(keepPosition);
    }

    std::vector<std::string> GetShown() const {
        std::vector<std::string> texts;
        for (const auto cell : list->GetActiveCells())
            texts.push_back(cell->GetComponentInChildren<Label>()->GetText());
        return texts;
    }

    // The index counts the active cells from the first one, not the records.
    Rect GetCellRect(int shownIndex) const { return list->GetActiveCells().at(shownIndex)->GetRect().GetWorldRect(); }

    // Member initialisers run before a test's body, so this asset folder is added before any list
    // is shown.
    Hold cells = Assets::AddRoot(Assets::GetProjectFolder() / "tests/ui/framework/lists/assets");
    Ref<ScrollerController> list;
    ScrollerController::Records records;
};

TEST(ListOffsetsTest, FindsTheCellsThatReachIntoASpan) {
    ListOffsets offsets(10);
    for (const float size : {100, 50, 200}) offsets.Append(size);  // 0-100, 110-160, 170-370
    // A cell counts only if the span reaches into it: up to 110 finds the first cell alone, up to
    // 111 also the second. The span 102 to 108 lies in a gap and gives an empty range at the next
    // cell.
    const std::tuple<float, float, CellRange> cases[] = {
        {0, 110, {0, 1}},   {0, 111, {0, 2}},   {99, 171, {0, 3}},   {100, 170, {1, 2}},
        {102, 108, {1, 1}}, {-90, -10, {0, 0}}, {369, 1000, {2, 3}}, {370, 1000, {3, 3}},
    };
    for (const auto& [from, to, range] : cases) EXPECT_EQ(offsets.FindBetween(from, to), range) << from << " " << to;
    EXPECT_EQ(ListOffsets().FindBetween(0, 100), CellRange());
}

TEST_F(ListTest, ScrollingBindsEachRowOnceAndReusesAFewCells) {
    ShowRows(10'000);
    EXPECT_THAT(GetShown(), ElementsAre("0", "1", "2"));
    // Eight drags come to about 2160. Row 19 covers 2090 to 2190, so it is the first one still in
    // view.
    for (int i = 0; i < 8; ++i) Play("drag list by 0 270");
    EXPECT_THAT(GetShown(), ElementsAre("19", "20", "21", "22"));
    EXPECT_LE(list->GetContainerRoot().GetChildren().size(), 4u);
    // The comparison gives 1 for the rows up to 22 and 0 for the later ones, which is the expected
    // number of bindings.
    for (int i = 0; i < 30; ++i) EXPECT_EQ(static_cast<Line&>(*records[i]).timesBound, i <= 22) << i;

    Play("drag list by 0 -270");
    EXPECT_THAT(GetShown(), ElementsAre("17", "18", "19", "20"));
}

TEST_F(ListTest, AJumpPutsTheRowAtTheStartAsFarAsTheEndAllows) {
    ShowRows(10'000);
    // The row goes to the start of the view, not to its middle: the box is 300 high around 0, so
    // its upper edge is at 150.
    list->CenteringCell(*records[7000]);
    EXPECT_EQ(GetShown()[1], "7000");
    EXPECT_NEAR(GetCellRect(1).GetMax().y, 150, 0.2);

    // The last row can't reach the upper edge because nothing follows it, so it rests on the lower
    // edge at -150.
    list->CenteringCell(*records.back());
    EXPECT_EQ(GetShown().back(), "9999");
    EXPECT_NEAR(GetCellRect(2).min.y, -150, 0.2);

    // A record that isn't in the list sends it back to the start.
    list->CenteringCell(Line());
    EXPECT_NEAR(list->GetScrollerPos(), 0, 0.2);
}

TEST_F(ListTest, AVeryLongListComesToRestAtBothEnds) {
    ShowRows(10'000);
    const ScrollView& view = list->myScroller->GetScrollView();
    // This flick pulls beyond the start and the later one beyond the end. The content is 1,099,990
    // long, where a float moves in steps of 0.125, and the list must still come to a full stop.
    Play("flick list by 0 -200 \n wait 2");
    EXPECT_EQ(view.GetVelocity(), Vec2(0));
    list->myScroller->JumpToEnd();
    Play("flick list by 0 200 \n wait 2");
    EXPECT_EQ(view.GetVelocity(), Vec2(0));
    EXPECT_NEAR(list->GetScrollerPos(), list->myScroller->GetScrollSize(), 0.2);
}

TEST_F(ListTest, AHorizontalListRunsToTheRightWithinItsPadding) {
    ShowRows(20, R"("horizontal": true)");
    list->myScroller->padding = {5, 20, 5, 30};
    Reload();
    // The left edge is -200 + 5 + 150 + 10 = -35. The height is what the padding of 20 above and
    // 30 below leaves of 300, whatever the tile size says.
    EXPECT_EQ(GetCellRect(1), (Rect{{-35, -120}, {150, 250}}));
    Play("drag list by -190 0");
    EXPECT_THAT(GetShown(), ElementsAre("1", "2", "3"));
}

TEST_F(ListTest, AResetKeepsThePositionWhereTheNewDataAllows) {
    ShowRows(100);
    list->SetScrollerPos(1100);
    Reload(true);
    EXPECT_EQ(list->GetScrollerPos(), 1100);

    // Five rows are 540 long, so the furthest position is 540 - 300 = 240. Row 1 ends at 210 and
    // is out of view there.
    records.resize(5);
    list->SetData(records);
    // Scrolls between SetData and Reset, when the list still has places for 100 rows but records
    // for five.
    Play("drag list by 0 200");  // old places, new data
    list->Reset(true);
    EXPECT_THAT(GetShown(), ElementsAre("2", "3", "4"));

    Reload(false);
    EXPECT_EQ(list->GetScrollerPos(), 0);
    records.clear();
    Reload();
    EXPECT_THAT(GetShown(), IsEmpty());
}

TEST_F(ListTest, AListThatStandsAtItsEndKeepsItInView) {
    // One row is shorter than the box and has to stand at its lower edge; 100 rows have to be
    // scrolled there.
    for (const int count : {1, 100}) {
        SCOPED_TRACE(count);
        records.clear();
        ShowRows(count, R"("standsAtEnd": true)");
        list->myScroller->JumpToEnd();
        for (const float height : {300, 200, 400}) {
            list->GetRect().SetSize({400, height});
            RunFrames();
            const int last = static_cast<int>(GetShown().size()) - 1;
            EXPECT_EQ(GetShown().at(last), std::to_string(count - 1));
            EXPECT_NEAR(GetCellRect(last).min.y, list->GetRect().GetWorldRect().min.y, 0.2) << height;
        }
    }
}

TEST_F(ListTest, ACellMayReloadTheListWhileItIsFilled) {
    ShowRows(10);
    records.back()->dataPopulateCallback.Connect(screen.Get(), [this](ScrollerTileCellView&, ScrollerDataBase&) {
        // Stops the second fill from adding again; without it each reload would cause another.
        if (records.size() > 10) return;
        Add("", "more");
        Reload(true);
    });
    list->myScroller->JumpToEnd();
    RunFrames();
    // The first jump brings the last row into view and so adds a row behind it. This one goes to
    // the new end.
    list->myScroller->JumpToEnd();
    EXPECT_THAT(GetShown(), ElementsAre("8", "9", "more"));
}

TEST_F(ListTest, TheFirstTutorialHoldsAListAtItsStartUntilAResetAfterIt) {
    const Ref<Tutorial> tutorial = screen->AddComponent<Tutorial>();
    // The list is built while the screen is off, and the unfinished tutorial is already there when
    // it is switched on.
    screen->SetActive(false);
    ShowRows(100);
    screen->SetActive(true);
    Play("wait 0.3 \n drag list by 0 200");
    EXPECT_EQ(list->GetScrollerPos(), 0);

    tutorial->isComplete = true;
    // The list is released by a reset after the tutorial is complete, so the drag comes only after
    // this.
    Reload();
    Play("drag list by 0 200");
    EXPECT_GT(list->GetScrollerPos(), 150);
}

TEST_F(ListTest, MixedRowsAreMeasuredOnceForEachWidth) {
    ShowList(R"("use": "ui/mixed-list")");
    Add("test_text_cell", "Short");
    Add("test_text_cell", "A sentence that is long enough to need more than one line of this narrow list");
    const Line& fixed = Add("test_fixed_cell", "");
    Add("test_fixed_cell", "");
    const Line& farText = Add("test_text_cell", "Out of view");
    Reload();
    // The second reload shows that sizes are remembered: a text out of view isn't bound again,
    // while a row in view is bound once for each reload.
    Reload();
    const float wrapped = GetCellRect(1).size.y;
    EXPECT_GT(wrapped, GetCellRect(0).size.y + 15);
    EXPECT_EQ(GetCellRect(2).size.y, 120);
    EXPECT_EQ(list->GetActiveCells()[2]->GetName(), "Fixed");
    EXPECT_EQ(fixed.timesBound, 2) << "shown twice, never laid out";
    EXPECT_EQ(farText.timesBound, 1) << "laid out once, never shown";

    // At half the width the text wraps into more lines, so a size measured for the old width must
    // not be used.
    list->GetRect().SetSize({200, 300});
    RunFrames();
    EXPECT_GT(GetCellRect(1).size.y, wrapped + 15);
}

TEST_F(ListTest, TheOldestSizeMakesWayInAFullCache) {
    ShowList(R"("use": "ui/mixed-list")");
    const Line& oldest = Add("test_text_cell", "First");
    while (records.size() < MultiViewScrollerController::cacheSize) Add("test_fixed_cell", "");
    // There is no Reset here, so the calls below are what measures the rows.
    list->SetData(records);
    for (int i = 0; i < 999; ++i) list->GetCellViewSize(i);
    list->GetCellViewSize(0);
    EXPECT_EQ(oldest.timesBound, 1);
    // Row 0 was asked for just before, yet this new size pushes it out: the order of measuring
    // counts, not the last use.
    list->GetCellViewSize(999);
    list->GetCellViewSize(0);
    EXPECT_EQ(oldest.timesBound, 2);
}

TEST_F(ListTest, ARecordOfTheWrongKindIsReportedOnceAndCostsOnlyItsRow) {
    ShowList(R"("use": "ui/mixed-list")");
    // A plain record has no template name. The frames after the reload check that it isn't
    // reported again each time the list updates.
    records.push_back(std::make_shared<ScrollerDataBase>());
    Add("test_fixed_cell", "Sound");
    const LogCapture log;
    Reload();
    RunFrames(3);
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("not of MultiViewScrollerData type")));
    EXPECT_THAT(GetShown(), ElementsAre("Sound"));
}

}  // namespace
