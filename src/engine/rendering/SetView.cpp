/*
 * Makes the set from its template at the first request. At each enabling it gives the set's
 * objects and its camera's mask one layer, then hands over to the base class.
 */
#include "engine/rendering/SetView.h"

#include "engine/rendering/Camera.h"
#include "engine/scene/LiveComponents.h"
#include "engine/templates/Fields.h"

COMPONENT(SetView);

namespace {

constexpr int firstLayer = 16;
constexpr int lastLayer = 30;

}  // namespace

void SetView::Describe(Fields& f) {
    CameraView::Describe(f);
    FIELDS(f, setTemplate);
}

SceneObject& SetView::GetSet() {
    if (!set) {
        set = setTemplate.Instantiate();
        set->SetActive(false);
        SetCamera(set->GetComponentInChildren<Camera>());
    }
    return *set;
}

void SetView::OnEnable() {
    GetSet();
    // The layer is chosen while this set is still inactive, so its own mask from an earlier
    // showing does not count as taken.
    const int layer = FindFreeLayer();
    set->SetLayerOfSubtree(layer);
    GetCamera()->cullingMask = 1 << layer;
    set->SetActive(true);
    CameraView::OnEnable();
}

int SetView::FindFreeLayer() const {
    int taken = 0;
    for (const Ref<SetView> other : FindAll<SetView>()) {
        if (other->set && other->set->IsActiveSelf()) taken |= other->GetCamera()->cullingMask;
    }
    // With layer 16 taken the loop stops at 17. With 16 to 29 taken it gives 30, even if another
    // set is there.
    int layer = firstLayer;
    while (layer < lastLayer && (taken >> layer) & 1) ++layer;
    return layer;
}

void SetView::OnDisable() {
    CameraView::OnDisable();
    if (set) set->SetActive(false);
}

void SetView::OnRemove() {
    Destroy(set);
    CameraView::OnRemove();
}
