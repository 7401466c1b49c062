#pragma once

#include <map>
#include <string>
#include <vector>

#include "superstars/rules/IWrestlerOwner.h"

/// New trainers for some of a player's wrestlers. The trainers tab takes its prices from here, and the server checks,
/// charges and applies the same record.
struct TrainerChanges {
    /// A trainer who begins or ends to work for a trainee. One who only changes the slot does neither.
    struct Contract {
        WrestlerPtr trainee;
        WrestlerPtr trainer;
    };
    struct Price {
        std::string currencyId;
        int amount = 0;
    };

    const IWrestlerOwner& owner;
    /// For the form id of each trainee, that of the trainer in every slot; an empty id frees the slot.
    std::map<std::string, std::vector<std::string>> slotsByTrainee;

    /// Whether the player owns all who are named, each new trainer may train and has an open slot, and nobody would
    /// train himself or work in two slots. The other operations need this to hold.
    bool IsLegal() const;

    std::vector<Contract> GetBrokenContracts() const;
    std::vector<Contract> GetNewContracts() const;
    /// The sum for all broken contracts. The table must price them all in one currency.
    Price GetPrice() const;

    /// Returns the wrestlers whose records have changed.
    std::vector<WrestlerPtr> Apply() const;
};
