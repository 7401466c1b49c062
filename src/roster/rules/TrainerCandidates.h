#pragma once

#include <string>
#include <vector>

#include "battle/fight/rules/buffs/BuffData.h"
#include "core/util/Strings.h"
#include "superstars/rules/IWrestlerOwner.h"

/// Where a candidate stands towards the trainee. The list of candidates is in this order.
enum class TrainerState {
    /// The slot shows him now.
    Current,
    Available,
    /// He trains somebody else.
    InTrain,
    /// The player does not own him, but a loot machine gives him.
    Loot,
    /// He is free, but none of his buffs is of use to the trainee.
    NoEffect,
    SetInAnotherSlot,
};

/// The kinds of buff by which the list is filtered.
enum class TrainerFilter {
    All,
    Move_Generate,
    Move_Destroy,
    Move_Damage,
    Move_Charge,
    Gem_Modifier,
    Gem_Defense,
    Gem_Damage
};

/// One candidate for a trainer slot.
struct TrainerTileData {
    WrestlerPtr wrestler;
    TrainerState state = TrainerState::Available;
    /// The wrestler whom he trains, or would train as the slot's present choice.
    WrestlerPtr trainee = {};
    /// The loot machine that gives him, in the state `Loot`.
    std::string lootId = {};
    std::vector<BuffData> buffs = {};
};

/// Lists who could fill a trainer slot.
struct TrainerCandidates {
    WrestlerPtr trainee;
    /// The slot's present choice, who passes any filter. It may be null.
    WrestlerPtr current = {};
    TrainerFilter filter = TrainerFilter::All;
    /// Within a state the highest talent comes first, unless this is set.
    bool isReversed = false;
    /// For each group that can be won now, the id of its loot machine.
    StringMap<std::string> lootByGroup = {};

    static bool Passes(const BuffData& buff, TrainerFilter filter);

    std::vector<TrainerTileData> List() const;
};
