#pragma once

#include <map>

#include "battle/board/rules/core/CellSet.h"
#include "battle/board/view/marks/GemDamageIndicator.h"
#include "engine/templates/TemplateRef.h"

class BoardView;

/// The damage and heal numbers that a fight puts over the cells of the `BoardView` beside it.
class BoardIndicators : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Damage is negative. It takes the place of a number of its kind that is still over this cell.
    Ref<GemDamageIndicator> ShowDamageOrHeal(CellIndex cell, int damageOrHeal);
    /// Empty once it is gone.
    Ref<GemDamageIndicator> FindGemDamageIndicator(CellIndex cell, GemDamageIndicator::Kind kind) const;

private:
    Ref<SceneObject> indicatorLayer;
    TemplateRef<GemDamageIndicator> indicatorTemplate;

    Ref<BoardView> view;
    std::map<std::pair<CellIndex, GemDamageIndicator::Kind>, Ref<GemDamageIndicator>> indicators;
};
