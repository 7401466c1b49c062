#pragma once

#include <span>

#include "roster/LineupHost.h"
#include "ui/framework/screens/UIScreen.h"

class Button;
class FaceOff;
class LineupRow;
class OpponentCarousel;

/// The base of the screens on which the player chooses whom his team attacks. It shows both sides. A subclass knows who
/// they are, and starts the fight.
class AttackPrepScreen : public UIScreen, public LineupHost {
public:
    void Describe(Fields& f) override;
    void OnFocus() override;
    void Back() override;

    bool BeginTransition() override { return !std::exchange(isInTransition, true); }

protected:
    /// Those of the line-up who would fight, the captain first.
    virtual std::vector<WrestlerPtr> GetFighters() const = 0;
    virtual void ShowTeams();
    virtual void ShowButtons() = 0;
    /// Makes the fighters and these opponents the teams of the pending battle.
    void StageTeams(std::span<const WrestlerPtr> opponents) const;

    Ref<FaceOff> faceOff;
    Ref<OpponentCarousel> carousel;
    Ref<LineupRow> playerRow;
    Ref<Button> matchButton;

    /// The screen is on its way to another one or to the fight, and ignores taps.
    bool isInTransition = false;
};
