#pragma once

#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"

class BattleGoalIcon;
class LevelData;
struct LevelBoardDef;

/// A row with one card for each goal of a level, for the screens before and after it.
class GoalRow : public Component {
public:
    struct Progress {
        int completed = 0;
        int total = 0;
    };

    void Describe(Fields& f) override;

    /// Shows what a level asks for, and returns its board file. A file that cannot be read gives none and no goals.
    const LevelBoardDef* ShowTargets(const LevelData* level);
    /// Shows what is still missing in the running level; without one, the targets of the pending battle's level.
    Progress ShowMissing();

private:
    TemplateRef<BattleGoalIcon> cardTemplate;

    /// The cards point at its goals.
    std::shared_ptr<const LevelBoardDef> board;
};
