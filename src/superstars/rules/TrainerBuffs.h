#pragma once

#include <optional>
#include <vector>

#include "battle/fight/rules/buffs/BuffData.h"

class WrestlerItem;
struct Trainer;

/// The buffs that trainers give. With `sort`, those that take the most talent come first; else they are in the order
/// of the trainers and of the table.
namespace TrainerBuffs {

/// The buffs that a trainer gives from one talent on, until the next band begins.
struct Band {
    int Talent = 0;
    std::vector<BuffData> Buffs;
};

std::vector<BuffData> GetActiveBuffsAsTrainer(std::string_view groupID, int talent, bool sort);
std::vector<BuffData> GetActiveBuffsAsTrainer(const WrestlerItem& trainer, bool sort);
std::vector<BuffData> GetActiveBuffsAsTrainer(const Trainer& trainer, bool sort);
std::vector<BuffData> GetActiveBuffForTrainers(std::span<const std::optional<Trainer>> trainers, bool sort);
/// The buffs that a wrestler gets from all trainers.
std::vector<BuffData> GetActiveBuff(const WrestlerItem& trainee, bool sort);
/// The buffs that count for a player's side, for the computer's, or for either.
std::vector<BuffData> GetFilteredBuff(std::vector<BuffData> buffs, TrainerType type);

/// What a wrestler would give as a trainer at each talent, lowest first.
std::vector<Band> GetTrainerBuffList(const WrestlerItem& trainer, TrainerType filter);

/// Whether the trainer's buffs are of any use to the trainee.
bool GetBuffEffectiveness(const WrestlerItem& trainer, const WrestlerItem& trainee);
/// Whether the buffs improve one of the wrestler's unlocked moves.
bool GetMoveBuffEffectiveness(const WrestlerItem& wrestler, BuffSpan buffs, bool checkLose);

}  // namespace TrainerBuffs
