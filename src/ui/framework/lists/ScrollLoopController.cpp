/*
 * Keeps a row of cells endless by moving the cells next to the centred one to its sides as the
 * content scrolls. `Init` records where the cells stand; the other methods derive an unbounded
 * index from the content's offset, and `Wrap` turns it into a place in `objs`. An empty `places`
 * switches everything off, which is also the state after an `Init` with no positive pitch.
 */
#include "ui/framework/lists/ScrollLoopController.h"

#include <numbers>

#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "ui/framework/tweens/Ramp.h"

void ScrollLoopController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, cellSize, spacing, objs);
}
COMPONENT(ScrollLoopController);

void ScrollLoopController::Init() {
    const Ref<ScrollView> view = GetComponent<ScrollView>();
    content = view->content->GetTransform();
    axis = view->horizontal ? 0 : 1;
    pitch = cellSize[axis] + spacing[axis];
    places.clear();
    if (pitch <= 0) return;
    for (const Ref<SceneObject> cell : objs) places.push_back(cell->GetTransform().GetLocalPosition()[axis]);
}

int ScrollLoopController::GetCurrentIndex() const {
    if (places.empty()) return 0;
    // The content moves against the index. With the first place at 0 and a pitch of 100, an offset
    // of -260 gives 2.6, so index 3.
    return static_cast<int>(std::round((-content->GetLocalPosition()[axis] - places.front()) / pitch));
}

int ScrollLoopController::GetCentredCell() const {
    return places.empty() ? 0 : Wrap(GetCurrentIndex());
}

// The centred cell comes last: with one or two cells, it is its own neighbour.
void ScrollLoopController::OnLateFrame() {
    if (places.empty() || places.size() != objs.size()) return;
    const int centre = places.size() == 1 ? 0 : GetCurrentIndex();
    // How far the view's middle is past the centred cell. With two cells, both neighbours are the
    // same cell, and the later move wins, so the side it leans to comes second. At offset -130 and
    // pitch 100, the centre is 1 and cell 0 goes to 0, then to 200.
    const float lean = -content->GetLocalPosition()[axis] - (places.front() + centre * pitch);
    const int ahead = lean < 0 ? -1 : 1;
    for (const int index : {centre - ahead, centre + ahead, centre}) {
        if (const Ref<SceneObject> cell = objs[Wrap(index)])
            MoveAlong(cell->GetTransform(), places.front() + index * pitch);
    }
}

void ScrollLoopController::JumpTo(int index) {
    if (!places.empty()) MoveAlong(*content, -(places.front() + index * pitch));
}

Routine ScrollLoopController::GlideTo(int index, float seconds) {
    if (places.empty()) co_return;
    const float start = content->GetLocalPosition()[axis];
    const float end = -(places.front() + index * pitch);
    if (start == end) co_return;
    const Callback<float> move(this, [this, start, end](float fraction) {
        // A quarter of a sine wave starts fast and slows down: at half the time, about 71% of the
        // way is done.
        MoveAlong(*content, glm::mix(start, end, std::sin(fraction * std::numbers::pi_v<float> / 2)));
    });
    co_await Ramp(0, 1, seconds, move);
}

int ScrollLoopController::ResetPosition() {
    if (places.empty() || places.size() != objs.size()) return 0;
    for (size_t i = 0; i < objs.size(); ++i) {
        if (objs[i]) MoveAlong(objs[i]->GetTransform(), places[i]);
    }
    const float period = places.back() - places.front() + pitch;
    const float rest = std::fmod(content->GetLocalPosition()[axis], period);
    // `fmod` keeps the sign, so a positive rest is moved down one round. With five cells, a pitch
    // of 100 and the first place at 0, 130 becomes -370 and -1230 becomes -230. An offset of -480
    // still counts as index 5, so use `GetCentredCell` to index `objs`.
    MoveAlong(*content, rest > 0 ? rest - period : rest);
    return GetCurrentIndex();
}

int ScrollLoopController::Wrap(int index) const {
    const int count = static_cast<int>(places.size());
    // The remainder of a negative index is negative: of five cells, -1 gives -1, then 4. The count
    // must not be 0, so callers first check `places`.
    return (index % count + count) % count;
}

void ScrollLoopController::MoveAlong(Transform& transform, float place) const {
    Vec3 position = transform.GetLocalPosition();
    if (std::exchange(position[axis], place) != place) transform.SetLocalPosition(position);
}
