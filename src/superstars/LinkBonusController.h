#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "superstars/rules/LinkBonuses.h"

struct Boost;

/// The links of the two line-ups of the coming fight. The screens that change a line-up update it, and the boost
/// controller turns each side's active link into a buff. "p1" is the player's side and "p2" the opponent's.
class LinkBonusController : public Singleton<LinkBonusController> {
public:
    using ActiveLink = std::optional<LinkBonusItem>;

    std::vector<LinkBonusItem> p1_link_bonuses;
    std::vector<LinkBonusItem> p2_link_bonuses;
    ActiveLink p1_active_link;
    ActiveLink p2_active_link;
    /// Raised with both active links after the line-ups were matched.
    Event<const ActiveLink&, const ActiveLink&> onActiveLinkUpdate;

    /// The links stay as they are during a battle, and a quest of one against one has none.
    void UpdateLinkBonuses(std::span<const WrestlerPtr> p1_team, std::span<const WrestlerPtr> p2_team);

    /// A side's active link as a line in a list of boosts. A link without a logo has no such line.
    std::optional<Boost> GetLinkBoost(bool isOpponent) const;
};
