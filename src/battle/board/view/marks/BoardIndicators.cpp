#include "battle/board/view/marks/BoardIndicators.h"

#include "battle/board/view/BoardView.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(BoardIndicators);

namespace {

/// In cells. A gem may hurt and heal at once, so damage stands above the middle of its cell and healing below.
constexpr float kindOffset = 0.24f;

}  // namespace

void BoardIndicators::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, indicatorLayer, indicatorTemplate);
}

void BoardIndicators::OnCreate() {
    view = GetComponent<BoardView>();
    view->gameChanged.Connect(this, [this] { indicatorLayer->DestroyChildren(); });
}

Ref<GemDamageIndicator> BoardIndicators::ShowDamageOrHeal(CellIndex cell, int damageOrHeal) {
    const GemDamageIndicator::Kind kind = GemDamageIndicator::GetKind(damageOrHeal);
    Ref<GemDamageIndicator>& indicator = indicators[{cell, kind}];
    if (indicator) Destroy(indicator->GetObject());

    const Vec2 offset(0, kind == GemDamageIndicator::Kind::Heal ? kindOffset : -kindOffset);
    indicator = indicatorTemplate.Instantiate(indicatorLayer);
    indicator->GetTransform().SetPosition(Vec3(view->GetWorldPoint(BoardGeometry::GetPlace(cell) + offset), 0));
    indicator->Show(damageOrHeal);
    return indicator;
}

Ref<GemDamageIndicator> BoardIndicators::FindGemDamageIndicator(CellIndex cell, GemDamageIndicator::Kind kind) const {
    const auto found = indicators.find({cell, kind});
    return found == indicators.end() ? nullptr : found->second;
}
