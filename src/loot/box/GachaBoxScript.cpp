#include "loot/box/GachaBoxScript.h"

#include "engine/animation/Animator.h"
#include "engine/effects/Effect.h"
#include "engine/figures/Figure.h"
#include "engine/rendering/SetView.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(GachaBoxScript);

void GachaBoxScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, model, view, mouth, idleEffect, light, dropTween, strainTween, lightTween);
    ACTIONS(f, Show, Open, PopItem, Finish);
}

void GachaBoxScript::OnCreate() {
    SetModel(model);
    light->SetActive(false);
}

void GachaBoxScript::SetModel(std::string name) {
    model = std::move(name);
    view->GetSet().GetComponentInChildren<Figure>()->SetModel(model);
}

Animator& GachaBoxScript::GetAnimator() const {
    return *view->GetSet().GetComponentInChildren<Animator>();
}

Routine GachaBoxScript::Show() {
    GetAnimator().Play("show");
    co_await dropTween->PlayAndWait();
}

Routine GachaBoxScript::Open() {
    GetAnimator().Play("strain");
    strainTween->Play();
    co_await Until([this] { return GetAnimator().GetState().name != "strain"; });
    BoxOpenVFX_Switch(true);
    Effect::Spawn("box-open", mouth, mouth->GetTransform().GetPosition());
}

void GachaBoxScript::SetOpen() {
    if (light->IsActiveSelf()) return;
    dropTween->ForceEnd();
    strainTween->ForceEnd();
    GetAnimator().Play("opened");
    BoxOpenVFX_Switch(true);
}

void GachaBoxScript::PopItem() {
    GetAnimator().Play("itemPop");
    BoxOpenVFX_Switch(true);
}

void GachaBoxScript::Finish() {
    GetAnimator().Play("spent");
    BoxOpenVFX_Switch(false);
}

void GachaBoxScript::BoxOpenVFX_Switch(bool isOn) {
    light->SetActive(isOn);
    idleEffect->Stop();
    if (!isOn) return;
    lightTween->Play();
    Effect::Spawn("box-pop", mouth, mouth->GetTransform().GetPosition());
}
