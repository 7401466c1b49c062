/*
 * Prototypes are pruned for weak devices, and the pruning is undone later. FixTemplate records in
 * `hidden` what it switches off, and OnTierChanged, subscribed in OnCreate, empties that list once
 * the device is no longer low-end.
 */
#include "resources/loading/QelTemplateManager.h"

#include "resources/quality/QelLODConfigManager.h"
#include "resources/quality/QelLODManager.h"

void QelTemplateManager::OnCreate() {
    QelSingleton::OnCreate();
    QelLODConfigManager::Instance()->onLODConfigChange.Connect(this, &QelTemplateManager::OnTierChanged);
}

Ref<SceneObject> QelTemplateManager::FixTemplate(Ref<SceneObject> prototype) {
    if (!prototype || !QelLODManager::IsLowEndDevice()) return prototype;
    prototype->ForEachInSubtree([](SceneObject& object) {
        // What is already off is not recorded, so a later rise of the tier does not switch it on.
        if (!object.IsActiveSelf() || object.GetTag() != "DestroyInLow") return;
        object.SetActive(false);
        Instance()->hidden.push_back(object);
    });
    return prototype;
}

void QelTemplateManager::OnTierChanged() {
    if (QelLODManager::IsLowEndDevice()) return;
    // The list is emptied before the first object is switched on, so each entry is restored once.
    for (const Ref<SceneObject> object : std::exchange(hidden, {})) {
        if (object) object->SetActive(true);
    }
}
