/*
 * Opens each screen that has a `SCREEN` line below `src`, in three languages and at two window
 * heights, and fails on faults that a player could see or press. The names come from scanning the
 * sources, and the same scan is what the registry test compares with. A run opens the preview,
 * waits for it to settle, checks and photographs it, then closes it, while its pictures gather in
 * one sheet that is saved at the end. The remaining tests feed small scenes to the fault finders,
 * to pin down what they report and what they let pass.
 */
#include <regex>
#include <set>

#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/canvas/Canvas.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/rendering/ScenePainter.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "support/PlayTest.h"
#include "support/ProjectFiles.h"
#include "support/TestWindow.h"
#include "ui/framework/input/QelTouchInputModule.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/preview/ScreenFaults.h"
#include "ui/preview/ScreenPreview.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Each language adds a column to the sheet. The first one is also the one in which wiring and
// reach are checked.
constexpr std::array languages{LanguageCode::EN, LanguageCode::DE, LanguageCode::JA};
/// Screens are drawn at half their size, so that the tall one fits into the test's window.
const std::array<Int2, 2> windowSizes{Display::shortestSize / 2.0f, Display::tallestSize / 2.0f};

/// Returns the short names of the `SCREEN` lines in the sources below a folder.
std::set<std::string> ReadScreenLines(std::string_view folder) {
    static const std::regex screenLine(R"re(^SCREEN\("([^"]+)")re");
    std::set<std::string> names;
    std::smatch match;
    for (const ProjectFile& file : ReadProjectFiles(folder)) {
        for (const std::string& line : file.lines) {
            // The cheap prefix test spares most lines the regex. Only a line that begins with the
            // word counts, so an indented or commented one is ignored; `SCREEN("shop"` would give
            // `shop`.
            if (line.starts_with("SCREEN") && std::regex_search(line, match, screenLine)) names.insert(match[1]);
        }
    }
    return names;
}

void SetWindowSize(Int2 size) {
    Display::SetWindowSize(size);
    Canvas::FitAllToScreen();
}

/// Returns the part of the world that the shared bars leave to a screen's texts.
Rect GetRoom(Ref<UIScreen> screen) {
    // Heights in canvas units, with y pointing up. In a world 1000 units high, a screen with a
    // title gets -418 to 368, and one without a title gets -418 to 446.
    constexpr float topBar = 54, topAndTitleBar = 132, bottomBar = 82;
    const Vec2 corner = Display::GetUnitSize() / 2.0f;
    if (!screen || screen->hideTopBottomBar || screen->overlayPopup) return Rect::FromCorners(-corner, corner);
    const float top = UITemplates::GetTitle(screen->GetTemplateShortName()).empty() ? topBar : topAndTitleBar;
    return Rect::FromCorners(-corner + Vec2(0, bottomBar), corner - Vec2(0, top));
}

class AllTemplatesTest : public SceneTest, public testing::WithParamInterface<std::string> {
protected:
    // Window and tables are shared by all parameters of the suite, so they are set up once and not
    // for each screen.
    static void SetUpTestSuite() {
        OpenTestWindow();
        Tables::LoadAll(ContentFolder::Demo());
    }
    static void TearDownTestSuite() {
        Tables::UnloadAll();
        // The tests end in the last language and with a halved window, so both are put back for
        // the suites that follow.
        Language::SwitchLanguage(LanguageCode::EN);
        Display::SetWindowSize(Display::shortestSize);
    }

    // Returns false if a wait ran out. Both waits run even if the first one fails.
    static bool Settle() {
        RunFrames(2);
        // A screen may wait for an answer, which takes real time, and frames pass faster than that.
        const bool isUnblocked = RunUntil(std::not_fn(QelTouchInputModule::IsInputBlocked), 60);
        // A result is looked at when its show is over, and its plates are there.
        const bool hasEnded = RunUntil([] { return !World::GetRoot().FindByName("SkipShow", Inactive::Skip); });
        RunSeconds(0.45);  // Rows rise for so long without blocking input.
        return isUnblocked && hasEnded;
    }

    void LookAtBothHeights(Component& shown, int column) {
        // Columns lie one window width apart. The second picture starts where the first one ends,
        // at `y = windowSizes[0].y`.
        Int2 place(column * windowSizes[0].x, 0);
        for (const Int2 size : windowSizes) {
            // The sizes are halved, so doubling gives the height of the display that is meant.
            SCOPED_TRACE(fmt::format("{} high", 2 * size.y));
            SetWindowSize(size);
            RunFrames(6);  // A taller list makes further tiles, whose pictures come a little later.
            EXPECT_THAT(FindVisibleFaults(shown.GetObject(), GetRoom(Ref(shown).As<UIScreen>())), IsEmpty());
            // The window is painted anew before its pixels are read, so the picture shows the same
            // state that was just checked. A fault does not stop this, as the check is an
            // `EXPECT`.
            WorldService<ScenePainter>().PaintWindow();
            sheet.Paste(RenderTexture::ReadWindowPixels(size), place);
            place.y += size.y;
        }
        // The next language has to open at the short height again, and so do the checks of reach
        // that follow.
        SetWindowSize(windowSizes[0]);
    }

    // This also runs after a failed `ASSERT`, so the pictures taken up to then are saved, and
    // later columns stay unfilled.
    void TearDown() override {
        const auto file =
            std::filesystem::temp_directory_path() / "slambuckle-pictures/screens" / (GetParam() + ".png");
        std::filesystem::create_directories(file.parent_path());
        sheet.SavePng(file);
        if (HasFailure()) fmt::print("Its pictures: {}\n", file.string());
    }

    /// The languages stand side by side, and the two heights above each other.
    Bitmap sheet{Int2(windowSizes[0].x * languages.size(), windowSizes[0].y + windowSizes[1].y)};
};

// A failed `ASSERT` ends the whole test, so the remaining languages are not tried for that screen.
TEST_P(AllTemplatesTest, LooksRightInEveryLanguageAtBothHeightsAndCanBeUsed) {
    SetWindowSize(windowSizes[0]);
    Build(R"({"use": "ui/services"})");
    for (int column = 0; column < std::ssize(languages); ++column) {
        SCOPED_TRACE(GetEnumName(languages[column]));
        ASSERT_TRUE(Language::SwitchLanguage(languages[column]));
        const Ref<ScreenPreview> preview = ScreenPreview::Open(GetParam());
        ASSERT_TRUE(Settle()) << "Input stays blocked";
        // The component is asked for only after settling, as a screen need not be there as soon as
        // the preview opens.
        const Ref<Component> shown = preview->GetShown();
        ASSERT_TRUE(shown) << "It does not open";

        LookAtBothHeights(*shown, column);
        // Actions and fields do not depend on the language, so one pass is enough. It comes after
        // the pictures, because the search for reach scrolls lists and does not scroll them back.
        if (column == 0) {
            EXPECT_THAT(FindLooseEnds(*shown), IsEmpty());
            EXPECT_THAT(FindActionsOutOfReach(shown->GetObject()), IsEmpty());
        }

        UIManager::Instance()->QueuePopToClearStack();
        // The pop is only queued, so frames must run until the stack is empty. Otherwise the next
        // language would open on top of this screen.
        ASSERT_TRUE(RunUntil([] { return UIManager::Instance()->GetScreenCount() == 0; })) << "It does not close";
        Destroy(preview->GetObject());
    }
}

// A new `SCREEN` line brings its own test without a change here. The name also becomes the test's
// name, so it may hold only letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Screens, AllTemplatesTest, testing::ValuesIn(ReadScreenLines("src")),
                         [](const auto& info) { return info.param; });

// A line that the linker dropped would go unnoticed until a player opens that screen.
TEST(ScreenRegistryTest, HoldsExactlyTheScreenLinesOfTheSources) {
    // Screens that tests register are in this program too and must not count. A name used in both
    // folders would be taken out here and then be missed below.
    const std::set<std::string> inTests = ReadScreenLines("tests");
    std::set<std::string> registered;
    for (const UITemplates::Registration& registration : UITemplates::GetRegistrations()) {
        if (!inTests.contains(std::string(registration.shortName))) registered.emplace(registration.shortName);
    }
    // Two empty sets would be equal, so this keeps the comparison from passing on nothing.
    ASSERT_THAT(registered, testing::Not(IsEmpty()));
    EXPECT_THAT(registered, testing::ContainerEq(ReadScreenLines("src")));
}

using ScreenFaultsTest = PlayTest;

TEST_F(ScreenFaultsTest, FindsWhatAPlayerWouldSee) {
    // Each entry pairs nodes with a part of the expected fault, or with null if there must be
    // none. The silent ones are near misses: labels 22 units apart, a veil between two texts, a
    // faded group that lets pointers through, and a text at 400 that a mask of 99 cuts off
    // entirely.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"groupAlpha": 0, "children": [{"image": "gems/red"}]})", "has alpha 0"},
        {R"({"label": "Hi", "color": "clear", "box": 99})", "has alpha 0"},
        {R"({"image": "shapes/pill"})", "has no size"},
        {R"({"label": "Far too many words for this", "box": [60, 20]})", "overflows"},
        {R"({"label": "One", "box": 99}, {"label": "Two", "box": 99, "at": [20, 8]})", "overlaps"},
        {R"({"label": "Up", "box": 99, "at": [0, 300]})", "under a bar"},
        {R"({"label": "Win !!PRIZE", "box": 200})", "shows a key"},
        {R"({"label": "Win {0}", "box": 200})", "shows a placeholder"},
        {R"({"class": "ScrollerTileCellView", "box": 90, "children": [{"image": "gems/red", "box": 40, "at": [0, 50]}]})",
         "sticks out"},
        {R"({"label": "One", "box": 99}, {"label": "Two", "box": 99, "at": [0, 22]})", nullptr},
        {R"({"label": "One", "box": 99}, {"style": "veil"}, {"label": "Two", "box": 99})", nullptr},
        {R"({"groupAlpha": 0, "blocksRaycasts": false, "children": [{"image": "gems/red"}]})", nullptr},
        {R"({"mask": true, "box": 99, "children": [{"label": "Scrolled", "box": 99, "at": [0, 400]}]})", nullptr},
    };
    for (const auto& [nodes, fault] : cases) {
        SCOPED_TRACE(nodes);
        // Doubled braces come out as single ones. The nodes are an argument, so a `{0}` inside
        // them stays as it is.
        const Ref<SceneObject> root = Show(fmt::format(R"({{"anchor": "fill", "children": [{}]}})", nodes));
        const Faults faults = FindVisibleFaults(*root, Rect::FromCorners(Vec2(-280), Vec2(280)));
        if (fault) {
            // The list must hold exactly one fault, so a case that sets off a second check fails
            // as well.
            EXPECT_THAT(faults, ElementsAre(HasSubstr(fault)));
        } else {
            EXPECT_THAT(faults, IsEmpty());
        }
        Destroy(root);
    }
}

// The scene below leaves `price` empty and `OnClickHelp` uncalled, which must be reported.
// `footnote` is empty too, but declared optional.
struct Kiosk : Component {
    Ref<SceneObject> price, footnote;

    void Describe(Fields& f) override {
        FIELDS(f, price, footnote);
        ACTIONS(f, OnClickBuy, OnClickHelp);
    }
    void OnClickBuy() {}
    void OnClickHelp() {}
};
COMPONENT(Kiosk);
MAY_BE_LEFT_OUT(Kiosk, footnote);

TEST_F(ScreenFaultsTest, FindsWhatWouldNotAnswer) {
    const Ref<SceneObject> root = Show(R"({"class": "Kiosk", "anchor": "fill", "children": [
        {"button": "Buy", "on": "OnClickBuy"}, {"button": "Sell", "at": [0, 20], "on": "OnClickSell"}]})");
    // The order is that of the checks: unknown calls, then empty fields, then uncalled actions.
    // The root fills its parent, so it counts as a screen and not as a tile, whose unknown calls
    // would be let pass.
    EXPECT_THAT(FindLooseEnds(*root->GetComponent<Kiosk>()),
                ElementsAre(HasSubstr("unknown OnClickSell"), HasSubstr("price"), HasSubstr("OnClickHelp")));
    // The second button is only 20 units away and drawn later, so it takes part of the room around
    // the first. Nothing covers the second one.
    EXPECT_THAT(FindActionsOutOfReach(*root), ElementsAre(HasSubstr("OnClickBuy")));
}

}  // namespace
