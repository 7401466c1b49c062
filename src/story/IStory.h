#pragma once

#include "core/Neighbour.h"

/// How far the player is in the story.
class IStory {
public:
    static constexpr Presence presence = Presence::Sometimes;

    struct RemainingQuests {
        int main = 0;
        int side = 0;

        int GetTotal() const { return main + side; }
    };

    virtual int CountCompletedQuests() const { return 0; }
    virtual RemainingQuests CountRemainingQuests() const { return {}; }
};
