#include "tutorial/panel/TutorialHand.h"

#include "engine/base/Clock.h"
#include "engine/canvas/Image.h"
#include "engine/graphics/Display.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "tutorial/panel/ThingPlace.h"

COMPONENT(TutorialHand);

namespace {

constexpr float liftHeight = 40;
constexpr float gloveLength = 130;
constexpr float gloveWidth = 70;
constexpr float glideSeconds = 0.35f;
constexpr float rippleSeconds = 0.55f;
/// The glove leans away from the thing, so that the finger points at it from the side.
constexpr float leanDegrees = 24;
/// For a thing in this lowest share of the screen, the glove comes from above.
constexpr float lowShare = 0.19f;

// One slide: the finger comes down, goes from thing to thing, and lifts.
constexpr float landSeconds = 0.333f;
constexpr float legSeconds = 0.666f;
constexpr float pauseSeconds = 0.4f;
/// The first image of the trail is so far behind the finger, and each next one as far behind the one before.
constexpr float trailDelay = 0.035f;

float Smooth(float share) {
    share = std::clamp(share, 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

/// The way that the finger of a glove points.
Vec2 GetWay(float degrees) {
    const float angle = glm::radians(degrees);
    return {-std::sin(angle), std::cos(angle)};
}

/// Where the finger is after so many seconds of sliding.
Vec2 FindOnWay(const std::vector<Rect>& places, float seconds) {
    const float leg = std::clamp(seconds / legSeconds, 0.0f, static_cast<float>(places.size() - 1));
    const size_t first = std::min(static_cast<size_t>(leg), places.size() - 2);
    return glm::mix(places[first].GetCenter(), places[first + 1].GetCenter(), Smooth(leg - static_cast<float>(first)));
}

}  // namespace

void TutorialHand::Describe(Fields& f) {
    TutorialPointer::Describe(f);
    FIELDS(f, glove, ripple, trail, tapHeight, touchTime);
}

void TutorialHand::OnCreate() {
    TutorialPointer::OnCreate();
    ripple->SetAlpha(0);
    for (const Ref<Image> image : trail) image->SetAlpha(0);
}

void TutorialHand::Begin(TutorialTargetsPtr newThings, Motion newMotion, Vec2 newOffset, Side newSide) {
    things = std::move(newThings);
    motion = newMotion;
    offset = newOffset;
    side = newSide;
}

void TutorialHand::Urge() {
    if (motion == Motion::Tap) time = std::min(time, touchTime / 2);
}

void TutorialHand::OnLateFrame() {
    std::vector<Rect> places;
    for (const Ref<SceneObject>& thing : things->Get()) {
        if (const auto place = FindPlaceOn(GetObject(), *thing)) places.push_back({place->min + offset, place->size});
    }
    if (!Fade(!places.empty()) || places.empty()) return;
    time += World::GetClock().GetRealFrameTime();
    if (motion == Motion::Slide && places.size() > 1) return Slide(places);
    Tap(places);
}

void TutorialHand::Tap(const std::vector<Rect>& places) {
    if (time >= tapHeight.GetEndTime()) {
        time = 0;
        ++tapCount;
    }
    const Rect& place = places[tapCount % places.size()];
    if (turn == 0 || (time == 0 && places.size() > 1)) TurnTo(place);
    const Vec2 way = GetWay(turn);
    const Vec2 tip = place.GetCenter() - way * glm::min(place.size * 0.2f, Vec2(30, 10));
    glovePlace = Rect::FromCorners(tip, tip - way * gloveLength).Grow(gloveWidth / 2);
    if (tapCount == 0) lastTip = tip - way * 150.0f;
    PlaceGlove(glm::mix(lastTip, tip, Smooth(time / glideSeconds)), tapHeight.Evaluate(time));
    ShowRipple(tip, time - touchTime);
    if (time > touchTime) lastTip = tip;
}

void TutorialHand::Slide(const std::vector<Rect>& places) {
    const float wayTime = legSeconds * static_cast<float>(places.size() - 1);
    if (time >= 2 * landSeconds + wayTime + pauseSeconds) time = 0;
    if (turn == 0) TurnTo(places.front());
    const float slideTime = time - landSeconds;
    const float height =
        slideTime < wayTime ? 1 - Smooth(time / landSeconds) : Smooth((slideTime - wayTime) / landSeconds);
    PlaceGlove(FindOnWay(places, slideTime), height);
    glove->GetComponent<Image>()->SetAlpha(1 - height);
    ShowRipple(places.front().GetCenter(), slideTime);
    for (size_t i = 0; i < trail.size(); ++i) {
        const float delay = trailDelay * static_cast<float>(i + 1);
        const bool isMoving = slideTime > delay && slideTime < wayTime + delay;
        trail[i]->SetAlpha(isMoving ? 1 - static_cast<float>(i) / static_cast<float>(trail.size()) : 0);
        trail[i]->GetTransform().SetLocalPosition(Vec3(FindOnWay(places, slideTime - delay), 0));
    }
}

void TutorialHand::TurnTo(const Rect& place) {
    const Vec2 screen = Display::GetUnitSize();
    const Vec2 middle = place.GetCenter();
    const bool isLow = middle.y < (lowShare - 0.5f) * screen.y;
    const bool isAbove = side == Side::Above || (side == Side::Auto && isLow);
    const bool isLeft = middle.x > screen.x * 0.25f;
    turn = (isAbove ? 180 - leanDegrees : leanDegrees) * (isLeft ? -1.0f : 1.0f);
}

void TutorialHand::PlaceGlove(Vec2 tip, float height) {
    const float mirrored = turn < 0 ? -1 : 1;
    const float size = 1 + 0.08f * height;
    Transform& transform = glove->GetTransform();
    transform.SetLocalPosition(Vec3(tip - GetWay(turn) * liftHeight * height, 0));
    transform.SetLocalEulerAngles(Vec3(0, 0, turn + mirrored * 7 * height));
    transform.SetLocalScale(Vec3(mirrored * size, size, 1));
}

void TutorialHand::ShowRipple(Vec2 tip, float seconds) {
    const float share = std::clamp(seconds / rippleSeconds, 0.0f, 1.0f);
    ripple->SetAlpha(seconds < 0 ? 0 : 1 - share);
    ripple->GetTransform().SetLocalPosition(Vec3(tip, 0));
    ripple->GetTransform().SetLocalScale(Vec3(glm::mix(0.3f, 1.5f, 1 - (1 - share) * (1 - share))));
}
