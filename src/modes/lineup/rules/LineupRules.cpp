/*
 * Decides who may stand in which slot, and uses that to trim a given team, fill an empty one or
 * judge one that is about to start. IsAvailable looks at the wrestler and the kind of match, and
 * Admits adds the slot and its requirement. Evaluate and AutoFill place wrestlers through Admits,
 * while Check combines IsAvailable with the quest's own test of the whole team. Nothing is stored
 * between calls, and teams are passed and returned by value.
 */
#include "modes/lineup/rules/LineupRules.h"

#include <algorithm>

#include "modes/lineup/rules/BestWrestlers.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

// Compares groups and not pointers, so two different items of one group count as the same
// wrestler. Empty places are passed over.
bool HasGroupOf(std::span<const WrestlerPtr> team, const WrestlerItem& wrestler) {
    return std::ranges::any_of(
        team, [&](const WrestlerPtr& member) { return member && member->Form->SSGroupID == wrestler.Form->SSGroupID; });
}

}  // namespace

LineupRules LineupRules::Of(const QuestData& quest) {
    // The rules keep a pointer to the quest, so it has to outlive them.
    return {.mode = quest.League && quest.League->IsFightCard ? MatchMode::FC : MatchMode::PVE,
            .teamSize = std::min(quest.PlayerTeamSize, QuestData::MAX_WRESTLER_PER_TEAM),
            .quest = &quest};
}

bool LineupRules::HasRequirements() const {
    return quest && !quest->QuestRequirements.empty() && mode != MatchMode::PVP && mode != MatchMode::FF;
}

std::string LineupRules::GetRequirement(int slot) const {
    // A slot beyond the end of the list asks for nothing: with two requirements, slot 2 gets the
    // empty text.
    return HasRequirements() && slot < std::ssize(quest->QuestRequirements) ? quest->QuestRequirements[slot] : "";
}

bool LineupRules::IsAvailable(const WrestlerItem& wrestler) const {
    if (entrants && !HasGroupOf(*entrants, wrestler)) return false;
    // Works both ways: a feud takes only those marked for it, and the other modes refuse them.
    if (wrestler.InFactionFeud != (mode == MatchMode::FF)) return false;
    // Nobody can be healed during a fight card or a feud, so whoever is down is out.
    if (mode == MatchMode::FC || mode == MatchMode::FF) return !wrestler.isDefeatedFF();
    return !wrestler.InFightCard;
}

bool LineupRules::Admits(const WrestlerItem& wrestler, int slot) const {
    return slot < teamSize && IsAvailable(wrestler) && CanHeFightThisMatch(wrestler, GetRequirement(slot));
}

LineupRules::Team LineupRules::Evaluate(Team team, const IWrestlerOwner& owner, const WrestlerPtr& favourite) const {
    Team kept;
    const auto keep = [&](const WrestlerPtr& wrestler, int slot) {
        // Slots are filled in ascending order, so of two members of one group the one in the lower
        // slot stays. Admits also drops whoever stands beyond teamSize.
        if (wrestler && Admits(*wrestler, slot) && !HasGroupOf(kept, *wrestler)) kept[slot] = wrestler;
    };
    for (int slot = 0; slot < std::ssize(team); ++slot) {
        // A feud is fought with copies, which are not in the roster.
        const bool needsOwned = team[slot] && mode != MatchMode::FF;
        keep(needsOwned ? owner.FindWrestlerOfGroup(team[slot]->Form->SSGroupID) : team[slot], slot);
    }
    // The favourite passes through the same test, so he does not take the lead if he already
    // stands in another slot.
    if (!kept[0] && mode != MatchMode::PVP && !HasRequirements()) keep(favourite, 0);
    return kept;
}

LineupRules::Team LineupRules::AutoFill(std::span<const WrestlerPtr> roster,
                                        std::span<const WrestlerPtr> opponents) const {
    const std::vector<WrestlerPtr> candidates = BestWrestlers::Sort(roster, opponents);
    // The place that the fewest fit is filled first, before another takes the only one.
    std::vector<std::pair<int64_t, int>> places;
    for (int slot = 0; slot < teamSize; ++slot) {
        const auto fits = [&](const WrestlerPtr& candidate) { return Admits(*candidate, slot); };
        places.emplace_back(std::ranges::count_if(candidates, fits), slot);
    }
    // Pairs sort by count and then by slot. If slot 0 fits five wrestlers and slot 1 only one,
    // slot 1 chooses first. The counts are taken once, before anybody is placed.
    std::ranges::sort(places);
    Team team;
    for (const auto& [count, slot] : places) {
        const auto best = std::ranges::find_if(candidates, [&](const WrestlerPtr& candidate) {
            return Admits(*candidate, slot) && !HasGroupOf(team, *candidate);
        });
        if (best != candidates.end()) team[slot] = *best;
    }
    return team;
}

LineupRules::Team LineupRules::CloseRanks(Team team, const WrestlerPtr& favourite) {
    std::ranges::stable_partition(team, [](const WrestlerPtr& member) { return member != nullptr; });
    // The first place is still empty only if the whole team was, as the members have just moved to
    // the front in their old order.
    if (!team[0]) team[0] = favourite;
    return team;
}

LineupRules::Fault LineupRules::Check(std::span<const WrestlerPtr> team) const {
    std::vector<WrestlerPtr> members;
    for (const WrestlerPtr& wrestler : team) {
        if (!wrestler) continue;
        if (HasGroupOf(members, *wrestler)) return Fault::Twice;
        members.push_back(wrestler);
    }
    // The first fault found is the one reported, so a team with an injured and an unavailable
    // wrestler gets Injured.
    if (members.empty()) return Fault::Empty;
    if (std::ssize(members) > teamSize) return Fault::TooMany;
    if (HasRequirements() && !quest->CanFightThisMatch(members)) return Fault::RequirementUnmet;
    if (std::ranges::any_of(members, &WrestlerItem::IsInjured)) return Fault::Injured;
    const bool areAvailable =
        std::ranges::all_of(members, [this](const WrestlerPtr& one) { return IsAvailable(*one); });
    return areAvailable ? Fault::None : Fault::Unavailable;
}
