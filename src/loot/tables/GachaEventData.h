#pragma once

#include "core/tables/DataManager.h"
#include "core/time/DateTime.h"
#include "profile/rules/ItemDataStrings.h"

class GachaWeightTable;
struct GachaFeaturedItem;

/// A machine from which the player pulls random rewards: its art, its running time, its price and its reward table.
class GachaEventData : public LoadableData {
public:
    /// A pack of several pulls. A pack of 0 pulls is not offered.
    struct PullOption {
        int pulls = 0;
        /// A fraction of the price: 0.25 is 25 % off.
        float discount = 0;
    };

    // These are text keys.
    std::string Name;
    std::string Description;
    std::string BonusDescription;
    std::string LootTableDescription;
    std::string SecondarySticker;

    /// Both times of a permanent event are `zeroDateTime`.
    struct Run {
        DateTime start = zeroDateTime;
        DateTime end = zeroDateTime;
    };
    Run FirstRun;
    bool RepeatsWeekly = false;
    const CurrencyData* Currency = nullptr;
    /// The price of one pull.
    int Cost = 0;
    std::array<PullOption, 3> GachaPullOptions{};
    const GachaWeightTable* WeightTable = nullptr;
    /// The table from which the server rolls a pack's guaranteed items.
    const GachaWeightTable* GuaranteedDropWeightTable = nullptr;

    std::string GachaArt;
    std::string EventBackgroundTexture;
    std::string DetailTopBannerArt;
    std::string DetailArt;
    std::string GachaBoxTemplate;
    std::string PanelTemplate;
    std::string EventCarouselID;
    bool HideTimer = false;
    bool HideTitle = false;
    /// Lower comes first.
    int Priority = 0;
    /// The items of the event's bonus, which the server hands out once in each run, after that many pulls.
    std::vector<std::string> BonusItemIDs;
    int BonusPulls = 0;
    /// Each is an item id and its features: "Poster_diva, MOVE:4, TITLE".
    std::vector<std::string> FeaturedItemIDs;

    void Populate(const JsonObject& row) override;

    bool IsPermanent() const { return FirstRun.start == zeroDateTime && FirstRun.end == zeroDateTime; }
    /// The event's only run or, if it repeats, the one that ends next.
    Run GetRun() const;

    bool IsFeaturedItemExist() const { return !FeaturedItemIDs.empty(); }
    int GetFeaturedItemCount() const { return static_cast<int>(FeaturedItemIDs.size()); }
    /// None outside the list. The record is in GachaFeaturedItem.h.
    std::optional<GachaFeaturedItem> GetFeaturedItem(int index) const;

    bool ContainsItemID(std::string_view itemId) const;
    bool ContainsSkin(std::string_view skinId) const;
};

/// An event as it is listed now.
struct GachaEventStatus {
    const GachaEventData* Event = nullptr;
    /// False for an event that has not started yet.
    bool Active = false;
    bool LimitedTimeGacha = false;
};

/// Until the first tutorial is complete only its own three events are listed; afterwards its scripted one never is.
class GachaEventDataManager : public DataManager<GachaEventDataManager, GachaEventData> {
public:
    GachaEventDataManager();

    static bool IsEventActive(const GachaEventData* event);
    /// How many pulls the event's currency in hand pays for.
    static int GetFreeLootCount(const GachaEventStatus& status, const CurrencyAmounts& held);
    /// Seconds to the start of an upcoming event or to the end of a running one; else 0.
    static int64_t GetEventGachaTimeLeft(const GachaEventStatus& status);

    /// The permanent, the running and the soon starting events, in file order.
    std::vector<GachaEventStatus> GetCurrentEvents(bool isTutorialComplete) const;
    /// The same by priority.
    std::vector<GachaEventStatus> GetAvailableLootEvents(bool isTutorialComplete, bool skipLimitedTimeGacha) const;
    /// For each superstar group, the id of the first event by priority that gives its poster or its shards.
    StringMap<std::string> GetAvailableCharacterListInLoot(bool isTutorialComplete) const;
};
