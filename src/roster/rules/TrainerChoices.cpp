/*
 * Keeps the trainers that the player tries out apart from those already set on the trainee, and
 * works out what either selection gives. An entry of `chosen` is null unless its slot awaits
 * confirmation, and the getters then fall back on the trainee's own record. The change lists are
 * built from copies of the trainer IDs, so asking for them alters neither the choices nor the
 * wrestlers.
 */
#include "roster/rules/TrainerChoices.h"

#include <algorithm>

#include "core/params/MiscParams.h"
#include "superstars/rules/TrainerBuffs.h"
#include "superstars/rules/WrestlerItem.h"

// A negative parameter counts as no slots, because as a vector's size it would turn into a huge
// number.
TrainerChoices::TrainerChoices(WrestlerPtr trainee)
    : trainee(std::move(trainee)), chosen(std::max(MiscParams::TrainerSlotsMax(), 0)) {}

std::vector<BuffData> TrainerChoices::GetBuffsForTrainers(std::span<const WrestlerPtr> trainers) {
    std::vector<BuffData> buffs;
    for (const WrestlerPtr& trainer : trainers) {
        if (trainer)
            std::ranges::move(TrainerBuffs::GetActiveBuffsAsTrainer(*trainer, true), std::back_inserter(buffs));
    }
    return TrainerBuffs::GetFilteredBuff(std::move(buffs), TrainerType::User);
}

TrainerChoices::State TrainerChoices::GetState(int slot) const {
    // The lock is tested first, so a locked slot is Locked even if it has a trainer.
    if (MiscParams::IsTrainerSlotLocked(slot, trainee->Owner().GetRankLevel())) return State::Locked;
    return GetSelectedTrainer(slot) ? State::Filled : State::Empty;
}

WrestlerPtr TrainerChoices::GetSelectedTrainer(int slot) const {
    if (IsUnconfirmed(slot)) return chosen[slot];
    const WrestlerPtr set = trainee->GetTrainerWrestlerAt(slot);
    // If A is set in slot 0 and chosen for slot 2, slot 0 gives null and slot 2 gives A.
    return std::ranges::count(chosen, set) > 0 ? nullptr : set;
}

bool TrainerChoices::AnyUnconfirmed() const {
    return std::ranges::count(chosen, nullptr) < std::ssize(chosen);
}

void TrainerChoices::Choose(int slot, const WrestlerPtr& trainer) {
    std::ranges::replace(chosen, WrestlerPtr(trainer), nullptr);
    chosen.at(slot) = trainer;
    // Choosing the trainer who is already set there leaves nothing to confirm.
    DropConfirmed();
}

void TrainerChoices::DropConfirmed() {
    for (int slot = 0; slot < GetSlotCount(); ++slot) {
        if (chosen[slot] == trainee->GetTrainerWrestlerAt(slot)) chosen[slot] = nullptr;
    }
}

TrainerChanges TrainerChoices::GetChangesToSet(int slot) const {
    // The slot must have an unconfirmed choice.
    const WrestlerItem& trainer = *chosen.at(slot);
    TrainerChanges changes{trainee->Owner(), {{trainee->Form->ID, trainee->GetTrainerIDs()}}};
    if (const WrestlerPtr former = trainer.GetTrainee()) {
        std::vector<std::string>& ids = changes.slotsByTrainee[former->Form->ID];
        ids = former->GetTrainerIDs();
        std::ranges::replace(ids, trainer.Form->ID, std::string());
    }
    // This follows the removal above because the former trainee may be this same one: moving A
    // from slot 0 to 2 turns {A, "", ""} into {"", "", ""} and then {"", "", A}.
    changes.slotsByTrainee[trainee->Form->ID][slot] = trainer.Form->ID;
    return changes;
}

TrainerChanges TrainerChoices::GetChangesToUnset(int slot) const {
    std::vector<std::string> ids = trainee->GetTrainerIDs();
    // The ID is emptied, not erased, so that the later slots keep their places.
    ids.at(slot).clear();
    return {trainee->Owner(), {{trainee->Form->ID, ids}}};
}

std::vector<BuffData> TrainerChoices::GetSetBuffs() const {
    std::vector<WrestlerPtr> trainers;
    // Empty slots add null, which GetBuffsForTrainers skips.
    for (int slot = 0; slot < GetSlotCount(); ++slot) trainers.push_back(trainee->GetTrainerWrestlerAt(slot));
    return GetBuffsForTrainers(trainers);
}

std::vector<BuffData> TrainerChoices::GetSelectedBuffs() const {
    std::vector<WrestlerPtr> trainers;
    for (int slot = 0; slot < GetSlotCount(); ++slot) trainers.push_back(GetSelectedTrainer(slot));
    return GetBuffsForTrainers(trainers);
}

TrainerChoices::GemFigures TrainerChoices::GetGemFigures(BuffSpan buffs) const {
    GemFigures figures;
    for (size_t index = 0; index < statColors.size(); ++index) {
        const GemType color = statColors[index];
        const auto stat = static_cast<float>(trainee->GetStatForGemType(color));
        figures[index] = GetBoostPreviewEffectR15(BuffEffectType::GemDamage, buffs, stat, {.gem = color});
    }
    return figures;
}
