#include "superstars/stage/FrontEndWrestlerController.h"

#include "battle/board/rules/core/GemType.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/loading/ShowPicture.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/stage/SkinBundles.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/tweens/Ramp.h"

COMPONENT(FrontEndWrestlerController);

namespace {

constexpr float lightSeconds = 0.5f;
constexpr float dimmedAlpha = 0.8f;
constexpr float gearCamSeconds = 0.3f;
constexpr Color emptyStageColor{0.11f, 0.46f, 0.48f};
/// From outside the picture to the light.
constexpr float walkWidth = 470;
constexpr float walkSeconds = 1.05f;
/// The fraction of the remaining turn that he makes in a second.
constexpr float turnRate = 9;

}  // namespace

Color FrontEndWrestlerController::ClassColorAssign(GemType wrestlerClass) {
    switch (wrestlerClass) {
    case GemType::Red: return *Color::FromHex("#F0323C");
    case GemType::Blue: return *Color::FromHex("#2B93FB");
    case GemType::Green: return *Color::FromHex("#4AC63D");
    case GemType::Yellow: return *Color::FromHex("#FFC21A");
    case GemType::Purple: return *Color::FromHex("#A45CF0");
    case GemType::Black: return *Color::FromHex("#9488B3");
    default: return Color::Clear();
    }
}

void FrontEndWrestlerController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, figure, figureSize, scenery, environment, platform, platformHeight, dimmer, classLight, gearZoom,
           playsIntro);
}

void FrontEndWrestlerController::OnCreate() {
    figure->GetRect().SetSize(Vec2(figureSize));
}

void FrontEndWrestlerController::SpawnWrestlerModel(WrestlerPtr wrestler, Completion shown) {
    const SkinVisualData* look = wrestler ? wrestler->EquipedSkinVisual : nullptr;
    SpawnWrestlerModel(std::move(wrestler), look, std::move(shown));
}

void FrontEndWrestlerController::SpawnWrestlerModel(WrestlerPtr wrestler, const SkinVisualData* look,
                                                    Completion shown) {
    if (!wrestler) {
        UnloadWrestlerModel();
        return shown.Fail();
    }
    loadedWrestler = wrestler;
    const SSGroupData* group = wrestler->Form->SSGroup;
    const SkinVisualData* before = figure->GetLook();
    // The scenery changes together with the figure, who may take a moment to arrive.
    const Completion arrived(this, [this, group, before, shown](Outcome outcome) {
        if (outcome == Outcome::Done && figure->GetLook() != before) {
            SetScenery(*group);
            const std::string& intro = figure->GetLook()->IntroWrestlerAnimator;
            if (playsIntro && !intro.empty()) figure->SetTrigger(intro);
            // The looks of one wrestler share their character's package.
            if (before && before->GetSSGroupData() != group) SkinBundles::Unload(*before, ODBPackageType::CHARACTER);
        }
        shown.Finish(outcome);
    });
    figure->LoadLook(look, arrived);
}

void FrontEndWrestlerController::SetScenery(const SSGroupData& group) {
    StandInLight();
    figure->SetYaw(0);

    environment->GetObject().SetActive(!group.RosterBG.empty());
    if (group.RosterBG.empty()) return;
    ShowPicture("Environment/Roster_BG/" + group.RosterBG, environment);
}

void FrontEndWrestlerController::UnloadWrestlerModel() {
    if (const SkinVisualData* look = figure->GetLook()) SkinBundles::Unload(*look, ODBPackageType::CHARACTER);
    figure->Clear();
    platform->SetActive(false);
    loadedWrestler = nullptr;
}

bool FrontEndWrestlerController::IsModelLoadingDone() const {
    return !figure->IsLoading();
}

CharacterLoader& FrontEndWrestlerController::GetFigure() const {
    return *figure;
}

void FrontEndWrestlerController::SetWrestlerVisible(bool visible) {
    figure->GetObject().SetActive(visible);
    StandInLight();
}

// His platform comes and goes with him.
void FrontEndWrestlerController::StandInLight() {
    const bool isSmall = loadedWrestler && loadedWrestler->Form->SSGroup->BodyGroup == BodyGroup::Small;
    platform->SetActive(isSmall && figure->GetObject().IsActiveSelf());
    figure->GetTransform().SetLocalPosition({0, isSmall ? platformHeight : 0, 0});
}

void FrontEndWrestlerController::ShowGearCam(bool isShow) {
    gearCamMove.Stop();
    gearCamMove = World::StartRoutine(
        Ramp(zoom, isShow ? gearZoom : 1, gearCamSeconds, {this, &FrontEndWrestlerController::SetZoom}));
}

void FrontEndWrestlerController::SetZoom(float value) {
    zoom = value;
    scenery->GetTransform().SetLocalScale(Vec3(zoom));
}

void FrontEndWrestlerController::WrestlerRotationReset() {
    turning.Stop();
    turning = StartRoutine(TurnToFront());
}

Routine FrontEndWrestlerController::TurnToFront() {
    while (std::abs(figure->GetYaw()) > 0.5f) {
        figure->SetYaw(figure->GetYaw() * std::exp(-turnRate * World::GetClock().GetFrameTime()));
        co_await NextFrame();
    }
    figure->SetYaw(0);
}

Routine FrontEndWrestlerController::WalkIn() {
    SetWrestlerVisible(true);
    platform->SetActive(false);
    figure->SetTrigger("Walk");
    const Callback<float> move(this, [this](float x) { figure->GetTransform().SetLocalPosition({x, 0, 0}); });
    co_await Ramp(-walkWidth, 0, walkSeconds, move);
    StandInLight();
}

void FrontEndWrestlerController::PlayWrestlerFuseEvoAnim(std::string trigger) {
    figure->SetTrigger(std::move(trigger));
}

void FrontEndWrestlerController::ConvertToClassColor() {
    const Color color = loadedWrestler ? ClassColorAssign(loadedWrestler->GetMainGemType()) : emptyStageColor;
    classLight->SetColor(color.WithAlpha(light));
    FadeLight(1);
}

void FrontEndWrestlerController::ConvertBackToDefaultColor() {
    FadeLight(0);
}

void FrontEndWrestlerController::FadeLight(float target) {
    lightFade.Stop();
    lightFade = World::StartRoutine(Ramp(light, target, lightSeconds, {this, &FrontEndWrestlerController::SetLight}));
}

void FrontEndWrestlerController::SetLight(float strength) {
    light = strength;
    dimmer->GetObject().SetActive(light > 0);
    dimmer->SetColor(dimmer->GetColor().WithAlpha(light * dimmedAlpha));
    classLight->SetColor(classLight->GetColor().WithAlpha(light));
}
