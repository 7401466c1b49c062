/*
 * Finds which wrestlers are linked to each other and by what. Each row joins two groups under a
 * link id, whose beginning gives the category. Partners by era are found through the era that the
 * group belongs to, and those of other categories through the rows that name the group.
 * GetAllPartners joins the Era and Shatter lists, and IsSSHasLink and GetSSLinkList build on it,
 * whereas DoesWrestlerHaveLink looks at the rows directly.
 */
#include "superstars/tables/lineups/WrestlerLinksData.h"

#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"

TABLE(WrestlerLinksDataManager);

namespace {

using Partners = std::vector<WrestlerLinksDataManager::Partner>;

/// A partner is listed once, with the link of the last row that names the two.
void SetPartner(Partners& partners, const std::string& groupID, const std::string& linkID) {
    // A known partner keeps its place in the list and only its link changes.
    const auto known = std::ranges::find(partners, groupID, &Partners::value_type::groupID);
    if (known == partners.end()) {
        partners.push_back({groupID, linkID});
    } else {
        known->linkID = linkID;
    }
}

/// The last era among the memberships of the form on the group's poster.
std::string FindEraOnPoster(std::string_view groupID) {
    std::string era;
    const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(groupID);
    if (!poster) return era;
    for (const EraAndStableData* membership : poster->WrestlerToRecruit->Stables) {
        if (membership && membership->Category == Link_Category::Era) era = membership->ID;
    }
    return era;
}

}  // namespace

void WrestlerLinksData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    LinkID = QZUtils::LoadString(row, "Link", "");
    // The part before the first underscore names the category, so "Era_X" gives Era, while LinkID
    // keeps the whole text. An unknown category throws, since the row could not be sorted into any
    // list.
    const std::optional<SSLinkCategory> category = ParseEnum<SSLinkCategory>(Split(LinkID, '_').front());
    if (!category) throw FieldError(FieldError::Kind::BadText, "Link", LinkID);
    Category = *category;
    if (Category == SSLinkCategory::NoLink) return;
    SS1 = QZUtils::LoadString(row, "SS1", "");
    SS2 = QZUtils::LoadString(row, "SS2", "");
}

WrestlerLinksDataManager::WrestlerLinksDataManager() : DataManager("db_WrestlerLinks.json") {
    AddDependency(PosterDataManager::Instance());
}

bool WrestlerLinksDataManager::DoesWrestlerHaveLink(std::string_view groupID, std::string_view linkID) const {
    return Find([&](const WrestlerLinksData& row) { return row.LinkID == linkID && row.Names(groupID); });
}

std::string WrestlerLinksDataManager::FindEra(std::string_view groupID) const {
    // A group that no row names has no era here, even if it has a poster. The poster is asked only
    // when the group has rows but none of them is an Era row.
    const auto ownRows = FindAll([&](const WrestlerLinksData& row) { return row.Names(groupID); });
    if (ownRows.empty()) return "";
    const auto last =
        std::ranges::find(ownRows.rbegin(), ownRows.rend(), SSLinkCategory::Era, &WrestlerLinksData::Category);
    return last == ownRows.rend() ? FindEraOnPoster(groupID) : (*last)->LinkID;
}

Partners WrestlerLinksDataManager::GetSSListForCategory(std::string_view groupID, SSLinkCategory category) const {
    const bool wantsEra = category == SSLinkCategory::Era;
    const std::string era = wantsEra ? FindEra(groupID) : "";
    Partners partners;
    for (const WrestlerLinksData* row : GetDatabase()) {
        if (row->Category != category) continue;
        // An era takes in the first wrestler of each of its rows, whether or not the row names the
        // group. The group itself can therefore be in its own list.
        if (wantsEra && row->LinkID == era) SetPartner(partners, row->SS1, era);
        // The partner is whichever side is not the group: for A, a row of A and B gives B, and a
        // row of C and A gives C.
        if (!wantsEra && row->Names(groupID))
            SetPartner(partners, row->SS1 == groupID ? row->SS2 : row->SS1, row->LinkID);
    }
    return partners;
}

Partners WrestlerLinksDataManager::GetAllPartners(std::string_view groupID) const {
    Partners partners = GetSSListForCategory(groupID, SSLinkCategory::Era);
    // Partners are unique only within a category, so a wrestler linked in both ways is listed
    // twice, first with the era.
    std::ranges::move(GetSSListForCategory(groupID, SSLinkCategory::Shatter), std::back_inserter(partners));
    return partners;
}

bool WrestlerLinksDataManager::IsSSHasLink(std::string_view groupID, std::string_view linkID) const {
    // Because this goes through the partners, an era known from the poster counts too. If two
    // Shatter rows join the same pair, only the link of the later one is found.
    return std::ranges::count(GetAllPartners(groupID), linkID, &Partner::linkID) > 0;
}

std::vector<const EraAndStableData*> WrestlerLinksDataManager::GetSSLinkList(std::string_view groupID) const {
    std::vector<const EraAndStableData*> links;
    for (const Partner& partner : GetAllPartners(groupID)) {
        const EraAndStableData* link = EraAndStableDataManager::Instance().GetData(partner.linkID, AllowNull);
        // Many partners share one era, so each link is added once, in the order of its first
        // partner. Link ids without a row of their own are left out.
        if (link && std::ranges::find(links, link) == links.end()) links.push_back(link);
    }
    return links;
}
