#pragma once

#include <map>

#include "core/params/MinMaxVal.h"
#include "core/tables/DataManager.h"
#include "core/time/Schedule.h"
#include "core/util/NamedEnum.h"

class WrestlerItem;

// `NonOffer` and `All` only select rows in a query. `RBE` is a live event.
NAMED_ENUM(SidebarLinkType, None, AdsTheater, RewardedVideo, Offer, CashContract, WinStreak, NonOffer, RBE, All);
// It tells which live events an `RBE` link stands for.
NAMED_ENUM(SidebarLinkSubtype, None, Faction, Individual, All);
// `Home2` is the column of live events on the home screen.
NAMED_ENUM(SidebarLinkLocation, Home, Home2, Map, Superstar, All);

/// One button of the sidebars: what it shows, where and when it appears, and where it leads.
class SidebarLinkData : public LoadableData {
public:
    SidebarLinkType Type = SidebarLinkType::None;
    SidebarLinkSubtype Subtype = SidebarLinkSubtype::None;
    std::string IconTexture;
    /// The link without its scheme.
    std::string LinkUri;
    /// It is empty unless the link leads to an offer.
    std::string OfferId;
    /// A text key.
    std::string Text;
    bool ShowTimer = false;
    /// After so many seconds its button gives its place to one that waits; 0 for the usual time.
    int Duration = 0;
    std::vector<Schedule> Schedules;

    void Populate(const JsonObject& row) override;

    std::string GetUri() const { return "grindle://" + LinkUri; }
    bool IsAdvert() const { return Type == SidebarLinkType::AdsTheater || Type == SidebarLinkType::RewardedVideo; }
    /// Returns whether the column "Locations" allows the place.
    bool NamesLocation(SidebarLinkLocation location) const;
    /// These give the earliest start and the latest end of the schedules that are open at that time.
    std::optional<DateTime> GetActiveStart(DateTime time) const;
    std::optional<DateTime> GetActiveEnd(DateTime time) const;
    bool FulfillsOfferRequirements(const WrestlerItem& wrestler, SidebarLinkLocation location) const;

private:
    /// What a wrestler must be for the link to show beside him.
    struct Requirements {
        std::vector<std::string> groupIds;
        /// Under "Era", "Class", "Rarity" and "Tier" stand the ids of which he needs one.
        std::map<std::string, std::vector<std::string>, std::less<>> memberships;
        std::optional<MinMaxVal> talent;
        std::optional<MinMaxVal> gearLevel;
    };

    void ReadCondition(std::string_view condition, Requirements& into) const;

    std::vector<SidebarLinkLocation> locations{SidebarLinkLocation::All};
    /// They are kept by the name of their location.
    std::map<std::string, Requirements, std::less<>> requirements;
};

class SidebarLinkDataManager : public DataManager<SidebarLinkDataManager, SidebarLinkData> {
public:
    SidebarLinkDataManager();
};
