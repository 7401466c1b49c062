/*
 * Opens the registered screens and widgets one after another with demo content, and checks that
 * their fields are filled, that their buttons can be reached by a thumb, and that they close
 * again. A picture of each goes onto a contact sheet. A second test compares the registry with the
 * SCREEN lines read from the sources as text. ReadScreenLines serves both: it tells the first test
 * what to open and the second what to expect.
 */
#include <fstream>
#include <regex>
#include <set>

#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/files/Assets.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/input/HitTest.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/ScenePainter.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/FieldType.h"
#include "engine/text/Label.h"
#include "engine/widgets/HitArea.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Selectable.h"
#include "support/PlayTest.h"
#include "support/TestWindow.h"
#include "ui/framework/input/QelTouchInputModule.h"
#include "ui/framework/layout/Gaps.h"
#include "ui/framework/layout/SampleScreens.h"
#include "ui/framework/screens/UIManager.h"

using testing::IsEmpty;

namespace {

using Names = std::multiset<std::string, std::less<>>;

/// The short names of the `SCREEN` lines in the sources at or below this path of the project.
Names ReadScreenLines(std::string_view folder) {
    // Matches only at the start of a line and with the quote right after the bracket, so a SCREEN
    // line that is indented or broken in two is not found.
    static const std::regex screenLine(R"re(^SCREEN\("([^"]+)")re");
    Names names;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(Assets::GetProjectFolder() / folder)) {
        if (entry.path().extension() != ".cpp") continue;
        std::ifstream source(entry.path());
        std::smatch match;
        for (std::string line; std::getline(source, line);) {
            // The plain prefix check spares most lines the much slower regex. The multiset keeps a
            // name that occurs twice.
            if (line.starts_with("SCREEN") && std::regex_search(line, match, screenLine)) names.insert(match[1]);
        }
    }
    return names;
}

/// Pictures of the window at half their size, in rows.
class ContactSheet {
public:
    void AddWindow() {
        // The window has to be painted before its pixels are read, or the sheet would show an
        // earlier state.
        WorldService<ScenePainter>().PaintWindow();
        const Bitmap full = RenderTexture::ReadWindowPixels(windowSize);
        Bitmap& half = pictures.emplace_back(windowSize / 2);
        for (int y = 0; y < half.GetSize().y; ++y) {
            // One pixel of the half picture stands for a block of four: (3, 5) is the mean of (6,
            // 10) to (7, 11).
            for (int x = 0; x < half.GetSize().x; ++x) half.At({x, y}) = Average(full, {2 * x, 2 * y});
        }
    }

    void Save(const std::filesystem::path& file) const {
        const Int2 step = windowSize / 2 + margin;
        const int count = static_cast<int>(pictures.size());
        // The division rounds up to whole rows: 14 pictures give (14 + 5) / 6 = 3. Picture 7 then
        // lands in column 1 of row 1. Half the margin goes before each picture and half after it,
        // so neighbours are a full margin apart.
        Bitmap sheet(step * Int2(columns, (count + columns - 1) / columns), {34, 18, 43, 255});
        for (int i = 0; i < count; ++i) sheet.Paste(pictures[i], step * Int2(i % columns, i / columns) + margin / 2);
        std::filesystem::create_directories(file.parent_path());
        sheet.SavePng(file);
        fmt::print("The contact sheet: {}\n", file.string());
    }

private:
    static inline const Int2 windowSize = Display::unitSize;
    static constexpr int columns = 6;
    static constexpr int margin = 8;

    static Pixel Average(const Bitmap& picture, Int2 corner) {
        const auto mean = [&](uint8_t Pixel::*part) {
            // Four bytes can add up to 1020, so the sum needs an int. The division rounds down.
            int sum = 0;
            for (const Int2 offset : {Int2(0, 0), Int2(1, 0), Int2(0, 1), Int2(1, 1)})
                sum += picture.At(corner + offset).*part;
            return static_cast<uint8_t>(sum / 4);
        };
        return {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), 255};
    }

    std::vector<Bitmap> pictures;
};

class AllTemplatesTest : public PlayTest {
protected:
    // Takes back the demo tables that the test loaded, which are not part of the fixture and would
    // otherwise still be there for the next test.
    void TearDown() override {
        Tables::UnloadAll();
        Language::ReloadLanguage();
    }

    static bool Settle() {
        // Gives an opening or closing that was just asked for the chance to block input. Without
        // these frames the wait below could end before it has begun.
        RunFrames();
        const bool settled = RunUntil(std::not_fn(QelTouchInputModule::IsInputBlocked));
        RunFrames(5);
        return settled;
    }

    /// A camera is the scene's to give.
    static void ExpectNoGaps(Component& component) {
        for (const Gap& gap : Gaps::FindFields(component)) {
            if (gap.type->target != typeid(Camera)) ADD_FAILURE() << "The field " << gap.path << " is empty";
        }
        for (const Action& action : Gaps::FindActions(component)) {
            if (Gaps::IsClick(action)) ADD_FAILURE() << "Nothing calls " << action.name;
        }
    }

    /// Each action of the screen or widget has to be known, and one of the widgets that call it has to be in reach.
    static void ExpectActionsInReach(Component& component) {
        // Several widgets may call one action, and one within reach is enough. Looking an action
        // up enters it as false, and once it is true its other callers are skipped. Callers
        // without a Selectable are only checked for a known target.
        std::map<std::string, bool> isInReach;
        for (const Caller& caller : Gaps::FindCallers(component.GetObject())) {
            if (!caller.object) continue;
            const std::string& action = caller.call.GetName();
            EXPECT_TRUE(caller.call.FindTarget(*caller.object))
                << caller.object->GetPath() << " calls the unknown " << action;
            if (caller.object->GetComponent<Selectable>() && !isInReach[action])
                isInReach[action] = Reach(*caller.object);
        }
        for (const auto& [action, reached] : isInReach) EXPECT_TRUE(reached) << "No room for a thumb on " << action;
    }

    /// Switches the widget on and scrolls to it, as the code and the player would.
    static bool Reach(SceneObject& widget) {
        // Each Hold switches its object off again when this vector goes, which is after the result
        // has been worked out.
        std::vector<Hold> switchedOn;
        for (Ref<SceneObject> object = widget; object; object = object->GetParent()) {
            if (object->IsActiveSelf()) continue;
            object->SetActive(true);
            switchedOn.emplace_back([object] { object->SetActive(false); });
        }
        // What was just switched on needs a few frames of layout before its position means
        // anything.
        RunFrames(3);
        if (const Ref<ScrollView> view = widget.GetComponentInParents<ScrollView>()) {
            // Screen y grows upwards, but the scroll offset grows downwards, hence the -1. A
            // widget 200 below the viewport's middle raises the offset by 200, as far as the range
            // allows.
            const Vec2 way = GetMiddle(widget) - GetMiddle(view->GetViewport().GetObject());
            view->SetOffset(glm::clamp(view->GetOffset() + way * Vec2(1, -1), Vec2(0), view->GetRange()));
            RunFrames();
        }
        return HasRoomForThumb(widget);
    }

    static Vec2 GetMiddle(SceneObject& object) {
        // Uses the centre of the rect, since the object's origin lies elsewhere when its pivot is
        // not in the middle.
        return LocalToScreenPoint(object, Vec3(object.GetRect().GetLocalRect().GetCenter(), 0)).value();
    }

    /// Looks at the middle first. A backdrop is covered there, but free near its corners.
    static bool HasRoomForThumb(SceneObject& widget) {
        // This is how far a thumb-sized square can move from the middle and stay inside the
        // widget. A widget 100 wider than leastSize gives 50, a smaller one gives 0, and then all
        // nine tries look at the middle.
        const Vec2 toCorner = glm::max(widget.GetRect().GetSize() - HitArea::leastSize, 0.0f) / 2.0f;
        return std::ranges::any_of(nineWays,
                                   [&](Vec2 way) { return FitsThumbAt(widget, GetMiddle(widget) + way * toCorner); });
    }

    static bool FitsThumbAt(SceneObject& widget, Vec2 middle) {
        // Half a pixel less keeps the outer points off the very edge, so a widget of exactly the
        // least size can pass.
        constexpr float reach = HitArea::leastSize / 2 - 0.5f;
        return std::ranges::all_of(nineWays, [&](Vec2 way) {
            const Vec2 point = middle + way * reach;
            // A point outside the window counts as a miss. The hit may be a label or picture
            // inside the widget, so the Selectable at or above it is what gets compared.
            const Ref<SceneObject> hit =
                Rect{Vec2(0), Display::unitSize}.Contains(point) ? FindFrontHit(point) : nullptr;
            return hit && hit->GetComponentInParents<Selectable>() == widget.GetComponent<Selectable>();
        });
    }

    static inline const std::vector<Vec2> nineWays = {{0, 0}, {-1, -1}, {0, -1}, {1, -1}, {-1, 0},
                                                      {1, 0}, {-1, 1},  {0, 1},  {1, 1}};
};

TEST_F(AllTemplatesTest, EveryOneOpensIsCompleteCanBeClickedAndCloses) {
    OpenTestWindow();
    Tables::LoadAll(ContentFolder::Demo());
    Build(R"({"use": "ui/services"})");
    Show(R"({"style": "wall"})");
    // The caption names the screen in its picture. Its high order keeps it in front, and without
    // raycastTarget it takes no hits from the buttons beneath it.
    const Ref<Label> caption = Build(R"({"canvas": 30000, "sortingLayer": "Overlay", "children": [{"label": "",
        "style": "buttonLight", "anchor": "bottom-wide", "box": [0, 44], "raycastTarget": false}]})")
                                   ->GetComponentInChildren<Label>();
    const Names names = ReadScreenLines("src");

    ContactSheet sheet;
    for (const UITemplates::Registration& registration : UITemplates::GetRegistrations()) {
        // Leaves out screens that only tests register, apart from the samples.
        if (!names.contains(registration.shortName) && !registration.shortName.starts_with("sample_")) continue;
        SCOPED_TRACE(registration.shortName);
        caption->SetText(registration.shortName);
        OpenSample(registration);
        ASSERT_TRUE(Settle());
        const Ref<Component> opened = FindOpenSample();
        ASSERT_TRUE(opened);
        // The picture comes before the checks, because those scroll the screen and would change
        // what it shows.
        sheet.AddWindow();
        ExpectNoGaps(*opened);
        ExpectActionsInReach(*opened);

        // A sample that is not a screen leaves no top screen to close, and the count is then
        // already zero.
        if (const Ref<UIScreen> top = UIManager::Instance()->TopScreen()) top->CloseScreen();
        ASSERT_TRUE(RunUntil([] { return UIManager::Instance()->GetScreenCount() == 0; })) << "It does not close";
        ASSERT_TRUE(Settle());
    }
    sheet.Save(std::filesystem::temp_directory_path() / "slambuckle-pictures/all-templates.png");
}

// A line that the linker dropped would go unnoticed until a player opens that screen.
TEST(ScreenRegistryTest, HoldsExactlyTheScreenLinesOfTheSources) {
    Names inSources = ReadScreenLines("src");
    // Without this, reading nothing would agree with a registry that is empty too.
    ASSERT_THAT(inSources, testing::Not(IsEmpty()));
    const Names inTests = ReadScreenLines("tests/ui");
    Names registered;
    for (const UITemplates::Registration& registration : UITemplates::GetRegistrations()) {
        // The screens of the tests are linked into the same program, so their names are taken out
        // before the comparison.
        if (!inTests.contains(registration.shortName)) registered.emplace(registration.shortName);
    }
    EXPECT_THAT(registered, testing::ContainerEq(inSources));
}

}  // namespace
