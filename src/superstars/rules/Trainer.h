#pragma once

#include <string>

#include "superstars/rules/IWrestlerOwner.h"

class WrestlerData;

/// A wrestler in another's trainer slot. A player's trainer follows the living wrestler in the roster through levels
/// and promotions; an opponent's is only an id and a talent.
struct Trainer {
    /// The id of a form, or that of a group, which stands for its lowest form.
    std::string WrestlerID;
    /// This counts only without an owner.
    int Talent = 0;
    const IWrestlerOwner* owner = nullptr;

    /// This is empty for an unknown id.
    std::string groupID() const;
    /// The trainer's present form. It is null for an unknown id and for a wrestler whom the owner no longer has.
    const WrestlerData* form() const;
    /// The owner's wrestler, or a new one for an opponent's trainer. It is null whenever `form` is.
    WrestlerPtr wrestler() const;
    std::string wrestlerID() const;
    int talent() const;

    bool operator==(const Trainer& other) const {
        return wrestlerID() == other.wrestlerID() && talent() == other.talent();
    }
};
