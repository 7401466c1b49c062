#include "battle/scene/Ring.h"

#include "battle/scene/RingWrestler.h"
#include "engine/figures/Figure.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/CameraView.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(Ring);

namespace {

float GetDistanceFromMiddle(BodySize size) {
    switch (size) {
    case BodySize::Small: return 128;
    case BodySize::Medium: return 140;
    case BodySize::Large: break;
    }
    return 154;
}

}  // namespace

void Ring::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, setTemplate, view, leftModel, rightModel);
}

void Ring::OnCreate() {
    set = setTemplate.Instantiate();
    set->SetLayerOfSubtree(set->GetLayer());
    set->SetActive(false);
    wrestlers = set->GetComponentsInChildren<RingWrestler>();
    view->SetCamera(set->GetComponentInChildren<Camera>());
    SetWrestler(RingSide::Left, leftModel);
    SetWrestler(RingSide::Right, rightModel);
}

void Ring::OnDisable() {
    if (set) set->SetActive(false);
}

RingWrestler& Ring::GetWrestler(RingSide side) const {
    return *wrestlers.at(static_cast<size_t>(side));
}

bool Ring::IsBusy() const {
    return std::ranges::any_of(wrestlers,
                               [](auto wrestler) { return wrestler->IsActiveAndEnabled() && wrestler->IsBusy(); });
}

void Ring::SetWrestler(RingSide side, const std::string& model) {
    RingWrestler& wrestler = GetWrestler(side);
    if (!model.empty()) wrestler.GetFigure().SetModel(model);
    wrestler.GetObject().SetActive(!model.empty());
    PlaceWrestlers();
}

void Ring::PlaceWrestlers() {
    const bool isFight = wrestlers[0]->GetObject().IsActiveSelf() && wrestlers[1]->GetObject().IsActiveSelf();
    for (const RingSide side : {RingSide::Left, RingSide::Right}) {
        const RingWrestler& wrestler = GetWrestler(side);
        const float distance = isFight ? GetDistanceFromMiddle(wrestler.GetFigure().GetModel().GetBodySize()) : 0;
        wrestler.GetTransform().SetLocalPosition({side == RingSide::Left ? -distance : distance, 0, 0});
    }
}
