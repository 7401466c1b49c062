#include "modes/lineup/rules/LineupAutoFill.h"

#include <algorithm>

#include "modes/lineup/rules/BestWrestlers.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// A place that asks for something, and who could stand there, the best first.
struct DemandingPlace {
    int slot;
    int demand;
    std::vector<WrestlerPtr> candidates;
};

/// The higher it is, the fewer wrestlers can be expected to fit.
int GetDemand(const FightCardSlotRequirement& requirement) {
    constexpr int demandOfOneWrestler = 4;
    return requirement.SuperStarID.empty() ? static_cast<int>(requirement.EraGroupIDs.size()) : demandOfOneWrestler;
}

bool IsFree(const WrestlerItem& wrestler) {
    return !wrestler.InFightCard && !wrestler.InFactionFeud;
}

bool Holds(const DemandingPlace& place, const WrestlerPtr& wrestler) {
    return std::ranges::count(place.candidates, wrestler) > 0;
}

/// Takes those who are the only choice for a place away from all others. Between two places that both have nobody else,
/// the more demanding one keeps him. Each removal may leave another place with an only choice.
void ReserveOnlyChoices(std::vector<DemandingPlace>& places) {
    for (bool hasChanged = true; hasChanged;) {
        hasChanged = false;
        for (DemandingPlace& place : places) {
            if (place.candidates.size() != 1) continue;
            const WrestlerPtr onlyChoice = place.candidates.front();
            for (DemandingPlace& other : places) {
                if (&other == &place || !Holds(other, onlyChoice)) continue;
                hasChanged = true;
                if (other.candidates.size() == 1 && place.demand < other.demand) {
                    place.candidates.clear();
                    break;
                }
                std::erase(other.candidates, onlyChoice);
            }
        }
    }
}

}  // namespace

LineupAutoFill::LineupAutoFill(const LineupSlots& slots, std::span<const WrestlerPtr> roster,
                               std::vector<WrestlerPtr> taken)
    : lineup(std::move(taken)) {
    lineup.resize(slots.GetCount());
    std::vector<WrestlerPtr> left = BestWrestlers::Sort(roster);
    std::erase_if(left, [this](const WrestlerPtr& wrestler) {
        return !IsFree(*wrestler) || std::ranges::count(lineup, wrestler) > 0;
    });
    std::vector<DemandingPlace> places;
    for (int slot = 0; slot < slots.GetCount(); ++slot) {
        const FightCardSlotRequirement requirement = slots.GetRequirement(slot);
        if (lineup[slot] || requirement.IsEmpty()) continue;
        DemandingPlace& place = places.emplace_back(DemandingPlace{slot, GetDemand(requirement), {}});
        for (const WrestlerPtr& wrestler : left) {
            if (!requirement.DoesWrestlerMeetRequirements(*wrestler)) continue;
            const bool isFit = !wrestler->IsInjured() && wrestler->GetCurrentHP() >= wrestler->HP();
            isFit ? place.candidates.push_back(wrestler) : void(hasInjuredWrestlers = true);
        }
    }
    std::ranges::stable_sort(places, std::greater(), &DemandingPlace::demand);

    ReserveOnlyChoices(places);
    for (DemandingPlace& place : places) {
        if (place.candidates.empty()) continue;
        const WrestlerPtr chosen = place.candidates.front();
        lineup[place.slot] = chosen;
        std::erase(left, chosen);
        place.candidates.clear();
        for (DemandingPlace& other : places) std::erase(other.candidates, chosen);
        ReserveOnlyChoices(places);
    }
    auto next = left.begin();
    for (int slot = 0; slot < slots.GetCount() && next != left.end(); ++slot) {
        if (!lineup[slot] && slots.GetRequirement(slot).IsEmpty()) lineup[slot] = *next++;
    }
}
