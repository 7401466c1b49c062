#pragma once

#include "battle/board/view/demo/DemoBoards.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class Announcer;
class BoardView;
class Label;
class LevelHud;
class RingShow;
class ScreenInfo;

/// The small game of the demo boards: one follows the other as each is won, a lost one is tried again, and after the
/// finale they start over. The board stands still while a screen is open.
class DemoGame : public Component {
public:
    /// The board that it opens with, as for `Start`.
    static inline std::string firstBoard;

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnFrame() override;

    /// By its number or its name; empty for the first. In place of one that cannot be read comes the next, and the
    /// player is told. The pieces are dealt by `QelRandom`.
    void Start(std::string boardName);

private:
    void OpenBoard(size_t index);
    const DemoBoards::Board& GetBoard() const;
    void OnClickPause();
    bool HasPlayedOut() const;
    Routine PlayBoard();
    Routine CashInMoves();
    void ShowWin();
    void ShowLoss();
    /// For screens that can open this board again, or another.
    ScreenInfo MakeChoiceInfo();

    /// All that is seen.
    Ref<SceneObject> stage;
    Ref<BoardView> view;
    Ref<LevelHud> hud;
    Ref<RingShow> ringShow;
    Ref<Announcer> announcer;
    Ref<Label> title;
    Ref<Label> hint;
    AudioClip cashSound;

    size_t boardIndex = 0;
    RoutineHandle playing;
    RoutineHandle finish;
    RoutineHandle cashingIn;
};
