/*
 * Builds a screen with a board, a goal panel and a counter, and gives tests a robot that taps it
 * and runs its frames. Show puts a new game on the view and waits until it is at rest; Play then
 * runs the robot's scripts.
 */
#pragma once

#include "battle/board/view/BoardView.h"
#include "battle/board/view/pieces/BlockView.h"
#include "core/tables/ContentFolder.h"
#include "engine/app/Frame.h"
#include "engine/robot/Robot.h"
#include "engine/scene/World.h"
#include "support/BoardFixture.h"
#include "support/TextTables.h"

/// A board with its HUD on a screen, and a finger to play it.
class BoardViewFixture : public BoardFixture {
protected:
    BoardViewFixture() {
        options.hooks = nullptr;
        // The tables must be loaded before the content reads them.
        Tables::LoadAll(ContentFolder::Demo());
        content.ReadTables();
        const JsonDocument screen = JsonDocument::Parse(R"({"canvas": 0, "children": [{"use": "ui/shared-sprites"},
            {"name": "Board", "use": "board/board", "at": [0, -250]}, {"use": "battle/goal-panel", "view": "Board"},
            {"name": "Counter", "use": "battle/goal-icon", "at": [-200, 400], "icon.sprite": "icons/bag"}]})");
        view = Templates::Build(screen.GetRoot())->GetComponentInChildren<BoardView>();
    }

    void Show(const Picture& picture) {
        // The level is written to JSON and read back, so each test board passes through the level
        // reader.
        const auto level = LevelBoardDef::Deserialize(WriteJson(MakeLevel(picture)), content);
        view->Show(std::make_shared<PZGame>(level, options));
        Play("frames 1 \n wait settled");
    }
    void Play(std::string_view script) { robot.Play(script); }
    // The cell must have a piece view, since the result is dereferenced unchecked.
    BlockView& ViewAt(std::string_view cell) const { return *view->FindBlockViewAt(At(cell)); }
    int GetTurnCount() const { return view->GetGame().GetTurnCount(); }

    TextTables tables;
    BoardContent content;
    World world;
    Ref<BoardView> view;
    double frameTime = 1.0 / 60;
    // The length is read anew each frame, so a test may change frameTime at any point.
    Robot robot{[this] { RunFrame(frameTime); }};
};
