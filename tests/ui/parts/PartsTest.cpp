/*
 * Checks the small parts that screens are made of: filled-in text, countdowns, counting numbers,
 * rising rows and price plates. Parts that write to a label are shown on one by a helper, which
 * keeps the label for the test to read. Countdowns read a device clock that the fixture holds and
 * that moves only when a test changes it, while the animated parts follow the time that is run.
 * Many checks therefore come straight after a call, to show that it took effect without a frame.
 */
#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/input/Things.h"
#include "engine/scene/RectTransform.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "support/PlayTest.h"
#include "ui/parts/CountUp.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

using namespace std::chrono_literals;

namespace {

class PartsTest : public PlayTest {
protected:
    // The class name comes from the part's registration, so the type given here also picks the
    // component in the JSON. The label it leaves behind belongs to the latest part shown.
    template <class Part>
    Ref<Part> ShowOnLabel(std::string_view settings = "") {
        const Ref<SceneObject> object = Show(fmt::format(R"({{"label": "", "box": 200, "class": "{}", {}}})",
                                                         ComponentClass::Of<Part>().name, settings));
        label = object->GetComponent<Label>();
        return object->GetComponent<Part>();
    }

    // Declared before the hold that reads it, so it is set up first and outlives the hold.
    DateTime now{};
    Hold deviceClock = QZUtils::HoldDeviceClock([this] { return now; });
    Ref<Label> label;
};

TEST_F(PartsTest, PlaceholdersAreFilledByPlaceOrNameAndOnlyOnce) {
    // Places count from 0, so {1} and <val1> both mean 12450, which is written with a comma.
    EXPECT_EQ(FillText("{1} beats <val1>, {1}!", {"Oma", 12450}), "12,450 beats Oma, 12,450!");
    // A named value also answers to its place, {0}. The unknown {2}, the other tags and the single
    // brace stay as they are.
    EXPECT_EQ(FillText("<b><timer></b> < {0} {2} {", {{"timer", "5s"}}), "<b>5s</b> < 5s {2} {");
    // The "{1}" that was filled in is not filled again; the empty second value and the "!" follow
    // it.
    EXPECT_EQ(FillText("{0}{1}{2}", {"{1}", "", std::string("!")}), "{1}!");
}

TEST_F(PartsTest, ACountdownReadsInItsFormat) {
    using enum Countdown::Format;
    // TwoUnits drops the 5 seconds after 1h 20m. Clock adds hours when needed, turns to days and
    // hours at 52h, rounds a started second up, so 1 ms reads 0:01, and stays at 0:00 once the
    // time is past.
    const std::tuple<Countdown::Format, TimeSpan, const char*> cases[] = {{TwoUnits, 80min + 5s, "1h 20m"},
                                                                          {AllUnits, 80min + 5s, "1h 20m 5s"},
                                                                          {AllUnits, 0s, "0s"},
                                                                          {Clock, 12min + 4s, "12:04"},
                                                                          {Clock, 23h + 8s, "23:00:08"},
                                                                          {Clock, 52h, "2d 4h"},
                                                                          {Clock, 1ms, "0:01"},
                                                                          {Clock, -5s, "0:00"}};
    const Ref<Countdown> countdown = ShowOnLabel<Countdown>();
    for (const auto& [format, left, text] : cases) {
        countdown->format = format;
        countdown->Start(now + left);
        EXPECT_EQ(label->GetText(), text);
    }
}

TEST_F(PartsTest, ACountdownWritesOnlyNewSecondsAndEndsOnce) {
    const Ref<Countdown> countdown = ShowOnLabel<Countdown>(R"("pattern": "In <timer>", "endText": "Now")");
    int ends = 0;
    countdown->Start(now + 1s, {label.Get(), [&] { ends += 100; }});
    // A new start replaces the earlier one with its callback; had both fired, ends would be 101.
    countdown->Start(now + 2s, {label.Get(), [&] { ++ends; }});
    label->SetText("untouched");
    now += 900ms;
    RunFrames();
    // 1.1 seconds are left and still round up to 2, so nothing is written and the foreign text
    // survives.
    EXPECT_EQ(label->GetText(), "untouched");
    now += 200ms;
    RunFrames();
    // Now 0.9 seconds are left, which reads as 1.
    EXPECT_EQ(label->GetText(), "In 1s");
    now += 1s;
    RunFrames(3);
    EXPECT_EQ(label->GetText(), "Now");
    // Three frames have run past the end, and the callback came in only one of them.
    EXPECT_EQ(ends, 1);
}

TEST_F(PartsTest, ACountUpTakesANewGoalOnItsWayAndAlwaysArrives) {
    const Ref<CountUp> count = ShowOnLabel<CountUp>(R"("pattern": "+{0}")");
    count->Set(100);
    count->CountTo(900);
    RunSeconds(0.2);
    // stoi accepts the leading plus but stops at a comma, which is why this goal stays below
    // 1,000.
    const int onItsWay = std::stoi(label->GetText());
    EXPECT_THAT(onItsWay, testing::AllOf(testing::Gt(100), testing::Lt(900)));
    count->CountTo(5000);
    // A new goal starts from the number on show, without a jump.
    EXPECT_EQ(std::stoi(label->GetText()), onItsWay);
    RunSeconds(0.65);
    EXPECT_EQ(label->GetText(), "+5,000");

    count->CountTo(7);
    RunFrames(3);
    // Switched off on its way, it must show its goal at once and leave no scaling behind.
    count->GetObject().SetActive(false);
    EXPECT_EQ(label->GetText(), "+7");
    EXPECT_EQ(count->GetTransform().GetLocalScale(), Vec3(1));
}

TEST_F(PartsTest, RowsRiseInTurnOnceSeenAndEndWhereTheirLayoutPutsThem) {
    const Ref<SceneObject> column =
        Show(R"({"class": "RisingRows", "groupAlpha": 0, "box": [100, 600], "childAlignment": 0,
        "col": [{"repeat": 30, "name": "Row", "box": [0, 20]}]})");
    // How far a row still is below its place. The column is 600 high around the centre, so its top
    // is at 300, and row 5 with rows of 20 belongs at 300 - 100 = 200.
    const auto getDrop = [](int row, float height) {
        return 300 - height * static_cast<float>(row) -
               GetThing(fmt::format("Row[{}]", row)).GetRect().GetWorldRect().GetMax().y;
    };
    // At alpha 0 the rows must not start, or this second would use up the whole rise unseen.
    RunSeconds(1);
    column->GetComponent<CanvasGroup>()->SetAlpha(1);
    RunSeconds(0.1);
    EXPECT_LT(getDrop(0, 20), getDrop(5, 20));
    // The last row has not had its turn yet and still waits at the full drop of 40.
    EXPECT_EQ(getDrop(29, 20), 40);

    // The layout changes during the rise, so the rows must arrive at their new places and not at
    // those they set out for.
    for (const auto& row : column->GetChildren()) row->GetRect().SetSizeDelta({0, 10});
    RunSeconds(0.35);
    for (const int row : {0, 5, 29}) EXPECT_EQ(getDrop(row, 10), 0) << row;
    EXPECT_EQ(CanvasGroup::GetInheritedAlpha(GetThing("Row[29]")), 1);
}

TEST_F(PartsTest, APricePlateWearsItsStyleAndMarksWhatCannotBePaid) {
    Build(R"({"use": "ui/services"})");
    const Ref<PricePlate> plate =
        Show(R"({"use": "ui/price-plate", "style": "gold", "caption": "Level up", "box": [400, 60]})")
            ->GetComponent<PricePlate>();
    plate->SetPrice("coin", 1200);
    Play("expect text buttonName \"Level up\" \n expect text purchaseCost 1,200 \n tap price \n expect heard ui/gold");
    // An affordable price takes the caption colour of the plate's dress.
    EXPECT_EQ(GetThing("purchaseCost").GetComponent<Label>()->GetColor(),
              plate->GetComponentInChildren<Plate>()->GetDress().captionColor);
    plate->SetPrice("coin", 1200, false);
    // With false as the third argument, the red is part of the price text itself.
    Play("expect text purchaseCost contains red");
}

}  // namespace
