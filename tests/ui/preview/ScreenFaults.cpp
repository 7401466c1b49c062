/*
 * Looks through a built scene for faults that a player would run into and returns each as a line
 * of text, so an empty list means that none was found. For visible faults, the labels and images
 * that can be seen are gathered in drawing order, then compared with their tile, the room between
 * the bars and whatever is drawn in front. For loose ends, the calls found in the scene are
 * matched with the fields and actions that a component declares. The search for actions out of
 * reach runs frames, scrolls and switches objects on for a while, so it belongs after checks that
 * need the scene untouched.
 */
#include "ui/preview/ScreenFaults.h"

#include <map>

#include "engine/app/Frame.h"
#include "engine/base/Hold.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Mask.h"
#include "engine/graphics/Display.h"
#include "engine/input/HitTest.h"
#include "engine/input/Things.h"
#include "engine/rendering/Camera.h"
#include "engine/robot/ScrollSearch.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/text/ShownKeys.h"
#include "engine/widgets/HitArea.h"
#include "engine/widgets/Selectable.h"
#include "ui/framework/lists/ScrollerData.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Ink, badges and class discs may reach this far beyond their tile.
constexpr float tileOverhang = 16;
/// A line is higher than its letters by this fraction of the font size, above and below.
constexpr float lineLeading = 0.2f;

/// A label with text or an image with a sprite, and what masks leave of it in the world.
struct Shown {
    Ref<Graphic> graphic;
    // For a label this encloses the letters and not its box, which may be much larger. It is not
    // empty, as `CollectShown` drops what is clipped away.
    Rect bounds;

    Ref<Label> AsLabel() const { return graphic.As<Label>(); }
    std::string GetPath() const { return graphic->GetObject().GetPath(); }
};

// One unit of slack absorbs rounding: an edge at 100 still encloses 100.8, but not 101.5. Two
// opposite corners are enough for upright rectangles.
bool Encloses(const Rect& outer, const Rect& inner) {
    return outer.Grow(1).Contains(inner.min) && outer.Grow(1).Contains(inner.GetMax());
}

Rect GetLetterBounds(Label& label) {
    // The extremes are reversed, so the first caret replaces both.
    Vec2 low(std::numeric_limits<float>::max());
    Vec2 high(std::numeric_limits<float>::lowest());
    // The end of the text counts as an offset too, since the last letter reaches up to the caret
    // behind it.
    for (size_t offset = 0; offset <= label.GetText().size(); ++offset) {
        const Rect caret = label.GetCaret(offset);
        low = glm::min(low, caret.min);
        high = glm::max(high, caret.GetMax());
    }
    // At a font size of 20, 4 units come off above and below, so closely set lines do not count as
    // overlapping.
    const Vec2 leading(0, lineLeading * label.GetShownFontSize());
    return TransformBounds(label.GetTransform().GetWorldMatrix(), Rect::FromCorners(low + leading, high - leading));
}

// Nested masks each cut off their part, and the result may be empty. The search starts at the
// parent, so a mask on the object itself does not clip it.
Rect Clip(Rect bounds, const SceneObject& object) {
    for (Ref<SceneObject> above = object.GetParent(); above; above = above->GetParent()) {
        const Ref<Mask> mask = above->GetComponent<Mask>();
        if (mask && mask->IsEnabled()) bounds = bounds.Intersect(mask->GetClipRect());
    }
    return bounds;
}

/// A faded group that lets pointers through is hidden on purpose.
bool IsHiddenOnPurpose(const SceneObject& object) {
    for (const SceneObject* above = &object; above; above = above->GetParent().Get()) {
        const Ref<CanvasGroup> group = above->GetComponent<CanvasGroup>();
        // A group with alpha 0 that still blocks pointers is not excused, as it would swallow
        // touches unseen. Its contents go on to be reported.
        if (group && group->GetAlpha() == 0 && !group->BlocksRaycasts()) return true;
    }
    return false;
}

/// The result is in drawing order. What should be seen and cannot is a fault instead.
std::vector<Shown> CollectShown(SceneObject& root, Faults& faults) {
    std::vector<Shown> shown;
    for (const Ref<Graphic> graphic : root.GetComponentsInChildren<Graphic>(Inactive::Skip)) {
        SceneObject& object = graphic->GetObject();
        const Ref<Label> label = graphic.As<Label>();
        const Ref<Image> image = graphic.As<Image>();
        // An image that needs no sprite counts as content, since it can cover things as a plain
        // area. Graphics that are neither label nor image are passed over.
        const bool hasContent =
            label ? !label->GetText().empty() : image && (image->GetShownSprite() || !image->needsSprite);
        if (!hasContent || !graphic->IsEnabled() || IsHiddenOnPurpose(object)) continue;

        const Rect bounds = label ? GetLetterBounds(*label) : object.GetRect().GetWorldRect();
        if (CanvasGroup::GetInheritedAlpha(object) * graphic->GetColor().a == 0) {
            // An image without a sprite may be fully transparent, for instance to catch touches.
            // It is neither reported nor kept.
            if (label || image->GetShownSprite()) faults.push_back(object.GetPath() + " has alpha 0");
        } else if (image && image->GetShownSprite() && bounds.IsEmpty()) {
            faults.push_back(object.GetPath() + " has no size");
        } else if (const Rect clipped = Clip(bounds, object); !clipped.IsEmpty()) {
            shown.push_back({graphic, clipped});
        }
    }
    return shown;
}

bool EndsInEllipsis(Label& label) {
    const FieldPlace overflow = FindField(label, "overflow");
    // The field is read by its name, so the cast holds only as long as `overflow` is a
    // `TextOverflow`.
    return *static_cast<TextOverflow*>(overflow.address) == TextOverflow::Ellipsis;
}

void CheckText(const Shown& text, const Rect& room, Faults& faults) {
    Label& label = *text.AsLabel();
    const auto report = [&](std::string_view what) {
        faults.push_back(fmt::format("{} {}: \"{}\"", text.GetPath(), what, label.GetText()));
    };
    const auto holds = [&](std::string_view part) { return label.GetText().find(part) != std::string::npos; };
    if (!ShownKeys::FindKey(label.GetText()).empty()) report("shows a key");
    // `<val` is left open on purpose of matching, so it finds `<val>` as well as longer names that
    // begin that way.
    if (holds("{0}") || holds("{1}") || holds("<val") || holds("<timer>")) report("shows a placeholder");
    // A text that ends in an ellipsis is meant to be cut, so its overflow is let pass.
    if (label.IsOverflowing() && !EndsInEllipsis(label)) report("overflows");
    if (!Encloses(room, text.bounds)) report("lies under a bar or off the screen");
}

/// A panel that hides all of a text may have texts of its own.
void CheckOverlaps(const Shown& text, std::span<const Shown> inFront, Faults& faults) {
    for (const Shown& other : inFront) {
        if (!other.AsLabel()) {
            if (other.graphic->IsRaycastTarget() && Encloses(other.bounds, text.bounds)) return;
        } else if (!other.bounds.Intersect(text.bounds.Grow(-1)).IsEmpty()) {
            faults.push_back(fmt::format("{} overlaps {}", text.GetPath(), other.GetPath()));
        }
    }
}

/// A tile is a cell of a list, or has a `SCREEN` line and a size of its own.
bool IsTile(const SceneObject& object) {
    if (object.GetComponent<ScrollerTileCellView>()) return true;
    const RectTransform* rect = object.FindRect();
    // Differing anchors mean that the object stretches with its parent, as a full screen does.
    // Something without a parent is no tile either.
    if (!rect || rect->GetAnchorMin() != rect->GetAnchorMax() || !object.GetParent()) return false;
    return std::ranges::any_of(object.GetAllComponents(), [](const auto& component) {
        return UITemplates::FindRegistration(component->GetClass());
    });
}

void CheckInsideTile(const Shown& part, Faults& faults) {
    // The search begins at the graphic's own object, and the nearest tile counts. Without a tile
    // there is nothing to stick out of.
    Ref<SceneObject> tile = part.graphic->GetObject();
    while (tile && !IsTile(*tile)) tile = tile->GetParent();
    // A tile 90 units wide reaches 45 from its middle, 61 with the overhang and 62 with the slack
    // of `Encloses`. A part that reaches 70 is reported.
    if (tile && !Encloses(tile->GetRect().GetWorldRect().Grow(tileOverhang), part.bounds)) {
        faults.push_back(fmt::format("{} sticks out of {}", part.GetPath(), tile->GetName()));
    }
}

struct Caller {
    Ref<SceneObject> object;
    ActionCall call;
};

Ref<Object> GetTarget(FieldPlace place) {
    // `std::get` throws if the field holds another type, so plain values must be sorted out before
    // this is called.
    return std::get<Ref<Object>>(place.type->GetValue(place.address));
}

std::vector<Caller> FindCallers(SceneObject& root) {
    std::vector<Caller> callers;
    for (const Ref<Component> component : root.GetComponentsInChildren<Component>()) {
        VisitFields(*component, [&](const std::string&, FieldPlace place) {
            // The type must be compared first, as the cast below checks nothing.
            if (place.type->target != typeid(ActionCall)) return;
            const ActionCall& call = *static_cast<ActionCall*>(place.address);
            if (call) callers.push_back({component->GetObject(), call});
        });
    }
    return callers;
}

// The middle and eight directions around it. They serve twice: for the points of a thumb, and for
// the places in a widget where it could press.
constexpr Vec2 nineWays[] = {{0, 0}, {-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}};

bool FitsThumbAt(SceneObject& widget, Vec2 middle) {
    // Half a unit less keeps the points inside the edge. For a least size of 40, they would lie
    // 19.5 from the middle.
    constexpr float reach = HitArea::leastSize / 2 - 0.5f;
    return std::ranges::all_of(nineWays, [&](Vec2 way) {
        const Vec2 point = middle + way * reach;
        const Ref<SceneObject> hit =
            Rect{Vec2(0), Display::GetUnitSize()}.Contains(point) ? FindFrontHit(point) : nullptr;
        // The front hit is often a child, such as a button's label, so the nearest `Selectable`
        // above it is compared. A point outside the screen has no hit and fails.
        return hit && hit->GetComponentInParents<Selectable>() == widget.GetComponent<Selectable>();
    });
}

/// Switches the widget on and scrolls to it, as the code and the player would. A backdrop is covered in its middle,
/// but free near its corners.
bool HasRoomForThumb(SceneObject& widget) {
    std::vector<Ref<SceneObject>> hidden;
    for (Ref<SceneObject> object = widget; object; object = object->GetParent()) {
        // Only objects that are switched off themselves are noted, so that exactly these are
        // switched off again at the end.
        if (!object->IsActiveSelf()) hidden.push_back(object);
    }
    const auto setActive = [&](bool isActive) {
        for (const Ref<SceneObject>& object : hidden) object->SetActive(isActive);
    };
    // Set up before anything is switched on, so the objects are hidden again however the function
    // is left.
    const Hold hidesAgain([&] { setActive(false); });
    setActive(true);
    // Objects that were just switched on get a few frames to take their places before they are
    // measured.
    for (int frame = 0; frame < 3; ++frame) RunFrame(0.01);
    ScrollIntoView(widget);
    // A widget that looks at its data every second may just have hidden itself.
    setActive(true);
    const Vec2 middle = FindScreenPoint(widget, Vec2(0.5f)).value();
    // How far a thumb can move from the middle without leaving the widget. With a least size of
    // 40, a widget of 300 by 60 gives 130 and 10; for a smaller one it is 0, and all nine places
    // fall together.
    const Vec2 toCorner = glm::max(widget.GetRect().GetSize() - HitArea::leastSize, 0.0f) / 2.0f;
    return std::ranges::any_of(nineWays, [&](Vec2 way) { return FitsThumbAt(widget, middle + way * toCorner); });
}

}  // namespace

Faults FindVisibleFaults(SceneObject& root, const Rect& room) {
    Faults faults;
    const std::vector<Shown> shown = CollectShown(root, faults);
    for (size_t i = 0; i < shown.size(); ++i) {
        CheckInsideTile(shown[i], faults);
        if (!shown[i].AsLabel()) continue;
        CheckText(shown[i], room, faults);
        // Only later graphics are passed, so each pair is compared once. For the last one the span
        // is empty.
        CheckOverlaps(shown[i], std::span(shown).subspan(i + 1), faults);
    }
    return faults;
}

Faults FindLooseEnds(Component& component) {
    Faults faults;
    std::vector<Caller> callers = FindCallers(component.GetObject());
    // A tile on its own may call the screen that it is meant for.
    const bool isScreen = !IsTile(component.GetObject());
    for (const auto& [object, call] : callers) {
        if (isScreen && !call.FindTarget(*object))
            faults.push_back(object->GetPath() + " calls the unknown " + call.GetName());
    }

    VisitFields(component, [&](const std::string& path, FieldPlace place) {
        // A camera is the scene's to give.
        if (place.type->kind == FieldType::Kind::Value || place.type->target == typeid(Camera)) return;
        const Ref<Object> target = GetTarget(place);
        // Templates lie outside the component's own tree, so their calls are added here. Without
        // them, an action called only from a list's rows would be reported as uncalled below.
        if (target && place.type->kind == FieldType::Kind::Template) {
            std::ranges::move(FindCallers(*target.As<SceneObject>()), std::back_inserter(callers));
        }
        // Optional fields are known by their outermost name, so a path like `rows[2].price` is
        // looked up as `rows`.
        const bool isOptional = OptionalFields::Contains(component, path.substr(0, path.find_first_of(".[")));
        if (!target && !isOptional) faults.push_back("The field " + path + " is empty");
    });

    for (const Action& action : component.GetClass().GetFields().GetActions()) {
        // Only actions named `OnClick...` must have a caller, unless they are declared optional.
        if (!action.name.starts_with("OnClick") || OptionalFields::Contains(component, action.name)) continue;
        const auto callsIt = [&](const Caller& caller) { return caller.call.GetName() == action.name; };
        if (std::ranges::none_of(callers, callsIt)) faults.push_back(fmt::format("Nothing calls {}", action.name));
    }
    return faults;
}

Faults FindActionsOutOfReach(SceneObject& root) {
    std::map<std::string, bool> isInReach;
    for (const auto& [object, call] : FindCallers(root)) {
        const Ref<Selectable> widget = object ? object->GetComponent<Selectable>() : nullptr;
        // One widget with enough room settles an action, so its other callers skip the slow check.
        // The lookup comes last: an action without an enabled `Selectable` gets no entry and is
        // not reported.
        if (!widget || !widget->IsEnabled() || isInReach[call.GetName()]) continue;
        isInReach[call.GetName()] = HasRoomForThumb(*object);
    }
    Faults faults;
    for (const auto& [action, isReached] : isInReach) {
        if (!isReached) faults.push_back("There is no room for a thumb on " + action);
    }
    return faults;
}
