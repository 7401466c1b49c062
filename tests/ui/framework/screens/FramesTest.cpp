/*
 * Checks how template text becomes scene objects: the room a frame leaves for content, the order
 * of children, and the errors that faulty templates, unfilled fields, missing sprites and
 * untranslated keys produce. Most tests hand a JSON snippet to `Open`, `Show` or `Build` and then
 * inspect the objects or the captured log. `Open` goes through the screen manager and needs a
 * class declared with `SCREEN`, while the other two make objects directly. Some mistakes are
 * thrown and some are only logged, and the tests pin down which.
 */
#include "engine/app/SideVeil.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/graphics/Display.h"
#include "engine/input/Things.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/text/TextLanguage.h"
#include "support/LogCapture.h"
#include "support/PlayTest.h"
#include "support/ScreenTemplate.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Has one plain field and one array of rows, so that both simple and indexed field names can be
// checked.
struct Framed : UIScreen {
    struct Row {
        Ref<Label> cost;
        void Describe(Fields& f) { FIELDS(f, cost); }
    };
    Ref<RectTransform> body;
    std::array<Row, 2> rows;

    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, body, rows);
    }
};
SCREEN("test_framed", Framed);
// No test adds a template under this name, which makes pushing it an error.
SCREEN("test_without_file", Framed);

struct TabsBelowAFrame : Component, IBottomBar {
    bool AreTabsShown() const override { return areShown; }

    bool areShown = true;
};

class FramesTest : public PlayTest {
protected:
    FramesTest() { Build(R"({"use": "ui/services"})"); }
    // The window size is global, so a test that changes it would otherwise affect those that run
    // after it.
    ~FramesTest() override { Display::SetWindowSize(Display::shortestSize); }

    // Registers the text as the template of the test screen, pushes it and waits for the opening.
    // The result is null when the screen could not be made, which one test relies on.
    static Ref<Framed> Open(std::string text) {
        AddScreenTemplate("test_framed", std::move(text));
        UIManager::Instance()->QueuePush("test_framed");
        RunSeconds(0.5);
        return UIManager::Instance()->GetScreen<Framed>();
    }

    static auto ThrowsWith(const char* text) { return testing::ThrowsMessage<std::exception>(HasSubstr(text)); }
};

TEST_F(FramesTest, AScreenGetsTheRoomBetweenTheBarsAndAllExtraHeight) {
    TabsBelowAFrame& tabs = *SceneObject::Create("Tabs")->AddComponent<TabsBelowAFrame>();
    const Ref<Framed> screen = Open(R"({"frame": "screen", "class": "Framed", "screenTitle": "Gym",
        "content": [{"id": "body", "flex": 1}], "children": [{"name": "Own"}]})");
    EXPECT_TRUE(screen->introTween && screen->outroTween);
    EXPECT_EQ(UITemplates::GetTitle("test_framed"), "Gym");
    EXPECT_EQ(screen->GetObject().GetChildren().back()->GetName(), "Own");
    // Of a height of 2 * 569 = 1138, the lower bar takes 96 and the upper one 146, which leaves
    // 896 for the body.
    EXPECT_EQ(screen->body->GetWorldRect(), Rect::FromCorners({-306, -569 + 96}, {306, 569 - 146}));

    Display::SetWindowSize({1080, 2400});
    Canvas::FitAllToScreen();
    RunFrames();
    // The half height grows from 569 to 711. The bars keep their sizes, so the whole gain of 284
    // goes to the body, now 1180 high, while its width stays 612.
    EXPECT_EQ(screen->body->GetWorldRect(), Rect::FromCorners({-306, -711 + 96}, {306, 711 - 146}));
    EXPECT_EQ(FindScreenPoint(screen->GetObject(), Vec2(1)), Display::tallestSize);

    tabs.areShown = false;
    RunFrames();
    // Without the tabs the lower margin shrinks from 96 to 50, and the body reaches 46 further
    // down.
    EXPECT_EQ(screen->body->GetWorldRect(), Rect::FromCorners({-306, -711 + 50}, {306, 711 - 146}));
}

TEST_F(FramesTest, APlateCarriesWhatItsFrameHoldsBelowWhatIsItsOwn) {
    const auto plate =
        Show(R"({"frame": "sidebar-plate", "class": "SidebarContractButton", "children": [{"name": "Own"}]})");
    const Ref<SceneObject> face = plate->FindByName("PlateFace");
    EXPECT_EQ(face->FindByName("Name")->GetParent(), face);
    // The plate's own child sits inside the face and after the frame's children, not beside the
    // face.
    EXPECT_EQ(face->GetChildren().back()->GetName(), "Own");
}

TEST_F(FramesTest, TheSidesAreVeiledForAsLongAsAPopupIsUp) {
    SimplePopupController::Instance()->ShowMessage("Hello", "World");
    RunSeconds(0.5);
    EXPECT_NEAR(SideVeil::MixAll().a, 0.88, 0.01);
    Play("tap buttonOK \n wait 0.5");
    // Exactly 0, not nearly: no trace of the veil may stay once the popup has gone.
    EXPECT_EQ(SideVeil::MixAll().a, 0);
}

TEST_F(FramesTest, AFaultyTemplateIsReportedWithItsReason) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"frame": "nowhere"})", "frames/nowhere"},
        {R"({"frame": "tile", "content": []})", "content"},
        {R"({"children": [{"slot": "content"}]})", "Only a frame"},
    };
    // A fresh capture for each case makes sure that every template logs exactly one error, with
    // its own reason.
    for (const auto& [text, reason] : cases) {
        const LogCapture log;
        Build(text);
        EXPECT_THAT(log.errors, ElementsAre(HasSubstr(reason)));
    }
    const char* const keyTwice =
        "{\"box\": 1, \"children\": [{\"box\": 2}], /* \"at\": } */ \"name\": \"\\\":\",\n\"box\": 3}";
    EXPECT_THAT([&] { Build(keyTwice); }, ThrowsWith("line 2: the key \"box\""));
    EXPECT_THAT([] { UIManager::Instance()->QueuePush("test_without_file"); }, ThrowsWith("has no file"));

    const LogCapture log;
    // Without a frame the screen gets no canvas, so it is refused and logged rather than thrown.
    EXPECT_FALSE(Open(R"({"class": "Framed"})"));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("has no canvas")));
}

TEST_F(FramesTest, AnEmptyFieldIsNamedWhenItIsUsed) {
    // Opening succeeds although the template fills no field; the error waits for the first use and
    // then names the field by its path.
    const Ref<Framed> screen = Open(R"({"frame": "screen", "class": "Framed"})");
    EXPECT_THAT([&] { screen->rows[1].cost->SetText("5"); }, ThrowsWith("\"rows[1].cost\" of Framed"));
}

TEST_F(FramesTest, AnImageThatNobodyFilledIsAnErrorButAPlainColourIsNot) {
    const LogCapture log;
    // Asking for the mesh directly triggers the check without drawing a frame.
    Show(R"({"image": "", "color": "red"})")->GetComponent<Image>()->GetMesh();
    EXPECT_THAT(log.errors, IsEmpty());
    Show(R"({"name": "Portrait", "image": ""})")->GetComponent<Image>()->GetMesh();
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Portrait has no sprite")));
}

TEST_F(FramesTest, AKeyIsAnErrorOnlyWhereItIsShown) {
    const LogCapture log;
    // An unknown key comes back unchanged, so it stays visible as a key in the label.
    WorldService<TextLanguage>().Set("en", [](const std::string& key) { return key == "!!KNOWN" ? "Known" : key; });
    // None of these may be reported yet: one key is known, one text merely contains exclamation
    // marks, one label has rich text off, one is inactive, and the last gets another text before a
    // frame is run.
    Show(R"({"children": [{"label": "!!KNOWN"}, {"label": "Ouch!!Yes !! !!!"}, {"label": "!!CHAT", "richText": false},
        {"name": "Later", "label": "!!LATER", "active": false}, {"name": "Replaced", "label": "!!DRAFT"}]})");
    GetThing("Replaced").GetComponent<Label>()->SetText("Final");
    RunFrames();
    EXPECT_THAT(log.errors, IsEmpty());

    screen->FindByName("Later")->SetActive(true);
    // The text differs but the key is the same, so two rounds give one error for it.
    for (const char* text : {"Win !!PRIZE now", "Win !!PRIZE again"}) {
        GetThing("Replaced").GetComponent<Label>()->SetText(text);
        RunFrames();
    }
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("!!LATER"), HasSubstr("!!PRIZE")));
}

TEST_F(FramesTest, ATipTranslatesItsKey) {
    UIToolTipController::Config config;
    UIToolTipController::Instance()->Show(Vec3(0), config, "!!LANG_NAME_EN");
    Play("expect text TipText English");
}

}  // namespace
