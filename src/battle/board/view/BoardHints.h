#pragma once

#include "engine/scene/Component.h"

class BoardView;
struct BoardChange;

/// Shows the player what can be done: groups wear the sign of the power gem that they would make, power gems that
/// touch shine, as does the piece that is next in a goal's order, and after some idle seconds the pieces of one move
/// hop.
class BoardHints : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    void ResetHintDelay() { idleSeconds = 0; }
    void ShowHintNow();

private:
    void OnGameChanged();
    void UpdateMatchedGemIcons();
    void ShowDuePieces();

    float hintInterval = 5;

    Ref<BoardView> view;
    float idleSeconds = 0;
    unsigned shownRevision = 0;
};
