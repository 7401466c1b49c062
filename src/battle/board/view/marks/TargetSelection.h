#pragma once

#include <functional>

#include "battle/board/rules/core/CellSet.h"
#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"

/// Has the player aim something at the `BoardView` beside it: a booster of a level, or a move of a fight. It darkens
/// what lies around the board, lights up what the finger would reach, and marks what has been picked. What a touch
/// picks is for the rules to say.
class TargetSelection : public Component {
public:
    struct Request {
        /// It hears `noCell` when the board gets another game.
        Callback<CellIndex> touched;
        /// A cell without reach cannot be touched. It is asked only while the owner of `touched` lives.
        std::function<CellSet(CellIndex)> getReach;
        Callback<> touchedBesideBoard = {};
        /// These are darkened meanwhile.
        CellSet ruledOut = {};
        /// It goes on after a touch, until `End`.
        bool takesSeveral = false;
    };

    void Describe(Fields& f) override;

    void Begin(Request wanted);
    void End();
    /// Outlines these cells and puts a tick on each.
    void ShowPicks(CellSet cells);
    /// It only draws a line around them, and needs no `Begin`.
    void Outline(CellSet cells);

private:
    void AskForCell();
    void OnChosen(CellIndex cell);

    Ref<SceneObject> pickLayer;
    TemplateRef<> tickTemplate;

    Request request;
    std::array<Ref<SceneObject>, cellIndexCount> ticks;
};
