#include "battle/fight/scene/set/OSPBattleBGModel.h"

#include "engine/canvas/RawImage.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolder.h"
#include "resources/quality/QelLODManager.h"

COMPONENT(OSPBattleBGModel);

void OSPBattleBGModel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ringColors, floorColor, curtain, CameraPositions, screens, shown);
}

void OSPBattleBGModel::OnCreate() {
    for (const Ref<SceneObject>& part : shown) part->SetActive(true);
}

const CameraShot* OSPBattleBGModel::FindCameraPosition(int wave) const {
    return CameraPositions.empty() ? nullptr : &CameraPositions[std::max(wave, 0) % CameraPositions.size()];
}

void OSPBattleBGModel::ShowScreens(std::string_view picture) {
    if (QelLODManager::IsLowEndDevice()) return;
    const auto material = std::make_shared<Material>(Shader::Load("ring/screen"), DrawState());
    material->Set("mainTexture", Texture::White());
    SharedSpritesHolder::LoadArenaTexture(picture, material);
    for (const Ref<RawImage> screen : screens->GetComponentsInChildren<RawImage>()) {
        screen->SetTexture(Texture::White());
        screen->SetMaterial(material);
    }
    screens->SetActive(true);
}
