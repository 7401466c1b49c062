#pragma once

#include "battle/board/view/demo/DemoBoards.h"
#include "engine/scene/Component.h"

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
    void Describe(Fields& f) override;
    void OnFrame() override;

    /// An empty name is the first board. Every further attempt takes the next seed.
    void Start(std::string_view boardName, uint64_t firstSeed);
    void OpenBoard(size_t index);

private:
    const DemoBoards::Board& GetBoard() const;
    void OnClickPause();
    Routine PlayBoard();
    void ShowWin();
    void ShowFinale();
    void ShowLoss();
    /// For screens that can open this board again, or another.
    ScreenInfo MakeChoiceInfo();

    Ref<BoardView> view;
    Ref<LevelHud> hud;
    Ref<RingShow> ringShow;
    Ref<Announcer> announcer;
    Ref<Label> title;
    Ref<Label> hint;

    size_t boardIndex = 0;
    uint64_t nextSeed = 0;
    RoutineHandle playing;
};
