#pragma once

#include <string>
#include <vector>

#include "superstars/rules/IWrestlerOwner.h"

/// Some places of a fight card, or one line-up of a feud, and the boosts for the wrestlers who stand there.
struct SlotBucket {
    std::vector<std::string> BonusIDs;
    /// Nobody behind an empty place counts.
    std::vector<WrestlerPtr> places;

    bool CheckSlotIsFilled(const WrestlerItem& wrestler) const {
        for (const WrestlerPtr& place : places) {
            if (!place || place.get() == &wrestler) return place != nullptr;
        }
        return false;
    }
};
