#pragma once

#include <optional>
#include <utility>

#include "core/Neighbour.h"
#include "core/util/PlayerType.h"

class SceneObject;

/// The HUD of a fight between wrestlers, as the shared tiles and popups see it.
class IFightHud {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Takes the next free place of the loot row, if there is one, and flies a gem there from `origin`.
    virtual void LaunchFXForLootIcon(SceneObject& /*origin*/, PlayerType /*owner*/) {}
    /// Plays the effect with which a loot icon takes in a gem.
    virtual void LaunchAddFX(SceneObject& /*icon*/) {}

    /// The present and the full health of that side's wrestler in the ring.
    virtual std::optional<std::pair<int, int>> GetActiveHealth(PlayerType) const { return {}; }
    virtual void OnCharacterInfoClosed() {}
};
