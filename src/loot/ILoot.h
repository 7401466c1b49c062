#pragma once

#include <memory>
#include <vector>

#include "core/Neighbour.h"
#include "engine/base/Completion.h"

class RewardEntry;

/// The gacha.
class ILoot {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    // Levels and fights hand their prizes over with these.

    /// Presents what the chests of a level have given, in the box of that gacha event.
    virtual void ShowOpenedChest(std::string_view /*gachaEventId*/, const std::vector<RewardEntry>&,
                                 Completion closed) {
        closed.Done();
    }
};
