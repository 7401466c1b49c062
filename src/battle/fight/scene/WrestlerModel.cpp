#include "battle/fight/scene/WrestlerModel.h"

#include <glm/gtc/constants.hpp>

#include "battle/fight/scene/tables/VictoryAnimData.h"
#include "core/motion/Numerics.h"
#include "engine/figures/ClayRenderer.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureAsset.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/audio/QelSoundPlayer.h"
#include "resources/bundles/ODBManager.h"
#include "superstars/WeaponBundles.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterModelScript.h"
#include "superstars/stage/SkinBundles.h"
#include "superstars/tables/SSGroupData.h"

COMPONENT(WrestlerModel);

namespace {

constexpr float fadePerSecond = 2;
constexpr float duskPerSecond = 4;
/// The light fades between these two distances from the middle of the ring.
constexpr Vec2 reachOfLamps{380, 640};
constexpr float flashWidening = 0.7f;
constexpr float usualRadius = 80;
constexpr float shadowPerRadius = 1.3f;
/// At this height above the mat the shadow is half as big.
constexpr float halfShadowHeight = 300;

/// Feelers and wires do not count.
float MeasureHeight(const ClayModel& model) {
    float top = 0;
    for (const ClayPart& part : model.parts) {
        for (const ClayPiece& piece : part.pieces) {
            if (part.isTubes || piece.effect != ClayPiece::Effect::Add) continue;
            const Vec3 above = piece.center + Vec3(0, piece.reach, 0);
            top = std::max(top, above.y - piece.GetDistance(above));
        }
    }
    return top * model.scale;
}

}  // namespace

void WrestlerModel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, dusk, outlineFlashColor, outlineFlashDuration);
}

void WrestlerModel::OnCreate() {
    performer = GetComponent<Performer>();
}

void WrestlerModel::Init(RingSeat place, Entrant who) {
    seat = place;
    entrant = std::move(who);
    if (entrant.wrestler) {
        const auto* row = VictoryAnimDataManager::Instance().ChooseVictory(entrant.wrestler->Form->SSGroupID);
        if (row) victory = row->PrefabFileName;
    }
    GetObject().SetName(fmt::format("{}{}", GetEnumName(seat.side), seat.index));
    GetObject().SetLayerOfSubtree(GetObject().GetParent()->GetLayer());
    if (!FigureAsset::LoadFile(std::string(CharacterModelScript::figureFile))->HasFigure(entrant.figure))
        return Log::Error("There is no figure \"{}\" for {}", entrant.figure, GetLogName());
    performer->GetFigure().SetModel(entrant.figure);
    height = MeasureHeight(performer->GetFigure().GetModel());
}

bool WrestlerModel::HasAct(std::string_view act) const {
    return performer->GetFigure().GetAsset() && performer->FindAct(act);
}

void WrestlerModel::Perform(std::string_view act, Ref<WrestlerModel> partner, bool knocksDown) {
    lastPartner = partner;
    if (HasAct(act))
        performer->Perform(act, {.partner = partner ? partner->performer : nullptr, .knocksDown = knocksDown});
}

void WrestlerModel::SetRest(std::string_view act) {
    if (std::exchange(rest, act) != act && HasAct(act)) performer->SetRest(act);
}

Routine WrestlerModel::LoadPackages() {
    const WrestlerItem& wrestler = *entrant.wrestler;
    const SSGroupData& group = *wrestler.Form->SSGroup;
    co_await SkinBundles::LoadCharacter(&wrestler.Look());

    ODBPackageInfo info{.pkgType = ODBPackageType::ALLINONE, .animPackageName = group.AllInOnePackageName};
    if (group.CharacterType == CharacterType::Human) {
        const WeaponPtr weapon = wrestler.GetEquippedWeapon(true);
        if (!weapon) co_return;
        info = {.pkgType = ODBPackageType::WEAPON, .animPackageName = weapon->Weapon->WeaponPackageName};
        co_await WeaponBundles::Load(weapon->Weapon);
    } else {
        co_await SkinBundles::Load(&wrestler.Look(), ODBPackageType::ALLINONE);
    }
    const Ref<ODBManager> packages = ODBManager::Instance();
    if (!packages || info.animPackageName.empty()) co_return;
    info.applied = {this, &WrestlerModel::TakePackage};
    packages->LoadODBPackageFromResource(nullptr, nullptr, info);
}

void WrestlerModel::TakePackage(AnimationPackage& package) {
    const auto* own = dynamic_cast<const ZRAllInOnePackage*>(&package);
    if (!own) return;
    hitStyle = own->GetHitStyle();
    if (const Ref<QelSoundPlayer> sounds = QelSoundPlayer::Instance())
        sounds->PackageSoundInit(entrant.wrestler->Form->SSGroupID, own->AudioClips);
}

bool WrestlerModel::IsReady() const {
    return !performer->GetFigure().GetAsset() || performer->GetFigure().IsReady();
}

void WrestlerModel::OnFrame() {
    const Clock& clock = World::GetClock();
    secondsToLie = std::max(secondsToLie - clock.GetFrameTime(), 0.0f);
    alpha = EngineUtils::TickTowards(alpha, IsInDead && secondsToLie == 0 ? 0 : 1, fadePerSecond);

    ClayRenderer& clay = performer->GetFigure().GetRenderer();
    const float unlit = glm::smoothstep(reachOfLamps.x, reachOfLamps.y, glm::length(GetTransform().GetLocalPosition()));
    darkness = EngineUtils::TickTowards(darkness, isInSpotlight ? 0 : unlit, duskPerSecond);
    const auto phase = static_cast<float>(clock.GetTime() / outlineFlashDuration) * glm::pi<float>();
    const float flash = isOutlineFlashing ? 0.5f - 0.5f * std::cos(phase) : 0;
    clay.allowsRim = isInSpotlight;
    clay.alpha = alpha;
    clay.fill = dusk.WithAlpha(dusk.a * darkness);
    clay.outlineColor = outlineFlashColor.WithAlpha(flash);
    clay.outlineWidth = 1 + flashWidening * flash;
}

void WrestlerModel::SetOnCamera(bool isOnCamera) {
    performer->GetFigure().GetRenderer().SetEnabled(isOnCamera && IsSeen());
}

void WrestlerModel::SetSortingOrder(int order) {
    performer->GetFigure().GetRenderer().SetSortingOrder(order);
}

float WrestlerModel::GetBuild() const {
    return performer->GetFigure().GetAsset() ? performer->GetFigure().GetModel().scale : 1;
}

float WrestlerModel::GetRadius() const {
    const Figure& figure = performer->GetFigure();
    return figure.GetAsset() ? usualRadius * figure.GetModel().limbSize * figure.GetModel().scale : 0;
}

float WrestlerModel::GetShadowRadius() const {
    return shadowPerRadius * GetRadius() * alpha / (1 + performer->GetFigure().GetClearance() / halfShadowHeight);
}
