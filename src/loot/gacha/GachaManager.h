#pragma once

#include "core/QelSingleton.h"
#include "engine/base/Completion.h"
#include "loot/rules/RewardEntry.h"
#include "loot/tables/GachaEventData.h"
#include "net/protocol/LootRecords.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"

/// Asks the server about the gacha events and for pulls, and keeps what it said. The server decides what a pull gives.
class GachaManager : public QelSingleton<GachaManager> {
public:
    /// The details of all events, once they have been fetched.
    std::vector<GachaDetailInfo> GachaInfo;
    /// When that was.
    std::optional<DateTime> infoTime;

    // The last pull that was asked for.
    GachaEventStatus GachaEvent;
    bool UseToken = false;
    int Amount = 0;
    /// In the order of the reply; empty while it is awaited and after a refusal.
    std::vector<RewardEntry> RewardEntries;
    std::optional<GRAnalyticsTransaction> LastAnalyticsTransaction;

    /// Returns the event's details, or null if they are not at hand.
    const GachaDetailInfo* Exist(std::string_view eventId) const;
    /// Fetches the details of all events and blocks input meanwhile.
    void GetGachaDetails(Completion received = {});
    /// The one way to an event's own screen. It fetches the details first if they are not at hand. An event that is not
    /// listed now opens nothing. Before the box of the day opens, its free token is fetched.
    void OpenGachaDetailMenu(std::string eventId);
    /// Whether the event is the box of the day, for which the daily token pays.
    static bool IsFreeBox(const GachaEventData& event);
    /// Opens the screen of the box of the day.
    void OpenFreeBox();
    /// The id of the event whose own screen is open, also under others; else empty.
    static std::string GetOpenDetailEvent();
    /// Whether a limited event has started since its screen was last opened on this device.
    static bool IsNewToPlayer(const GachaEventStatus& status);
    /// Blocks input until the reply. `opened` fails if nothing was pulled, and then nothing was paid either.
    void OpenGacha(const GachaEventStatus& event, bool useToken, int amount, int amountGuaranteed, bool isStarChest,
                   Completion opened);

    /// Puts each poster that is new in front of the first earlier duplicate of the same superstar.
    static void ArrangeRewardOrder(std::vector<RewardEntry>& rewards);
    /// An order for lists: posters and then skins, the rarest first, and then currencies. It leaves out all other
    /// items.
    static std::vector<RewardEntry> GetSortedList(std::vector<RewardEntry> rewards);
};
