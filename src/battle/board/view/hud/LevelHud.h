#pragma once

#include "battle/board/view/pieces/Gesture.h"
#include "engine/base/Color.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class Announcer;
class BoardView;
class Flight;
class GoalCard;
class Label;
class ScoreBar;
struct BoardChange;

/// Moves, score and goals of the level that a `BoardView` shows. A goal counts a piece when it has flown to its card.
class LevelHud : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    /// Whether pieces are on their way to a goal.
    bool IsCollecting() const;

private:
    struct Goal {
        Ref<GoalCard> card;
        int piecesInFlight = 0;
    };

    void OnGameChanged();
    void OnShown(const BoardChange& change);
    void Collect(const BoardChange& change);
    void OnPieceArrived(int goalIndex);
    void ShowMoves();
    void ShowGoals();

    Ref<BoardView> view;
    Ref<Transform> medal;
    Ref<Label> moves;
    Color lowMovesColor;
    Ref<ScoreBar> scoreBar;
    Ref<Announcer> announcer;
    Ref<SceneObject> cardList;
    Ref<SceneObject> flightLayer;
    TemplateRef<GoalCard> cardTemplate;
    TemplateRef<Flight> flightTemplate;
    AudioClip arrivalSound;
    AudioClip goalSound;

    std::vector<Goal> goals;
    std::optional<int> shownMoves;
    Gesture medalGesture;
    Color usualMovesColor;
};
