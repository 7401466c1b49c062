/*
 * Fades a dark sheet in and out, cuts openings into it where targets stand, and takes the taps
 * that miss those open to taps. Cover stores the two target lists and returns a Hold that carries
 * the matching call to Uncover. While a cover lasts, each late frame looks the targets up again
 * through FollowThings, which rebuilds the openings; BuildMesh cuts out their shown rectangles,
 * and IsHitAt asks their places. Uncover keeps the openings, so the sheet fades out with its
 * holes.
 */
#include "tutorial/panel/TutorialVeil.h"

#include "engine/base/Clock.h"
#include "engine/canvas/Covers.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "tutorial/panel/ThingPlace.h"

COMPONENT(TutorialVeil);

namespace {

constexpr float closingSeconds = 0.32f;
constexpr float fadingSeconds = 0.18f;
/// Between a thing and the edge of its opening.
constexpr float openingMargin = 5;
/// Badges stand out from the corners of what is only lit.
constexpr float litMargin = 12;
/// The ring or edge hides the corners of the opening.
constexpr float ringMargin = 6;

Rect MixRects(const Rect& from, const Rect& to, float share) {
    return {glm::mix(from.min, to.min, share), glm::mix(from.size, to.size, share)};
}

}  // namespace

void TutorialVeil::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, ring, edge);
}

void TutorialVeil::OnCreate() {
    // The full opacity has to be read before the next line sets the alpha to 0.
    fullAlpha = GetColor().a;
    SetAlpha(0);
    SetRaycastTarget(false);
}

Hold TutorialVeil::Cover(TutorialTargetsPtr open, TutorialTargetsPtr lit) {
    openThings = std::move(open);
    litThings = std::move(lit);
    arrival = 0;
    // Openings outlast their cover while the sheet fades. Once it is fully gone they are dropped,
    // so that the new ones close in from the whole sheet again.
    if (darkness == 0) openings.clear();
    // Since arrival is back at 0, each opening sets out from where it is seen now and does not
    // jump.
    for (Opening& opening : openings) opening.start = opening.shown;
    coverNumber = ++lastNumber;
    SetRaycastTarget(true);
    // Done at once, so that taps and GetOpenings are right before the next late frame.
    FollowThings();
    return Hold([veil = Ref(this), number = coverNumber] {
        if (veil) veil->Uncover(number);
    });
}

void TutorialVeil::Uncover(int number) {
    // A Hold of an earlier cover carries an old number and must not end the cover that replaced
    // it.
    if (number != coverNumber) return;
    coverNumber = 0;
    openThings = nullptr;
    litThings = nullptr;
    SetRaycastTarget(false);
    RemoveRings();
}

void TutorialVeil::OnLateFrame() {
    if (coverNumber == 0 && darkness == 0) return;
    const float seconds = World::GetClock().GetRealFrameTime();
    const float step = seconds / fadingSeconds;
    // The goal is 0 or 1, limited to one step from the present value. With darkness 0.95 and a
    // step of 0.1, a cover gives exactly 1; without one it gives 0.85. Reaching exact ends is what
    // lets the comparisons with 0 work.
    darkness = std::clamp<float>(coverNumber != 0, darkness - step, darkness + step);
    SetAlpha(fullAlpha * darkness);
    if (darkness == 0) MarkMeshDirty();
    if (coverNumber == 0) return;
    arrival = std::min(arrival + seconds / closingSeconds, 1.0f);
    FollowThings();
}

std::vector<Rect> TutorialVeil::GetOpenings() const {
    std::vector<Rect> places;
    if (!IsCovering()) return places;
    for (const Opening& opening : openings) places.push_back(opening.place);
    return places;
}

// An opening begins as wide as the screen and closes in on its thing, like a spotlight; in the next step, the one that
// is there moves on to its next thing.
void TutorialVeil::FollowThings() {
    std::vector<Opening> next;
    AddOpenings(next, openThings.get(), true);
    AddOpenings(next, litThings.get(), false);
    // Old and new openings are paired by index, so those beyond the new count have no successor to
    // take over their ring.
    for (size_t i = next.size(); i < openings.size(); ++i) Destroy(openings[i].ring);
    const bool isStill = std::ranges::equal(next, openings, {}, &Opening::shown, &Opening::shown);
    openings = std::move(next);
    if (!isStill) MarkMeshDirty();
}

void TutorialVeil::AddOpenings(std::vector<Opening>& next, TutorialTargets* things, bool takesTaps) {
    if (!things) return;
    for (const Ref<SceneObject>& thing : things->Get()) {
        const std::optional<Rect> place = FindPlaceOn(GetObject(), *thing);
        if (!place) continue;
        Opening opening = next.size() < openings.size() ? openings[next.size()] : Opening{.start = GetLocalRect()};
        opening.place = place->Grow(takesTaps ? openingMargin : litMargin);
        // Eases in and out: an arrival of 0.25 gives a share of about 0.16, and 0.5 gives 0.5. At
        // 1 the opening stays on its thing, even if that moves.
        opening.shown = MixRects(opening.start, opening.place, arrival * arrival * (3 - 2 * arrival));
        // Tappable and lit openings use different templates. The emptied reference makes PlaceRing
        // create the right one.
        if (opening.takesTaps != takesTaps) Destroy(std::exchange(opening.ring, {}));
        opening.takesTaps = takesTaps;
        PlaceRing(opening);
        next.push_back(opening);
    }
}

void TutorialVeil::PlaceRing(Opening& opening) {
    if (!opening.ring) opening.ring = (opening.takesTaps ? ring : edge).Instantiate(GetObject());
    const Rect place = opening.shown.Grow(ringMargin);
    opening.ring->GetRect().SetAnchoredPosition(place.GetCenter() - GetLocalRect().GetCenter());
    opening.ring->GetRect().SetSize(place.size);
}

void TutorialVeil::RemoveRings() {
    for (Opening& opening : openings) Destroy(std::exchange(opening.ring, {}));
}

bool TutorialVeil::IsHitAt(Vec2 localPoint) const {
    // Asks for the final place, not the shown one, so taps get through while the opening is still
    // closing in.
    const auto lets = [&](const Opening& opening) { return opening.takesTaps && opening.place.Contains(localPoint); };
    return Graphic::IsHitAt(localPoint) && std::ranges::none_of(openings, lets);
}

void TutorialVeil::BuildMesh(CanvasMesh& mesh) {
    if (darkness == 0) return;
    std::vector<Rect> parts{GetLocalRect()};
    for (const Opening& opening : openings) {
        std::vector<Rect> left;
        // Each opening cuts only what the earlier ones left, so overlapping openings need no
        // special case.
        for (const Rect& part : parts) std::ranges::copy(CutOut(part, opening.shown), std::back_inserter(left));
        parts = std::move(left);
    }
    for (const Rect& part : parts) {
        if (!part.IsEmpty()) mesh.Add(part, Sprite::GetWhitePatch(), GetOpaqueColor());
    }
}
