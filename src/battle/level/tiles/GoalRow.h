#pragma once

#include "engine/layout/ILayoutElement.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"

class BattleGoalIcon;
class FlowLayout;
class LevelData;
struct LevelBoardDef;

/// A row with one card for each goal of a level, for the screens before and after it. Many cards shrink, and stand in
/// as many lines as leave them largest.
class GoalRow : public Component, public ILayoutElement {
public:
    struct Progress {
        int completed = 0;
        int total = 0;
    };

    void Describe(Fields& f) override;
    void OnLateFrame() override;
    LayoutSize GetLayoutSize(Axis axis) override;

    /// Shows what a level asks for, and returns its board file. A file that cannot be read gives none and no goals.
    const LevelBoardDef* ShowTargets(const LevelData* level);
    /// Shows what is still missing in the running level; without one, the targets of the pending battle's level.
    Progress ShowMissing();

private:
    void Clear();
    int CountCards() const;
    /// The room that the cards take in so many lines.
    Vec2 GetFullSize(int lines) const;

    TemplateRef<BattleGoalIcon> cardTemplate;
    Ref<FlowLayout> cards;

    /// The cards point at its goals.
    std::shared_ptr<const LevelBoardDef> board;
};
