#pragma once

#include "core/Neighbour.h"
#include "engine/base/Completion.h"
#include "engine/base/Math.h"

class PlayerState;

/// The fight's ring and its camera, as a `WrestlerModel` sees them.
class IFightScene {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    virtual void ShowTargetReticle(Vec3 /*worldPosition*/) {}
    /// Puts the player's model where his moves are filmed, and moves the camera in on him.
    virtual void IntoAbilityCamera(Transform& /*model*/, Completion arrived) { arrived.Done(); }
    virtual void OutAbilityCamera(const PlayerState*) {}
    virtual void ShowSpeedLine(bool /*show*/) {}
};
