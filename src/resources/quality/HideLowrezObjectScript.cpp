/*
 * Two components take heavy objects out of a scene by asking QelLODManager for the tier. One acts
 * at each enabling and only ever removes, while the other decides once, on its first frame.
 */
#include "resources/quality/HideLowrezObjectScript.h"

#include "engine/templates/Fields.h"
#include "resources/quality/QelLODManager.h"

COMPONENT(HideLowrezObjectScript);
COMPONENT(HideWrestlerMeshForLowRez);

void HideLowrezObjectScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, objectsToHide, shouldDestroy);
}

void HideLowrezObjectScript::OnEnable() {
    if (!QelLODManager::IsLowEndDevice()) return;
    for (const Ref<SceneObject> heavy : objectsToHide) {
        if (shouldDestroy) Destroy(heavy);
        if (heavy) heavy->SetActive(false);
    }
}

void HideWrestlerMeshForLowRez::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, meshToHide);
}

void HideWrestlerMeshForLowRez::OnFirstFrame() {
    for (const Ref<SceneObject> mesh : meshToHide) {
        // Set both ways, so a mesh that was saved as hidden appears on a strong device.
        if (mesh) mesh->SetActive(!QelLODManager::IsLowEndDevice());
    }
}
