/*
 * Ranks a roster by a worth that multiplies talent, the share of health left and a class factor
 * averaged over the opponents.
 */
#include "modes/lineup/rules/BestWrestlers.h"

#include <algorithm>

#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/RPSData.h"

namespace {

float GetWorth(const WrestlerItem& wrestler, std::span<const WrestlerPtr> opponents) {
    int balance = 0;
    for (const WrestlerPtr& opponent : opponents) {
        balance += RPS::IsStrongAgainst(*wrestler.Form, *opponent->Form);
        balance -= RPS::IsStrongAgainst(*opponent->Form, *wrestler.Form);
    }
    // With one of two opponents beaten and the other neutral, the advantage is 0.5 and the class
    // factor 1.1, so a talent of 1000 at half health is worth 550. Without opponents the divisor
    // is 1 and the advantage 0.
    const float advantage = static_cast<float>(balance) / static_cast<float>(std::max<size_t>(opponents.size(), 1));
    const float health = static_cast<float>(wrestler.GetCurrentHP()) / static_cast<float>(std::max(wrestler.HP(), 1));
    return static_cast<float>(wrestler.Talent()) * health * (1 + BestWrestlers::classWeight * advantage);
}

}  // namespace

std::vector<WrestlerPtr> BestWrestlers::Sort(std::span<const WrestlerPtr> roster,
                                             std::span<const WrestlerPtr> opponents) {
    std::vector<WrestlerPtr> sorted(roster.begin(), roster.end());
    // The pair compares fitness before worth, so no worth lifts an injured wrestler above a fit
    // one. Equals keep their roster order.
    std::ranges::stable_sort(sorted, std::greater(), [opponents](const WrestlerPtr& wrestler) {
        return std::pair(!wrestler->IsInjured(), GetWorth(*wrestler, opponents));
    });
    return sorted;
}
