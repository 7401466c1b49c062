/*
 * Builds a JSON template from the fields and actions of a component that are still without an
 * object or a caller. `Generate` makes a bare sample of the class, collects its pieces and lets
 * its base class choose the frame. The frame functions first take out the pieces that have a fixed
 * place, then hand the others to `Sections`, whose parts are stacked as tabs, column, lists and
 * foot bar. The word `auto` goes the same way with a real object, but builds the result straight
 * into it.
 */
#include "ui/framework/layout/AutoLayout.h"

#include <algorithm>

#include "engine/app/CommandLine.h"
#include "engine/layout/LinearLayout.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"
#include "ui/framework/layout/Sections.h"
#include "ui/framework/layout/TemplateText.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

// The frames below make `introTween`, `outroTween` and `contentRoot` themselves, by `id`. Without
// these lines the search for gaps would turn them into pieces too, and they would be made twice.
MAY_BE_LEFT_OUT(UIScreen, hideFocusRoots, introTween, outroTween);
MAY_BE_LEFT_OUT(PopupContentScreen, frameRoot, contentRoot);
MAY_BE_LEFT_OUT(UITabScreen, introTween, outroTween);

namespace {

constexpr int screenWidth = 612;
constexpr int popupWidth = 480;
constexpr int gap = 14;
constexpr int tallestColumn = 1000;
constexpr int tallestPopupColumn = 560;
constexpr int leastRoom = 300;
constexpr std::string_view wordsOfClassNames = "ui screen controller script popup modal main";

/// Takes out the first piece of this zone whose stem is one of these words.
std::optional<Piece> Take(std::vector<Piece>& pieces, Zone zone, std::string_view words) {
    // Only a plain piece with a stem of size one matches. A longer name that merely contains such
    // a word, an element of a list or a piece with others inside stays where it is.
    const auto found = std::ranges::find_if(pieces, [&](const Piece& piece) {
        const bool isSingle = !piece.index && piece.inner.empty() && piece.stem.GetSize() == 1;
        return piece.zone == zone && isSingle && !piece.node.contains("use") && piece.stem.Mentions(words);
    });
    if (found == pieces.end()) return std::nullopt;
    // It is moved out before `erase`, which shifts the later pieces onto its place.
    Piece taken = std::move(*found);
    pieces.erase(found);
    return taken;
}

JsonObject MakeScroll(JsonObject content, int tallest) {
    JsonObject column;
    column["col"].emplace_array().push_back(std::move(content));
    return {{"name", "Column"}, {"style", "openScroll"}, {"growUpTo", tallest}, {"scroll", std::move(column)}};
}

/// For a parent whose height is given: the column on paper, and the lists in the height that is left.
JsonArray MakeBody(const Sections& sections) {
    JsonArray body = sections.tabs;
    if (!sections.column.empty()) {
        body.push_back(MakeScroll({{"style", "sheet"}, {"collapse", true}, {"col", sections.column}}, tallestColumn));
    }
    // The room is added even when there are no lists, since its flex takes the height left over
    // and so keeps the foot bar at the lower end.
    JsonObject room = sections.MakeRoom();
    room["flex"] = 1;
    if (!sections.lists.empty() || !sections.tabs.empty()) room["minSize"] = JsonArray{-1, leastRoom};
    body.push_back(std::move(room));
    if (!sections.plates.empty()) body.push_back(sections.MakeFootBar());
    return body;
}

/// For paper that grows with what it holds.
JsonArray MakeLines(const Sections& sections) {
    const bool needsRoom = !sections.lists.empty() || !sections.tabs.empty();
    JsonArray lines = sections.tabs;
    if (!sections.column.empty()) {
        // With lists or tabs the column may grow to 560 - 300 = 260, so that it and the least room
        // share 560. Without them it has the whole 560 before it scrolls.
        const int tallest = tallestPopupColumn - (needsRoom ? leastRoom : 0);
        lines.push_back(MakeScroll({{"spacing", gap}, {"col", sections.column}}, tallest));
    }
    if (needsRoom) lines.emplace_back(sections.MakeRoom()).as_object()["box"] = JsonArray{0, leastRoom};
    if (!sections.plates.empty()) lines.push_back(sections.MakeFootBar());
    return lines;
}

JsonObject MakeStrap(std::vector<Piece>& pieces, std::string_view title) {
    JsonObject label{{"name", "Title"}, {"label", title}, {"style", "screenTitle"}};
    // A title field of the class lends only its `id` to the label, which keeps the given text and
    // style. A close button, in contrast, replaces the default one as a whole, with its own
    // action, and only its style is overwritten.
    if (const auto own = Take(pieces, Zone::Text, "title")) label["id"] = own->node.at("id");
    const std::optional<Piece> close = Take(pieces, Zone::Plate, "back close exit");
    JsonObject back = close ? close->node : JsonObject{{"name", "Back"}, {"on", "Back"}};
    back["style"] = "screenBack";
    return {{"style", "screenStrap"}, {"children", JsonArray{std::move(label), std::move(back)}}};
}

/// The parts, as one "content" that the intro and the outro move, and those two.
JsonArray WithIntroAndOutro(JsonArray parts, const Sections& sections, bool startsHidden) {
    // This has to happen before `parts` is copied into "content" below, or the unseen nodes would
    // be missing from it.
    sections.AddUnseenTo(parts);
    return {
        JsonObject{{"name", "content"}, {"anchor", "fill"}, {"groupAlpha", startsHidden ? 0 : 1}, {"children", parts}},
        JsonObject{{"id", "introTween"}, {"style", "screenIntro"}},
        JsonObject{{"id", "outroTween"}, {"style", "screenOutro"}}};
}

void FrameScreen(JsonObject& root, const UIScreen& screen, std::vector<Piece> pieces, std::string_view title) {
    // `MakeStrap` removes the title and the close button from `pieces`, so it must run before
    // `Sections` takes them over. The other way round they would show up in the body as well.
    const JsonObject strap = MakeStrap(pieces, title);
    const Sections sections(std::move(pieces), screenWidth, true);
    const JsonObject body{{"style", screen.hideTopBottomBar ? "tallScreenBody" : "screenBody"},
                          {"col", MakeBody(sections)}};
    // The strap follows the body, and both are inside "content". A screen that tweens by itself
    // starts with alpha 0 and depends on its intro to become visible.
    JsonArray children = WithIntroAndOutro({body, strap}, sections, screen.tweenAutomatically);
    // The backdrop is put in front of "content" and not into it, so the intro and the outro do not
    // move or fade it.
    children.insert(children.begin(), JsonObject{{"style", screen.overlayPopup ? "veil" : "wall"}});
    root["canvas"] = 0;
    root["children"] = std::move(children);
}

void FramePopup(JsonObject& root, const PopupContentScreen& popup, std::vector<Piece> pieces, std::string_view title) {
    const auto closes = [](const Piece& piece) {
        return piece.zone == Zone::Plate && piece.stem.Mentions("close back");
    };
    // Unlike in a screen, a close button of the class stays among the pieces here and lands in the
    // foot bar. The popup's own one is asked for only when there is none, so that there are not
    // two.
    if (std::ranges::none_of(pieces, closes)) root["showCloseButton"] = true;
    if (popup.titleString.empty()) root["titleString"] = title;

    const Sections sections(std::move(pieces), popupWidth, true);
    JsonArray lines = MakeLines(sections);
    sections.AddUnseenTo(lines);
    root["canvas"] = 0;
    root["children"].emplace_array().push_back(JsonObject{{"id", "contentRoot"}, {"spacing", gap}, {"col", lines}});
}

void FrameTab(JsonObject& root, std::vector<Piece> pieces) {
    const Sections sections(std::move(pieces), screenWidth, true);
    JsonArray parts;
    // A tab gets neither strap nor backdrop, and its content starts visible.
    parts.push_back(JsonObject{{"anchor", "fill"}, {"spacing", gap}, {"col", MakeBody(sections)}});
    root["anchor"] = "fill";
    root["children"] = WithIntroAndOutro(std::move(parts), sections, false);
}

/// A tile with a single action is its button.
void FrameTile(JsonObject& root, std::vector<Piece> pieces) {
    const auto plate = std::ranges::find(pieces, Zone::Plate, &Piece::zone);
    // Only a lone plate without `field` and `inner` can merge with the root, because nothing but
    // its `on` survives. With two plates, neither is merged and both go on to `FillTile`.
    if (std::ranges::count(pieces, Zone::Plate, &Piece::zone) == 1 && plate->field.empty() && plate->inner.empty()) {
        root.insert({{"button", true}, {"on", plate->node.at("on")}});
        pieces.erase(plate);
    }
    Sections::FillTile(root, std::move(pieces));
}

Component& FindRegisteredAround(SceneObject& object) {
    // The search begins at the object itself and goes upwards, so the nearest registered component
    // owns the word `auto`, and unregistered ones on the way are passed over.
    for (Ref<SceneObject> around = object; around; around = around->GetParent()) {
        for (const auto& component : around->GetAllComponents()) {
            if (UITemplates::FindRegistration(&component->GetClass())) return *component;
        }
    }
    Throw("No class around the word auto has a SCREEN line");
}

void PlaceTheRest(SceneObject& place) {
    Component& owner = FindRegisteredAround(place);
    Pieces pieces(owner);
    Sections sections(std::move(pieces.all), popupWidth, false);
    // Outside a popup the column needs paper of its own. A column of five lines becomes a single
    // entry, a sheet with these five in it, and `MakeLines` then puts that into the scroll.
    if (!sections.column.empty() && !dynamic_cast<PopupContentScreen*>(&owner)) {
        const JsonObject sheet{{"style", "sheet"}, {"collapse", true}, {"col", std::exchange(sections.column, {})}};
        sections.column.push_back(sheet);
    }
    JsonArray lines = MakeLines(sections);
    sections.AddUnseenTo(lines);
    const JsonObject rest{{"spacing", gap}, {"col", lines}};
    TemplateNode::BuildTree(JsonDocument::Parse(WriteJson(rest)).GetRoot(), place, "Rest");
    // The settings go to the owner, not to `place`, although the new nodes were built under
    // `place`.
    owner.GetClass().GetFields().Read(&owner, JsonDocument::Parse(WriteJson(pieces.settings)).GetRoot(), place);
}

void BuildAuto(TemplateNode& node, JsonView what) {
    if (what.AsText() != "rest") Throw("It takes \"rest\"");
    const Ref<SceneObject> place = node.GetObject();
    place->GetRect();
    place->GetOrAddComponent<VerticalLayout>();
    // Which fields the file leaves out is known only when its whole tree stands. Done at once,
    // this would also fill the fields that a later node of the file links.
    node.AfterBuild([place] { PlaceTheRest(*place); });
}
TEMPLATE_WORD("auto", BuildAuto);

}  // namespace

JsonObject AutoLayout::Generate(const ComponentClass& componentClass, std::string_view title) {
    // The classes being generated, the innermost last. If A holds B and B holds A, the second
    // request for A throws here instead of recursing without end.
    static std::vector<const ComponentClass*> inWork;
    if (std::ranges::count(inWork, &componentClass)) Throw("{} would hold itself", componentClass.name);
    inWork.push_back(&componentClass);
    // Being a guard, it takes the class off the list on a throw too. Otherwise the next request
    // for this class would be refused.
    const Hold working([] { inWork.pop_back(); });

    ComponentClass::Register(componentClass);
    JsonObject root{{"class", componentClass.name}};
    // At this point `root` names nothing but the class, so whatever the class does not fill by
    // itself shows up as a gap.
    SceneObject& holder = Templates::BuildPrototype(JsonDocument::Parse(WriteJson(root)).GetRoot(), "Sample");
    // The sample must outlive the framing below, which reads its flags and title. It is destroyed
    // at the end, also when a frame throws.
    const Hold sampleLives([&holder] { Destroy(holder); });
    // This relies on the class's own component being the last one on the object.
    Component& sample = *holder.GetAllComponents().back();

    Pieces pieces(sample);
    if (!pieces.settings.empty()) root["set"] = std::move(pieces.settings);
    const std::string shownTitle(title.empty() ? Stem(componentClass.name).ToCaption(wordsOfClassNames) : title);
    // The first match decides, so a popup that is also a `UIScreen` gets the popup's frame. What
    // matches none of the three is laid out as a tile.
    if (const auto* popup = dynamic_cast<PopupContentScreen*>(&sample)) {
        FramePopup(root, *popup, std::move(pieces.all), shownTitle);
    } else if (const auto* screen = dynamic_cast<UIScreen*>(&sample)) {
        FrameScreen(root, *screen, std::move(pieces.all), shownTitle);
    } else if (dynamic_cast<UITabScreen*>(&sample)) {
        FrameTab(root, std::move(pieces.all));
    } else {
        FrameTile(root, std::move(pieces.all));
    }
    return root;
}

std::string AutoLayout::Write(std::string_view shortName) {
    const auto registrations = UITemplates::GetRegistrations();
    const auto found = std::ranges::find(registrations, shortName, &UITemplates::Registration::shortName);
    if (found == registrations.end()) Throw("No SCREEN line has the name {}", shortName);
    return WriteTemplateText(Generate(*found->componentClass, UITemplates::GetTitle(shortName)));
}

void AutoLayout::AddDumpOption(CommandLine& commandLine) {
    commandLine.Add("--dump-layout", "NAME", "print the automatic layout of this screen", [](std::string_view name) {
        {
            // The inner block ends the world before `std::exit`, which does not destroy the local
            // objects of functions still running.
            const World world;
            fmt::print("{}", Write(name));
        }
        std::exit(EXIT_SUCCESS);
    });
}
