#include "superstars/stage/CharacterModelScript.h"

#include "engine/animation/Animator.h"
#include "engine/figures/Figure.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioMixer.h"
#include "engine/templates/Fields.h"
#include "resources/bundles/AnimationPackage.h"
#include "resources/bundles/ODBManager.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/looks/SkinVisualData.h"

COMPONENT(CharacterModelScript);

std::string CharacterModelScript::GetModelName(const SkinVisualData& look) {
    return look.SkinVariant == "Base" ? look.Template : look.Template + "#" + look.SkinVariant;
}

void CharacterModelScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, fidgetTriggers, secondsBetweenFidgets, swingSound);
    ACTIONS(f, OnContact);
}

void CharacterModelScript::Init(const SkinVisualData& look) {
    GetFigure().SetModel(GetModelName(look));
    const SSGroupData* group = look.GetSSGroupData();
    if (!group) return;
    // Each wrestler begins with another fidget.
    nextFidget = std::max(group->CollectionID, 0);

    const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(group->ID);
    const Ref<ODBManager> packages = ODBManager::Instance();
    if (!poster || poster->AnimPackageName.empty() || !packages) return;
    packages->LoadODBPackageFromResource(GetAnimator(), nullptr,
                                         {.pkgType = ODBPackageType::DW_ANIM,
                                          .wrestlerObj = GetObject(),
                                          .animPackageName = poster->AnimPackageName,
                                          .applied = {this, [this](AnimationPackage& applied) { package = applied; }}});
}

void CharacterModelScript::OnFrame() {
    idleSeconds = IsIdle() ? idleSeconds + World::GetClock().GetFrameTime() : 0;
    if (fidgets && idleSeconds >= secondsBetweenFidgets) Fidget();
}

void CharacterModelScript::SetTrigger(std::string_view trigger) {
    if (!lastTrigger.empty()) GetAnimator().ResetTrigger(lastTrigger);
    const auto& controller = GetAnimator().GetController();
    // An unknown act never begins, and is logged only once.
    lastTrigger = controller && controller->FindParameter(trigger) ? trigger : "";
    GetAnimator().SetTrigger(trigger);
}

void CharacterModelScript::Fidget() {
    if (IsIdle() && !fidgetTriggers.empty()) SetTrigger(fidgetTriggers[nextFidget++ % fidgetTriggers.size()]);
}

bool CharacterModelScript::IsBusy() const {
    const Animator& animator = GetAnimator();
    if (!lastTrigger.empty() && animator.GetBool(lastTrigger)) return true;
    const AnimatorStateInfo state = animator.GetState();
    return state.progress < 1 && !animator.GetClip(state.name)->loops;
}

bool CharacterModelScript::IsIdle() const {
    return !IsBusy() && GetAnimator().GetState().name == "idle";
}

Figure& CharacterModelScript::GetFigure() const {
    return *GetComponent<Figure>();
}

Animator& CharacterModelScript::GetAnimator() const {
    return *GetComponent<Animator>();
}

SceneObject& CharacterModelScript::GetAttachNode(std::string_view name) const {
    const Ref<SceneObject> node = name.empty() ? nullptr : GetObject().FindByName(name);
    return node ? *node : GetObject();
}

void CharacterModelScript::OnContact(std::string /*bone*/) {
    AudioMixer::Get().Play({.clip = swingSound});
}
