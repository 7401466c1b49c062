// The trainers of a wrestler, and the trainee of one who is a trainer.

#include "superstars/rules/WrestlerItem.h"
#include "core/params/MiscParams.h"

int WrestlerItem::GetTrainerCount() const {
    return static_cast<int>(std::ranges::count_if(Trainers, &std::optional<Trainer>::has_value));
}

// The range check runs before the slot is read, so callers may pass indices up to
// `TrainerSlotsMax` even while `Trainers` is empty. The pointer leads into the vector, so resizing
// or clearing `Trainers` can leave it dangling.
const Trainer* WrestlerItem::GetTrainerAt(int slot) const {
    return slot >= 0 && slot < std::ssize(Trainers) && Trainers[slot] ? &*Trainers[slot] : nullptr;
}

WrestlerPtr WrestlerItem::GetTrainerWrestlerAt(int slot) const {
    const Trainer* trainer = GetTrainerAt(slot);
    return trainer ? trainer->wrestler() : nullptr;
}

std::vector<std::string> WrestlerItem::GetTrainerIDs() const {
    std::vector<std::string> ids;
    for (int slot = 0; slot < MiscParams::TrainerSlotsMax(); ++slot) {
        const Trainer* trainer = GetTrainerAt(slot);
        ids.push_back(trainer ? trainer->wrestlerID() : "");
    }
    return ids;
}

int WrestlerItem::FindTrainerIndex(std::string_view wrestlerID) const {
    const auto found = std::ranges::find_if(Trainers, [&](const std::optional<Trainer>& trainer) {
        return trainer && trainer->wrestlerID() == wrestlerID;
    });
    return found == Trainers.end() ? -1 : static_cast<int>(found - Trainers.begin());
}

int WrestlerItem::GetUnlockedTrainerSlotCount() const {
    int count = 0;
    for (int slot = 0; slot < MiscParams::TrainerSlotsMax(); ++slot)
        count += !MiscParams::IsTrainerSlotLocked(slot, Owner().GetRankLevel());
    return count;
}

void WrestlerItem::ResetTrainerSlot() {
    Trainers.clear();
    // A negative maximum would turn into a huge unsigned size here, hence the floor of 0.
    Trainers.resize(std::max(MiscParams::TrainerSlotsMax(), 0));
}

void WrestlerItem::UpdateTrainerInfo(std::span<const std::optional<Trainer>> trainers) {
    // The vector grows but never shrinks, so slots past the end of a shorter list keep their
    // trainers.
    Trainers.resize(std::max(Trainers.size(), trainers.size()));
    for (int slot = 0; slot < std::ssize(trainers); ++slot) {
        const std::optional<Trainer>& trainer = trainers[slot];
        // A skipped entry leaves its slot as it was. A list of {none, B} applied to {A, C} gives
        // {A, B} if both slots are unlocked.
        if (!trainer || trainer->WrestlerID.empty() || MiscParams::IsTrainerSlotLocked(slot, Owner().GetRankLevel()))
            continue;
        Trainers[slot] = Trainer{trainer->WrestlerID, trainer->talent(), owner};
    }
}

// The search goes by group, so a trainee who has since changed form is still found under the older
// id.
WrestlerPtr WrestlerItem::GetTrainee() const {
    const WrestlerData* named = WrestlerDataManager::Instance().GetData(traineeID, AllowNull);
    return named ? Owner().FindWrestlerOfGroup(named->SSGroupID) : nullptr;
}

std::string WrestlerItem::TraineeID() const {
    const WrestlerPtr trainee = GetTrainee();
    // The stored id is the answer when the owner has no wrestler of that group.
    return trainee ? trainee->Form->ID : traineeID;
}
