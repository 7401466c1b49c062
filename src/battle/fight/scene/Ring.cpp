#include "battle/fight/scene/Ring.h"

#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/scene/set/CameraBlits.h"
#include "battle/fight/scene/set/Crowd.h"
#include "battle/fight/scene/set/OSPBattleBGModel.h"
#include "battle/fight/scene/set/RingMat.h"
#include "core/motion/Numerics.h"
#include "engine/canvas/Image.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/CameraView.h"
#include "engine/templates/Fields.h"
#include "resources/bundles/ODBManager.h"
#include "resources/quality/QelLODManager.h"

COMPONENT(Ring);

namespace {

/// The second camera of the set draws it.
constexpr int hallLayer = 9;
constexpr float speedLineFadePerSecond = 5;
/// The grey hall is tinted with this, because the game has no plain grey.
constexpr Color drainedHall{0.55f, 0.8f, 0.86f};
constexpr float redFlashAlpha = 0.45f;

std::string GetArenaPath(std::string_view name) {
    return fmt::format("BattleBG/{0}/{0}", name.substr(name.rfind('/') + 1));
}

}  // namespace

void Ring::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, setTemplate, defaultArena, lowEndHallFrames, view, hallView, speedLines, redFlash, curtain);
}

void Ring::OnCreate() {
    if (!setTemplate.FindPrototype()) return Log::Error("{} has no set", GetLogName());
    const Ref<SceneObject> root = setTemplate.Instantiate();
    root->SetActive(false);
    set = {root,
           root->GetComponentInChildren<RingCamera>(),
           root->GetComponentInChildren<RingRopes>(),
           root->GetComponentInChildren<RingMat>(),
           root->GetComponentInChildren<Crowd>(),
           root->FindByPath("Wrestlers"),
           root->FindByPath("Effects")};
    view->SetCamera(&set.camera->GetCamera());
    hallBlits = root->GetComponentInChildren<CameraBlits>();
    hallBlits->GetObject().SetLayer(hallLayer);
    hallView->SetCamera(hallBlits->GetComponent<Camera>());
}

void Ring::OnEnable() {
    if (set.root) set.root->SetActive(true);
}

void Ring::OnFirstFrame() {
    if (!arena) LoadArena(defaultArena);
}

void Ring::OnDisable() {
    if (set.root) set.root->SetActive(false);
}

Routine Ring::DownloadArena(std::string name) {
    if (!name.empty()) co_await ODBManager::LoadTemplate(GetArenaPath(name), ODBPackageType::BATTLEBG);
}

SpritePtr Ring::FindBackdrop(std::string_view name) {
    const Ref<SceneObject> arena = Templates::Find(GetArenaPath(name));
    const Ref<SceneObject> backdrop = arena ? arena->FindByName("Backdrop") : nullptr;
    const Ref<Image> image = backdrop ? backdrop->GetComponent<Image>() : nullptr;
    return image ? image->GetSprite() : nullptr;
}

void Ring::LoadArena(std::string_view name) {
    const auto wanted = ODBManager::FindTemplate<OSPBattleBGModel>(GetArenaPath(name), GetArenaPath(defaultArena));
    if (!set.root || !wanted) return;
    if (arena) Destroy(arena->GetObject());
    arena = Instantiate(*wanted, set.crowd->GetObject());
    arena->GetObject().SetLayerOfSubtree(hallLayer);

    set.ropes->Build(arena->ringColors);
    set.mat->Paint(arena->ringColors);
    hallView->GetCamera()->background = arena->floorColor;
    curtain->SetSprite(arena->curtain);
}

void Ring::OnFrame() {
    if (hallBlits) hallBlits->everyNframe = QelLODManager::IsLowEndDevice() ? lowEndHallFrames : 1;
    FadeSpeedLines();
    redFlash->SetAlpha(EngineUtils::TickTowards(redFlash->GetColor().a, 0, redFadePerSecond));
}

void Ring::FadeSpeedLines() {
    const float alpha = EngineUtils::TickTowards(speedLines->GetColor().a, speedLineColor.a, speedLineFadePerSecond);
    speedLines->SetColor((speedLineColor.a > 0 ? speedLineColor : speedLines->GetColor()).WithAlpha(alpha));
    speedLines->GetObject().SetActive(alpha > 0);
}

void Ring::ApplyRedToCam(float seconds) {
    redFlash->SetAlpha(redFlashAlpha);
    redFadePerSecond = redFlashAlpha / std::max(seconds, 0.01f);
}

void Ring::ApplyGreyScale(bool isGrey) {
    hallView->SetEffect(isGrey ? PictureEffect::Grey : PictureEffect::None);
    hallView->SetColor(isGrey ? drainedHall : Color::White());
}

void Ring::DimBackgroundDefeat(bool dim) {
    const Ref<VFXManager> effects = VFXManager::Instance();
    if (effects && std::exchange(isDim, dim) != dim)
        effects->ImpactDesatCo(dim ? &effects->DefeatBackgroundSet : nullptr, hallView->GetObject());
}
