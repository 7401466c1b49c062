/*
 * Finds the links between wrestlers and turns their table rows into items ready to show. The
 * searches walk the table of wrestler links and pass each link id to AddLinkToList, which alone
 * decides whether it enters the list. The order of discovery matters, because DefaultActiveLink
 * settles a tie by position.
 */
#include "superstars/rules/LinkBonuses.h"

#include "battle/board/tables/GemModifierData.h"
#include "battle/rules/tables/TriggerValue.h"
#include "core/time/ServerClock.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"

namespace {

void AddLinkToList(std::string_view linkID, std::vector<LinkBonusItem>& links) {
    const EraAndStableData* row = EraAndStableDataManager::Instance().GetData(linkID, AllowNull);
    // A link can be reached through several rows or from both partners, so a listed id is not
    // added again and keeps its first position.
    if (!row || std::ranges::count(links, linkID, &LinkBonusItem::link_ID) > 0) return;
    LinkBonusItem link(*row);
    const DateTime now = QZUtils::ServerTimeUtc();
    // Both ends of the period are inclusive. The item's category is tested and not the row's,
    // because the constructor turns Undefined into TimedEvent, so those rows are bound to their
    // period as well.
    if (link.link_category == Link_Category::TimedEvent && (now < link.link_start || now > link.link_end)) return;
    links.push_back(std::move(link));
}

/// Adds the links of the rows that name `first` and then `second`, and returns whether there is one.
bool AddPairLinks(std::string_view first, std::string_view second, std::vector<LinkBonusItem>& links) {
    const auto rows = WrestlerLinksDataManager::Instance().FindAll(
        [&](const WrestlerLinksData& row) { return row.SS1 == first && row.SS2 == second; });
    for (const WrestlerLinksData* row : rows) AddLinkToList(row->LinkID, links);
    // The rows count here and not what was added, so a pair whose link is already listed or not
    // running still ends the search for open links.
    return !rows.empty();
}

void AddOpenLinks(std::string_view first, std::string_view second, std::vector<LinkBonusItem>& links) {
    const WrestlerLinksDataManager& table = WrestlerLinksDataManager::Instance();
    for (const WrestlerLinksData* own : table.GetDatabase()) {
        const auto isShared = [&](const WrestlerLinksData& other) {
            return other.LinkID == own->LinkID && other.IsOpenLinkOf(second);
        };
        // An open link needs both wrestlers: one row of the link must be open to the first, and a
        // row with the same link id must be open to the second.
        if (own->IsOpenLinkOf(first) && table.Find(isShared)) AddLinkToList(own->LinkID, links);
    }
}

}  // namespace

LinkBonusItem::LinkBonusItem(const EraAndStableData& row)
    : link_ID(row.ID),
      link_name(row.Name),
      link_value1(ToBoxedValue(ParseValData(row.LinkResultValue1))),
      link_value2(ToBoxedValue(ParseValData(row.LinkResultValue2))),
      link_logo(row.LogoTexture),
      link_category(row.Category == Link_Category::Undefined ? Link_Category::TimedEvent : row.Category),
      link_start(row.StartTime),
      link_end(row.EndTime) {
    // The name and the second value come from members that the initialiser list has already set.
    // The first value goes in as the table's own text, the second as the text of its parsed value.
    link_description = ReplaceAll(row.Description, "<GroupName>", link_name);
    link_description = ReplaceAll(link_description, "<Val1>", row.LinkResultValue1);
    link_description = ReplaceAll(link_description, "<Val2>", GemModifierData::ConvertToString(link_value2));
}

std::vector<LinkBonusItem> LinkBonuses::MatchWrestlerLinks(std::span<const WrestlerPtr> team) {
    // In a team of A, an empty slot and B, this span holds only A. B is still matched against A,
    // but A is not matched against B.
    const std::span partners(team.begin(), std::ranges::find(team, nullptr));
    std::vector<LinkBonusItem> links;
    for (const WrestlerPtr& wrestler : team) {
        if (!wrestler) continue;
        // A wrestler who has found a partner of a pair looks for no more open links.
        bool isPaired = false;
        for (const WrestlerPtr& partner : partners) {
            if (partner == wrestler) continue;
            // The pair rows are read for each partner, even after one was found. Open links
            // already added for an earlier partner stay, so the order of the team affects the
            // result.
            isPaired |= AddPairLinks(wrestler->Form->SSGroupID, partner->Form->SSGroupID, links);
            if (!isPaired) AddOpenLinks(wrestler->Form->SSGroupID, partner->Form->SSGroupID, links);
        }
    }
    return links;
}

std::vector<LinkBonusItem> LinkBonuses::GetWrestlerLinks(const WrestlerItem& wrestler) {
    std::vector<LinkBonusItem> links;
    for (const WrestlerLinksData* row : WrestlerLinksDataManager::Instance().GetDatabase()) {
        if (row->Names(wrestler.Form->SSGroupID)) AddLinkToList(row->LinkID, links);
    }
    return links;
}

std::optional<LinkBonusItem> LinkBonuses::DefaultActiveLink(std::span<const LinkBonusItem> links) {
    if (links.empty()) return std::nullopt;
    // The lowest enum value is the foremost category, and among equals the earliest in the list
    // wins.
    return *std::ranges::min_element(links, {}, &LinkBonusItem::link_category);
}
