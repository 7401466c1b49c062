/*
 * Reads the rows of db_SidebarLinks.json and answers what a query needs to know of a link: whether
 * it names a place, since when and until when its schedules are open, and whether a wrestler meets
 * its conditions. The row's text is taken apart while the row is populated, so the queries work on
 * parsed values. Conditions are stored under the location key they had in the row and are found
 * again by the name of the enum value.
 */
#include "frontend/sidebar/tables/SidebarLinkData.h"

#include "core/json/FieldReaders.h"
#include "core/json/TextValues.h"
#include "core/tables/RowReferences.h"
#include "core/tables/Tables.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"

TABLE(SidebarLinkDataManager);

namespace {

// Tries the values from 0 up to `All`, ignoring case, so `All` has to stay the last value of such
// an enum and the values have to be consecutive. A missing or unknown name gives `None`.
template <class Enum>
Enum ReadName(const JsonObject& row, std::string_view key) {
    const std::string name = QZUtils::LoadString(row, key, "");
    for (int i = 0; i <= static_cast<int>(Enum::All); ++i) {
        if (EqualsIgnoringCase(name, GetEnumName(static_cast<Enum>(i)))) return static_cast<Enum>(i);
    }
    return Enum::None;
}

void ReadLocations(std::string_view names, std::vector<SidebarLinkLocation>& into) {
    for (const std::string& name : SplitTrimmed(names, ',')) {
        if (const auto location = ParseEnum<SidebarLinkLocation>(name)) into.push_back(*location);
    }
}

// Cuts off the query or fragment first, so "dat.action.offer/gold?from=map" gives "gold". Any
// other action, or one with nothing after it, gives an empty id.
std::string FindOfferId(std::string_view linkUri) {
    const std::vector<std::string> parts = Split(linkUri.substr(0, linkUri.find_first_of("?#")), '/');
    return parts.size() > 1 && EqualsIgnoringCase(parts[0], "dat.action.offer") ? parts[1] : "";
}

/// Reads "100-500", or "3" for that value alone.
MinMaxVal ReadBounds(std::string_view text) {
    // The hyphen separates the two bounds, so a negative bound cannot be written. A single number
    // serves as both ends.
    const std::vector<std::string> parts = SplitTrimmed(text, '-');
    const auto low = QZUtils::TryParseInvariant<int>(parts[0]);
    const auto high = parts.size() > 1 ? QZUtils::TryParseInvariant<int>(parts[1]) : low;
    if (!low || !high) Throw("{} is no range of numbers", text);
    return {*low, *high};
}

template <class Table>
std::vector<std::string> ReadIds(const LoadableData& referrer, std::string_view text) {
    std::vector<std::string> ids = SplitTrimmed(text, '|');
    // An id without a row in the table is dropped here, so the caller may get fewer ids than the
    // text names, or none.
    std::erase_if(ids, [&](const std::string& id) { return id.empty() || !FindReferencedRow<Table>(referrer, id); });
    return ids;
}

bool Contains(const std::vector<std::string>& ids, const EraAndStableData* row) {
    return row && std::ranges::count(ids, row->ID) > 0;
}

// An unknown kind returns true, so that it keeps no wrestler out. Class, rarity and tier are one
// row each, while an era is sought among all links of the wrestler's group, of which one match is
// enough.
bool IsMember(const WrestlerData& form, std::string_view kind, const std::vector<std::string>& ids) {
    if (kind == "Class") return Contains(ids, form.GetClassData());
    if (kind == "Rarity") return Contains(ids, form.GetRarityData());
    if (kind == "Tier") return Contains(ids, form.GetTierData());
    if (kind != "Era") return true;
    return std::ranges::any_of(WrestlerLinksDataManager::Instance().GetSSLinkList(form.SSGroupID),
                               [&](const EraAndStableData* link) { return Contains(ids, link); });
}

bool IsWithin(const std::optional<MinMaxVal>& bounds, int value) {
    return !bounds || (value >= bounds->min && value <= bounds->max);
}

}  // namespace

void SidebarLinkData::Populate(const JsonObject& row) {
    using namespace QZUtils;
    ID = LoadString(row, "ID", "");
    Type = ReadName<SidebarLinkType>(row, "Type");
    Subtype = ReadName<SidebarLinkSubtype>(row, "Subtype");
    const std::string icon = LoadString(row, "IconTexture", "");
    // The folder is added only to a real name, so that a row without an icon keeps an empty path.
    IconTexture = icon.empty() ? "" : "UI/SidebarLinks/" + icon;
    LinkUri = LoadString(row, "LinkUri", "");
    // This reads the member set just above, so the order matters.
    OfferId = FindOfferId(LinkUri);
    Text = LoadString(row, "Text", "");
    ShowTimer = LoadBool(row, "ShowTimer", false);
    Duration = std::max(LoadInt(row, "Duration", 0), 0);
    Schedules = Schedule::LoadList(row, "Schedules");

    if (const auto cells = TryLoadList<std::string>(row, "Locations")) {
        // Without the column the default `All` stays. With it the default has to go first, or the
        // link would still match every place; if no name in the column is known, the link then
        // names no place at all.
        locations.clear();
        for (const std::string& cell : *cells) ReadLocations(cell, locations);
    }
    const JsonObject* byLocation = TryLoadDict(row, "Requirements");
    if (!byLocation) return;
    for (const auto& entry : *byLocation) {
        // An entry such as "Map": "Talent:100-500, GearLevel:3" becomes two conditions, both
        // stored under "Map".
        for (const std::string& condition : SplitTrimmed(LoadString(*byLocation, entry.key()), ','))
            ReadCondition(condition, requirements[std::string(entry.key())]);
    }
}

void SidebarLinkData::ReadCondition(std::string_view condition, Requirements& into) const {
    const std::vector<std::string> parts = SplitTrimmed(condition, ':');
    if (parts.size() < 2 || parts[0] == "Location") return;
    if (parts[0] == "SS_GROUP_ID") {
        // Group ids of several conditions add up.
        std::ranges::move(ReadIds<SSGroupDataManager>(*this, parts[1]), std::back_inserter(into.groupIds));
    } else if (parts[0] == "Talent") {
        into.talent = ReadBounds(parts[1]);
    } else if (parts[0] == "GearLevel") {
        into.gearLevel = ReadBounds(parts[1]);
    } else if (std::vector<std::string> ids = ReadIds<EraAndStableDataManager>(*this, parts[1]); !ids.empty()) {
        // An empty list is not stored, because under a known kind it would admit nobody. A second
        // condition of the same kind replaces the first.
        into.memberships[parts[0]] = std::move(ids);
    }
}

// `All` matches from either side: a link that names it fits every query, and a query for it fits
// every link that names at least one place.
bool SidebarLinkData::NamesLocation(SidebarLinkLocation location) const {
    return std::ranges::any_of(locations, [location](SidebarLinkLocation named) {
        return named == location || named == SidebarLinkLocation::All || location == SidebarLinkLocation::All;
    });
}

std::optional<DateTime> SidebarLinkData::GetActiveStart(DateTime time) const {
    std::optional<DateTime> earliest;
    for (const Schedule& schedule : Schedules) {
        // An open occurrence began no later than `time`, so `time` can stand in for a missing
        // earlier value. Asked at 12 with starts at 8 and 10, this gives 8 and stays at 8. With
        // nothing open the result is empty.
        if (const auto open = schedule.FindOccurrence(time)) earliest = std::min(open->start, earliest.value_or(time));
    }
    return earliest;
}

std::optional<DateTime> SidebarLinkData::GetActiveEnd(DateTime time) const {
    std::optional<DateTime> latest;
    for (const Schedule& schedule : Schedules) {
        if (const auto open = schedule.FindOccurrence(time)) latest = std::max(open->end, latest.value_or(time));
    }
    return latest;
}

bool SidebarLinkData::FulfillsOfferRequirements(const WrestlerItem& wrestler, SidebarLinkLocation location) const {
    // Only conditions under exactly this name count; those under "All" are not consulted for
    // "Map". A place without conditions accepts every wrestler.
    const auto found = requirements.find(GetEnumName(location));
    if (found == requirements.end()) return true;
    const Requirements& needed = found->second;
    const WrestlerData& form = *wrestler.Form;
    const auto isMember = [&](const auto& membership) { return IsMember(form, membership.first, membership.second); };
    return (needed.groupIds.empty() || std::ranges::count(needed.groupIds, form.SSGroupID) > 0) &&
           std::ranges::all_of(needed.memberships, isMember) && IsWithin(needed.talent, wrestler.Talent()) &&
           IsWithin(needed.gearLevel, wrestler.GearLevel);
}

SidebarLinkDataManager::SidebarLinkDataManager() : DataManager("db_SidebarLinks.json") {
    // The ids in the requirements are looked up in these two tables while the rows are read, so
    // both have to be filled before; otherwise their ids would be dropped.
    AddDependency(SSGroupDataManager::Instance());
    AddDependency(EraAndStableDataManager::Instance());
}
