/*
 * Checks, prices and carries out a planned set of trainer slots. IsLegal tests the plan against
 * all of the owner's wrestlers. The contract lists come from comparing the planned trainers with
 * the present ones; GetPrice sums the broken ones, and Apply writes both kinds into the wrestlers.
 * Because the lists are worked out anew on each call, they describe the plan just as long as it
 * has not been applied.
 */
#include "roster/rules/TrainerChanges.h"

#include <algorithm>
#include <set>

#include "core/params/MiscParams.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

using Ids = std::vector<std::string>;

WrestlerPtr FindOwned(const IWrestlerOwner& owner, std::string_view formId) {
    for (const WrestlerPtr& wrestler : owner.GetWrestlers()) {
        if (wrestler->Form->ID == formId) return wrestler;
    }
    return nullptr;
}

bool MayFillSlots(const IWrestlerOwner& owner, const WrestlerItem& trainee, const Ids& ids) {
    const Ids present = trainee.GetTrainerIDs();
    // The plan must name every slot, even those that stay the same.
    if (ids.size() != present.size()) return false;
    for (int slot = 0; slot < std::ssize(ids); ++slot) {
        // Emptied and unchanged slots skip the checks below, so a trainer may stay in a slot that
        // would be locked for a new one.
        if (ids[slot].empty() || ids[slot] == present[slot]) continue;
        const WrestlerPtr trainer = FindOwned(owner, ids[slot]);
        if (!trainer || !trainer->isTrainer() || trainer.get() == &trainee) return false;
        if (MiscParams::IsTrainerSlotLocked(slot, owner.GetRankLevel())) return false;
    }
    return true;
}

/// Adds a contract for each trainer of `ids` whom `except` does not name.
void AddContracts(std::vector<TrainerChanges::Contract>& contracts, const WrestlerPtr& trainee, const Ids& ids,
                  const Ids& except) {
    for (const std::string& id : ids) {
        // Ids are compared as a set, not slot by slot. Going from {A, B} to {B, C} breaks the
        // contract with A and makes one with C, while B just moves.
        if (!id.empty() && std::ranges::count(except, id) == 0)
            contracts.push_back({trainee, FindOwned(trainee->Owner(), id)});
    }
}

}  // namespace

bool TrainerChanges::IsLegal() const {
    for (const auto& [traineeId, ids] : slotsByTrainee) {
        const WrestlerPtr trainee = FindOwned(owner, traineeId);
        if (!trainee || !MayFillSlots(owner, *trainee, ids)) return false;
    }

    // Each wrestler's slots are read as they would be after the change. If A works for P and the
    // plan gives him to Q, the second insert fails unless the plan also takes him from P.
    std::set<std::string> working;
    for (const WrestlerPtr& wrestler : owner.GetWrestlers()) {
        const auto changed = slotsByTrainee.find(wrestler->Form->ID);
        const Ids ids = changed != slotsByTrainee.end() ? changed->second : wrestler->GetTrainerIDs();
        for (const std::string& id : ids) {
            if (!id.empty() && !working.insert(id).second) return false;
        }
    }
    return true;
}

std::vector<TrainerChanges::Contract> TrainerChanges::GetBrokenContracts() const {
    std::vector<Contract> broken;
    for (const auto& [traineeId, ids] : slotsByTrainee) {
        const WrestlerPtr trainee = FindOwned(owner, traineeId);
        AddContracts(broken, trainee, trainee->GetTrainerIDs(), ids);
    }
    return broken;
}

std::vector<TrainerChanges::Contract> TrainerChanges::GetNewContracts() const {
    std::vector<Contract> made;
    for (const auto& [traineeId, ids] : slotsByTrainee) {
        const WrestlerPtr trainee = FindOwned(owner, traineeId);
        AddContracts(made, trainee, ids, trainee->GetTrainerIDs());
    }
    return made;
}

TrainerChanges::Price TrainerChanges::GetPrice() const {
    // Without a broken contract the price stays at 0 in the soft currency.
    Price price{CurrencyIds::SoftCurrency};
    for (const Contract& contract : GetBrokenContracts()) {
        const WrestlerData& form = *contract.trainer->Form;
        if (form.ContractBreakCurrency) price.currencyId = form.ContractBreakCurrency->ID;
        price.amount += form.ContractBreakCost;
    }
    return price;
}

std::vector<WrestlerPtr> TrainerChanges::Apply() const {
    std::vector<WrestlerPtr> changed;
    const auto note = [&](const WrestlerPtr& wrestler) {
        if (std::ranges::count(changed, wrestler) == 0) changed.push_back(wrestler);
    };

    // Broken contracts go first. A trainer who moves from P to Q is in both lists, and the other
    // order would leave him without a trainee.
    for (const Contract& contract : GetBrokenContracts()) {
        contract.trainer->SetTraineeID({});
        note(contract.trainer);
    }
    for (const Contract& contract : GetNewContracts()) {
        contract.trainer->SetTraineeID(contract.trainee->Form->ID);
        note(contract.trainer);
    }
    // The slots are written last, since both contract lists above are drawn from the trainers that
    // the trainees still have.
    for (const auto& [traineeId, ids] : slotsByTrainee) {
        const WrestlerPtr trainee = FindOwned(owner, traineeId);
        // Resetting first means that a slot with an empty id needs no step of its own.
        trainee->ResetTrainerSlot();
        for (size_t slot = 0; slot < std::min(ids.size(), trainee->Trainers.size()); ++slot) {
            if (!ids[slot].empty()) trainee->Trainers[slot] = Trainer{.WrestlerID = ids[slot], .owner = &owner};
        }
        note(trainee);
    }
    return changed;
}
