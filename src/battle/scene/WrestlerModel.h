#pragma once

#include "core/util/PlayerType.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class Animator;
class Figure;
class PlayerState;

/// What a figure is to a fight: the combatant whom he stands for, his place among his teammates, and the wind-up of
/// his moves. It stands beside a `Figure` and its `Animator`, and holds no rules.
class WrestlerModel : public Component {
public:
    // A move's damage is shown as so many hits, so many seconds apart.
    static constexpr int abilityHitCount = 1;
    static constexpr float abilityHitInterval = 0.1f;

    PlayerType Type = PlayerType::User;
    PlayerState* Player = nullptr;
    /// The combatant's index in his team.
    int PlayerIndex = 0;
    /// The fight sets this when it has played his defeat.
    bool IsInDead = false;

    /// How far from his team's spawn point a wrestler stands, in metres. Teammates line up in a loose zigzag. An actor
    /// of a story has a `slot` from 0 to 4 instead; for all others it is negative.
    static Vec3 GetPlacement(int playerIndex, int teammateCount, int slot);

    void Describe(Fields& f) override;

    /// Moves him from the spawn point to his place.
    void Init(int playerIndex, int teammateCount, int slot = -1);

    Animator& GetAnimator() const;
    // These three are new objects whenever the figure gets another model.
    SceneObject& GetHead() const;
    SceneObject& GetPelvis() const;
    SceneObject& GetRightHand() const;

    /// Waits in real time, so that a slow motion does not hold it up.
    Routine TimedAnimTrigger(float seconds, std::string trigger);
    void SetTargetReticle();
    void HideCharacterObjects(bool hide);

    /// Plays the wind-up of a move. It ends when a clip's event says that the move has fired, or after `forceTimer`.
    Routine PlayAbilitySequence();
    // Clips call these two by their events.
    void SetIsFired() { isFired = true; }
    Routine ExitCamCo();

private:
    Figure& GetFigure() const;

    float unitsPerMetre = 160;
    float forceTimer = 3.5f;
    std::string abilityTrigger = "Ability_Trigger";
    std::string attackTrigger = "Attack";

    bool isFired = false;
};
