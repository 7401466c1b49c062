#include "superstars/stage/CharacterLoader.h"

#include "core/params/MiscParams.h"
#include "engine/base/Log.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureAsset.h"
#include "engine/rendering/SetView.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterModelScript.h"
#include "superstars/stage/SkinBundles.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/looks/SkinVisualData.h"

COMPONENT(CharacterLoader);

namespace {

/// The poses are made for a fighter who is turned this far towards his opponent.
constexpr float frontYaw = 64;

const SkinVisualData* GetDefaultLook(const PosterData* poster) {
    const std::vector<std::string>& firstPlayable = MiscParams::FirstPlayableCharacters();
    if (!poster && !firstPlayable.empty())
        poster = PosterDataManager::Instance().GetPosterByWrestlerID(firstPlayable.front());
    return poster ? poster->DefaultSkinData : nullptr;
}

}  // namespace

void CharacterLoader::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, modelTemplate, view, shadow, turner, canTurn, yaw, fidgets, entrance);
    ACTIONS(f, SetTrigger);
}

// A parent is created before its children, and may ask for a figure by then.
void CharacterLoader::MakeSet() {
    if (turntable) return;
    turntable = view->GetSet().FindByName("Turntable");
    shadow->SetActive(false);
    turner->SetActive(canTurn);
    SetYaw(yaw);
}

void CharacterLoader::Load(const WrestlerItem& wrestler, Completion shown) {
    LoadLook(wrestler.EquipedSkinVisual, std::move(shown));
}

void CharacterLoader::LoadWrestler(std::string_view wrestlerId, Completion shown) {
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(wrestlerId, AllowNull);
    LoadSuperStarGroup(form ? form->SSGroupID : "", std::move(shown));
}

void CharacterLoader::LoadSuperStarGroup(std::string_view groupId, Completion shown) {
    const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(groupId);
    if (!poster && !groupId.empty())
        Log::Warning("No wrestler belongs to the group \"{}\", so another one stands in", groupId);
    LoadLook(GetDefaultLook(poster), std::move(shown));
}

void CharacterLoader::LoadLook(const SkinVisualData* look, Completion shown) {
    loading.Stop();
    if (!look) return shown.Fail();
    if (look == shownLook) return shown.Done();
    MakeSet();
    // The world runs it, because a screen is filled before it is switched on.
    loading = World::StartRoutine(LoadModelODB(look, std::move(shown)));
}

Routine CharacterLoader::LoadModelODB(const SkinVisualData* look, Completion shown) {
    co_await SkinBundles::LoadCharacter(look);
    const std::string file(CharacterModelScript::figureFile);
    const std::string name = CharacterModelScript::GetModelName(*look);
    if (!FigureAsset::LoadFile(file)->HasFigure(name)) {
        Log::Error("The look {} names the figure \"{}\", which does not exist", look->ID, name);
        shown.Fail();
        co_return;
    }
    const std::shared_ptr<FigureAsset> asset = FigureAsset::Load(file, name);
    while (!asset->Finish()) co_await NextFrame();
    Swap(*look);
    shown.Done();
}

void CharacterLoader::Swap(const SkinVisualData& look) {
    if (model) Destroy(model->GetObject());
    model = modelTemplate.Instantiate(turntable);
    model->GetObject().SetLayerOfSubtree(turntable->GetLayer());
    model->fidgets = fidgets;
    model->Init(look);
    shownLook = &look;

    // Short and tall wrestlers meet halfway, so that each fills his rectangle.
    const SSGroupData* group = look.GetSSGroupData();
    const float scale = (group ? group->SizeScale : 1) / std::sqrt(model->GetFigure().GetModel().scale);
    model->GetTransform().SetLocalScale(Vec3(scale));
    shadow->SetActive(true);

    const std::string trigger = storedAnim.empty() ? entrance : std::exchange(storedAnim, {});
    if (!trigger.empty()) model->SetTrigger(trigger);
}

void CharacterLoader::Clear() {
    loading.Stop();
    storedAnim.clear();
    shownLook = nullptr;
    if (model) Destroy(model->GetObject());
    shadow->SetActive(false);
}

void CharacterLoader::SetTrigger(std::string trigger) {
    if (model && !IsLoading()) return model->SetTrigger(trigger);
    storedAnim = std::move(trigger);
}

bool CharacterLoader::IsBusy() const {
    return IsLoading() || (model && model->IsBusy());
}

void CharacterLoader::SetYaw(float degrees) {
    yaw = std::remainder(degrees, 360.0f);
    if (turntable) turntable->GetTransform().SetLocalEulerAngles({0, frontYaw + yaw, 0});
}
