#include "battle/level/hud/goals/BattleGoalIcon.h"

#include "battle/board/rules/battle/DWGameBoard.h"
#include "battle/board/view/GoalPictures.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(BattleGoalIcon);

namespace {

constexpr float cardHeight = 80;
constexpr float orderRowHeight = 36;
constexpr float orderMargin = 34;
constexpr float duePieceScale = 1.45f;
constexpr float collectedAlpha = 0.35f;

/// One line in the list of a goal whose pieces are collected in order.
class AssembledPieceIcon : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, picture, arrow, check);
    }

    /// `turnsAhead` is 0 for the piece that is due, and negative for one that has been collected.
    void Show(const BlockTemplate& piece, int turnsAhead) {
        picture->SetSprite(GoalPictures::Get(piece));
        picture->SetAlpha(turnsAhead < 0 ? collectedAlpha : 1);
        picture->GetTransform().SetLocalScale(Vec3(turnsAhead == 0 ? duePieceScale : 1));
        arrow->SetActive(turnsAhead == 0);
        check->SetActive(turnsAhead < 0);
    }

private:
    Ref<Image> picture;
    Ref<SceneObject> arrow;
    Ref<SceneObject> check;
};

}  // namespace

COMPONENT(AssembledPieceIcon);

void BattleGoalIcon::Describe(Fields& f) {
    BattleCounterIcon::Describe(f);
    FIELDS(f, quantity, completeCheckmark, goalCompleteSound, assembledPieceTemplate, assembledPiecesPlate);
}

Vec2 BattleGoalIcon::GetIconPosition() const {
    return duePiece ? Vec2(duePiece->GetPosition()) : BattleCounterIcon::GetIconPosition();
}

void BattleGoalIcon::UpdateIcon(const GoalInfo& goal, const LevelBoardDef& level) {
    shownGoal = nullptr;
    shownMissing.reset();
    const int target = goal.GetTargetCount();
    icon->SetSprite(GoalPictures::Get(goal, level));
    quantity->SetText(target < 0 ? QelLocalization::Get("!!HUD_GOAL_ALL")
                                 : QelLocalization::GetFormattedNumber(target));
    quantity->GetObject().SetActive(target != 0);
    completeCheckmark->SetActive(false);
}

void BattleGoalIcon::UpdateIcon(const DWGameBoard& board, int goalIndex) {
    const GoalInfo& goal = board.GetGoals()[goalIndex];
    if (shownGoal != &goal) UpdateIcon(goal, board.GetLevel());
    shownGoal = &goal;

    const int missing = std::max(board.GetRemainingCount(goalIndex), 0) + GetDelayCount();
    const bool isDue = board.GetCurrentActiveAssemblePiecesGoal() == goalIndex || (showsOrder && missing > 0);
    const bool wantsOrder = isDue && assembledPieceTemplate;
    if (shownMissing == missing && showsOrder == wantsOrder) return;

    if (showsOrder != wantsOrder) {
        showsOrder = wantsOrder;
        SetHeight(showsOrder ? orderMargin + orderRowHeight * static_cast<float>(goal.GetTargetCount()) : cardHeight);
    }
    ShowMissing(goal, missing);
}

void BattleGoalIcon::ShowMissing(const GoalInfo& goal, int missing) {
    const std::optional<int> before = std::exchange(shownMissing, missing);
    if (missing == 0 && before > 0) PlaySoundEffect(goalCompleteSound);

    icon->GetObject().SetActive(!showsOrder);
    quantity->SetText(QelLocalization::GetFormattedNumber(missing));
    quantity->GetObject().SetActive(missing > 0 && !showsOrder);
    completeCheckmark->SetActive(missing == 0);
    assembledPiecesPlate->DestroyChildren();
    if (goal.goalType == GoalType::AssemblePieces && missing > 0) ShowOrder(goal, goal.GetTargetCount() - missing);
}

void BattleGoalIcon::ShowOrder(const GoalInfo& goal, int collected) {
    for (int index = 0; index < std::ssize(goal.assembledPieces); ++index) {
        const BlockTemplate& piece = *goal.assembledPieces[index].blockTemplate;
        if (index == collected) icon->SetSprite(GoalPictures::Get(piece));
        if (!showsOrder) continue;
        const Ref<SceneObject> row = assembledPieceTemplate.Instantiate(assembledPiecesPlate);
        row->GetComponent<AssembledPieceIcon>()->Show(piece, index - collected);
        if (index == collected) duePiece = row->GetTransform();
    }
}

void BattleGoalIcon::SetHeight(float height) {
    GetRect().SetSize({GetRect().GetSize().x, height});
}
