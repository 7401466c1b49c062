#pragma once

#include <array>
#include <span>
#include <vector>

#include "battle/fight/rules/buffs/BuffMath.h"
#include "roster/rules/TrainerChanges.h"
#include "superstars/tables/WrestlerStat.h"

/// The trainer slots of one wrestler while the player tries trainers out. A slot has a set trainer, whom the server
/// knows, and shows a selected one, who differs from him until the player confirms the choice. Nothing here changes
/// a wrestler.
class TrainerChoices {
public:
    enum class State { Filled, Empty, Locked };

    /// What the gems of each colour deal and how much of their damage is warded off, in the order of `statColors`.
    using GemFigures = std::array<BoostPreview, statColors.size()>;

    explicit TrainerChoices(WrestlerPtr trainee);

    /// The buffs that these trainers give a player's wrestler.
    static std::vector<BuffData> GetBuffsForTrainers(std::span<const WrestlerPtr> trainers);

    const WrestlerPtr& GetTrainee() const { return trainee; }
    int GetSlotCount() const { return static_cast<int>(chosen.size()); }
    State GetState(int slot) const;
    /// A set trainer who has been chosen for another slot is shown only there.
    WrestlerPtr GetSelectedTrainer(int slot) const;
    bool IsUnconfirmed(int slot) const { return chosen.at(slot) != nullptr; }
    bool AnyUnconfirmed() const;

    /// Takes the trainer out of any other slot for which he was chosen.
    void Choose(int slot, const WrestlerPtr& trainer);
    /// Forgets the choices that the server's records have made true.
    void DropConfirmed();

    /// What confirms the slot's choice. It also takes the trainer from where he works now.
    TrainerChanges GetChangesToSet(int slot) const;
    TrainerChanges GetChangesToUnset(int slot) const;

    std::vector<BuffData> GetSetBuffs() const;
    std::vector<BuffData> GetSelectedBuffs() const;
    GemFigures GetGemFigures(BuffSpan buffs) const;

private:
    WrestlerPtr trainee;
    /// The unconfirmed choice of each slot, or null.
    std::vector<WrestlerPtr> chosen;
};
