#include "battle/fight/scene/intro/WrestlerIntroController.h"

#include "battle/fight/scene/WrestlerModel.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/CameraView.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(WrestlerIntroController);

namespace {

constexpr float secondsBetweenPartners = 0.2f;

/// His table's trigger counts if it names an act.
std::string GetEntranceAct(const WrestlerModel& model) {
    if (const auto& wrestler = model.GetEntrant().wrestler) {
        const SSGroupData& group = *wrestler->Form->SSGroup;
        const std::string& trigger = model.seat.side == PlayerType::User ? group.IntroP1Trigger : group.IntroP2Trigger;
        if (model.HasAct(trigger)) return trigger;
    }
    return "entrance";
}

Ref<SceneObject> InstantiateIfFound(std::string_view folder, const std::string& name, Ref<SceneObject> parent) {
    const Ref<SceneObject> prototype =
        name.empty() || !parent ? nullptr : Templates::Find(fmt::format("{}/{}", folder, name));
    return prototype ? Instantiate(*prototype, parent) : nullptr;
}

}  // namespace

void WrestlerIntroController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, setTemplate, modelTemplate, setLayer, marks);
}

void WrestlerIntroController::Init(PlayerType side, std::span<const Entrant> team) {
    if (team.empty() || !setTemplate.FindPrototype() || !modelTemplate.FindPrototype()) return;
    set = setTemplate.Instantiate();
    LoadIntroProp(team.front());
    set->SetLayerOfSubtree(setLayer);
    const Ref<Camera> camera = set->GetComponentInChildren<Camera>();
    camera->cullingMask = 1 << setLayer;
    GetComponent<CameraView>()->SetCamera(camera);

    const bool isUser = side == PlayerType::User;
    const size_t count = std::min(team.size(), marks.size());
    for (size_t i = 0; i < count; ++i) {
        const Ref<WrestlerModel> model = models.emplace_back(modelTemplate.Instantiate(set->FindByPath("SpawnPoint")));
        model->Init({side, static_cast<int>(i)}, team[i]);
        // Short and tall leaders meet halfway, so that each fills the stage.
        if (i == 0) model->GetTransform().SetLocalScale(Vec3(1 / std::sqrt(model->GetBuild())));
        model->GetPerformer().Place({marks[i] * Vec3(isUser ? 1 : -1, 1, 1), isUser});
    }
}

void WrestlerIntroController::LoadIntroProp(const Entrant& leader) const {
    if (!leader.wrestler) return;
    const SkinVisualData& look = leader.wrestler->Look();
    const Ref<SceneObject> prop =
        InstantiateIfFound("Environment/Arena", look.IntroProp, set->FindByPath("SpawnPoint"));
    if (prop) InstantiateIfFound("VFX/Intro", look.IntroFX, prop->FindByPath("VFX"));
}

bool WrestlerIntroController::IsReady() const {
    return std::ranges::all_of(models, [](const Ref<WrestlerModel>& model) { return model->IsReady(); });
}

Routine WrestlerIntroController::PlayWrestlerAnims() {
    if (models.empty()) co_return;
    set->GetComponentInChildren<UITweenController>()->Play();
    for (const Ref<WrestlerModel> model : models) {
        model->Perform(model == models.front() ? GetEntranceAct(*model) : "taunt");
        co_await Seconds(secondsBetweenPartners);
    }
    co_await Until([this] { return !models.front()->GetPerformer().IsBusy(); });
}
