#pragma once

#include <optional>
#include <span>

#include "battle/board/tables/BoxedValue.h"
#include "superstars/rules/IWrestlerOwner.h"
#include "superstars/tables/EraAndStableData.h"

/// A link as it is shown and applied: its row's values, and its description with those filled in.
struct LinkBonusItem {
    std::string link_ID;
    std::string link_name;
    BoxedValue link_value1;
    BoxedValue link_value2;
    std::string link_logo;
    std::string link_description;
    Link_Category link_category = Link_Category::TimedEvent;
    DateTime link_start = zeroDateTime;
    DateTime link_end = zeroDateTime;

    explicit LinkBonusItem(const EraAndStableData& row);
};

/// Finds the links of wrestlers. Each is listed once, and a timed one only while it runs.
namespace LinkBonuses {

/// The links that the wrestlers of a line-up share. Partners are only looked for up to the first empty slot.
std::vector<LinkBonusItem> MatchWrestlerLinks(std::span<const WrestlerPtr> team);
/// All links that a wrestler could share with somebody.
std::vector<LinkBonusItem> GetWrestlerLinks(const WrestlerItem& wrestler);
/// The one link that takes effect: the first of the foremost category.
std::optional<LinkBonusItem> DefaultActiveLink(std::span<const LinkBonusItem> links);

}  // namespace LinkBonuses
