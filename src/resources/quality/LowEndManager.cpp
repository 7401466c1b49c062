/*
 * A scene is lightened in two independent ways: Init switches off lights and particles, and
 * SetResolution gives a camera a CameraResolution that does the scaling.
 */
#include "resources/quality/LowEndManager.h"

#include "core/util/Strings.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/scene/LiveComponents.h"
#include "resources/quality/CameraResolution.h"

COMPONENT(LowEndManager);

Ref<LowEndManager> LowEndManager::Instance() {
    const Ref<LowEndManager> present = FindFirst<LowEndManager>();
    return present ? present : SceneObject::Create("LowEndManager")->AddComponent<LowEndManager>();
}

void LowEndManager::Init() {
    // The flag is set and its old value tested in one step, so a second call does nothing.
    if (std::exchange(active, true)) return;
    for (const Ref<Light> light : FindAll<Light>()) {
        // The case is ignored and any position counts: "MainLight" and "Domain lamp" both stay
        // lit.
        if (ToLower(light->GetObject().GetName()).find("main") == std::string::npos) light->SetEnabled(false);
    }
    for (const Ref<ParticleSystem> particles : FindAll<ParticleSystem>()) {
        // The whole object goes, with its children, whereas a light loses only its component.
        if (particles) particles->GetObject().SetActive(false);
    }
}

void LowEndManager::SetResolution(float quality, Ref<Camera> camera) {
    if (!camera) camera = FindFirst<Camera>();
    if (!camera || camera->GetComponent<CameraResolution>()) return;
    camera->GetObject().AddComponent<CameraResolution>()->quality = quality;
}
