#pragma once

#include "frontend/sidebar/tables/SidebarLinkData.h"

// What the table of sidebar links comes to for this player now, with the offers, events and adverts that are running.
namespace SidebarLinks {

/// Returns the rows to show there now, oldest first; adverts stand together at one end, and a query for offers goes by
/// their priority. It is empty during the first-time flow. A video that is not ready is asked for on the way.
std::vector<const SidebarLinkData*> GetActiveLinks(SidebarLinkLocation location, SidebarLinkType type);

/// A link to an offer that draws the player by itself is active with that offer, and any other by its schedules.
bool IsActive(const SidebarLinkData& link);
/// The places of an advert's link are those in which its placement can still reward.
bool SupportsLocation(const SidebarLinkData& link, SidebarLinkLocation location);
/// Returns the advert placement of a video that is shown from there.
std::string_view GetAdvertPlacementType(SidebarLinkLocation location);

}  // namespace SidebarLinks
