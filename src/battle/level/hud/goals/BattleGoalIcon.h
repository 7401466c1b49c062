#pragma once

#include <optional>

#include "battle/board/view/marks/BattleCounterIcon.h"
#include "engine/templates/TemplateRef.h"

class DWGameBoard;
class Label;
struct GoalInfo;
struct LevelBoardDef;

/// One goal of a level on a card, the template battle/goal-icon: its picture and a number, or a check mark. The HUD
/// and the screens around a level all show goals with it.
class BattleGoalIcon : public BattleCounterIcon {
public:
    void Describe(Fields& f) override;
    Vec2 GetIconPosition() const override;

    /// Shows what the goal asks for.
    void UpdateIcon(const GoalInfo& goal, const LevelBoardDef& level);
    /// Shows what is still missing on a board, where pieces that are flying here count as missing. It is cheap enough
    /// for every frame.
    void UpdateIcon(const DWGameBoard& board, int goalIndex);
    /// Whether the card shows its check mark.
    bool IsComplete() const { return shownMissing == 0; }

private:
    void ShowMissing(const GoalInfo& goal, int missing);
    void ShowOrder(const GoalInfo& goal, int collected);
    void SetHeight(float height);

    Ref<Label> quantity;
    Ref<SceneObject> completeCheckmark;
    AudioClip goalCompleteSound;
    /// On the HUD, the goal whose pieces are due in order grows into a list of them. Other cards have no template.
    TemplateRef<> assembledPieceTemplate;
    Ref<SceneObject> assembledPiecesPlate;

    const GoalInfo* shownGoal = nullptr;
    std::optional<int> shownMissing;
    bool showsOrder = false;
    Ref<Transform> duePiece;
};
