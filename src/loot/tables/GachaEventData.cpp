/*
 * Reads the gacha events and answers which of them are listed now, how long they last and what
 * they can give. Populate links each event to its currency and weight tables, so the constructor
 * declares the managers of those rows as dependencies. GetCurrentEvents filters by tutorial state
 * and time, GetAvailableLootEvents sorts that result, and GetAvailableCharacterListInLoot relies
 * on the sorted order. The time checks go through GetRun, which moves a weekly event on to a later
 * run.
 */
#include "loot/tables/GachaEventData.h"

#include <fmt/core.h>

#include "core/params/MiscParams.h"
#include "core/tables/RowReferences.h"
#include "core/time/ServerClock.h"
#include "loot/rules/SuperstarGroup.h"
#include "loot/tables/GachaFeaturedItem.h"
#include "loot/tables/GachaWeightTable.h"
#include "profile/tables/Cells.h"
#include "profile/tables/CurrencyData.h"

TABLE(GachaEventDataManager);

namespace {

constexpr std::string_view scriptedTutorialEvent = "GachaBase_Premium_00";

bool IsListed(std::string_view eventId, bool isTutorialComplete) {
    if (isTutorialComplete) return eventId != scriptedTutorialEvent;
    return eventId == scriptedTutorialEvent || eventId == "GachaEvent_Loot" || eventId == "VictoryGacha";
}

// An event without a weight table gives an empty span, so the searches that use this find nothing
// instead of following a null pointer.
std::span<const RewardEntry> GetPossibleRewards(const GachaEventData& event) {
    if (!event.WeightTable) return {};
    return event.WeightTable->AllPossibleRewards;
}

}  // namespace

void GachaEventData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return Cells::LoadText(row, key); };
    ID = text("ID");
    Name = text("Name");
    Description = text("Description");
    BonusDescription = text("BonusItemsDescription");
    LootTableDescription = text("LootTableDescription");
    SecondarySticker = text("SecondarySticker");

    // A date falls back to zeroDateTime, and an event where both do counts as permanent.
    FirstRun = {QZUtils::ParseDateTime(text("Start"), zeroDateTime), QZUtils::ParseDateTime(text("End"), zeroDateTime)};
    RepeatsWeekly = QZUtils::GetBoolValue(text("RepeatsWeekly"), false);
    Currency = FindReferencedRow<CurrencyDataManager>(*this, text("Currency"));
    Cost = QZUtils::GetIntValue(text("Cost"), 0);
    // The columns count from 1 and the array from 0: GachaPullOption_1 and
    // GachaPullOption_1_Discount fill slot 0. A count that falls back to 0 leaves a pack that is
    // not offered.
    for (size_t i = 0; i < GachaPullOptions.size(); ++i) {
        const std::string key = fmt::format("GachaPullOption_{}", i + 1);
        GachaPullOptions[i] = {QZUtils::GetIntValue(text(key), 0), QZUtils::GetFloatValue(text(key + "_Discount"), 0)};
    }
    WeightTable = FindReferencedRow<GachaWeightDataManager>(*this, text("WeightsTable"));
    GuaranteedDropWeightTable = FindReferencedRow<GachaWeightDataManager>(*this, text("GuaranteedDropWeightsTable"));

    GachaArt = Cells::LoadPath(row, "GachaArt", "UI/Gacha/");
    EventBackgroundTexture = Cells::LoadPath(row, "EventBackgroundTexture", "UI/Gacha/");
    DetailTopBannerArt = text("DetailTopBannerTexture");
    DetailArt = text("DetailArt");
    // Without the column the template stays empty; the check keeps the bare folder from being
    // taken for a path.
    if (row.contains("GachaBoxPrefab")) GachaBoxTemplate = "Props/GachaBox/" + text("GachaBoxPrefab");
    PanelTemplate = text("PanelPrefab");
    EventCarouselID = text("EventCarousel_ID");
    HideTimer = QZUtils::GetBoolValue(text("HideTimer"), false);
    HideTitle = QZUtils::GetBoolValue(text("HideTitle"), false);
    Priority = QZUtils::GetIntValue(text("Priority"), 0);
    BonusItemIDs = Cells::SplitList(text("BonusItems"), ';');
    BonusPulls = QZUtils::GetIntValue(text("BonusPulls"), 0);
    FeaturedItemIDs = Cells::SplitList(text("FeaturedItem_IDs"), ';');
}

GachaEventData::Run GachaEventData::GetRun() const {
    if (!RepeatsWeekly) return FirstRun;
    using std::chrono::weeks;
    // Rounding up finds the first run that has not ended. If the first run ended 10 days ago, 10 /
    // 7 rounds up to 2 weeks, and the shifted run ends in 4 days. Before the first end the
    // difference is negative, and the maximum keeps the shift at 0. Start and end move together,
    // so the run keeps its length, and its start may still lie ahead.
    const weeks missed = std::max(std::chrono::ceil<weeks>(QZUtils::ServerTimeUtc() - FirstRun.end), weeks(0));
    return {FirstRun.start + missed, FirstRun.end + missed};
}

std::optional<GachaFeaturedItem> GachaEventData::GetFeaturedItem(int index) const {
    if (index < 0 || index >= GetFeaturedItemCount()) return std::nullopt;
    return GachaFeaturedItem(FeaturedItemIDs[index]);
}

// The searched list also holds the contents of the table's pools, so an item that is named only
// through a pool is found too.
bool GachaEventData::ContainsItemID(std::string_view itemId) const {
    return std::ranges::any_of(GetPossibleRewards(*this),
                               [&](const RewardEntry& reward) { return reward.GetItemID() == itemId; });
}

bool GachaEventData::ContainsSkin(std::string_view skinId) const {
    return std::ranges::any_of(GetPossibleRewards(*this), [&](const RewardEntry& reward) {
        // The id alone is not enough here: the reward must also be a skin.
        return reward.ItemRewarded.Skin && reward.GetItemID() == skinId;
    });
}

GachaEventDataManager::GachaEventDataManager() : DataManager("db_GachaEvents.json") {
    AddDependency(CurrencyDataManager::Instance());
    AddDependency(GachaWeightDataManager::Instance());
}

bool GachaEventDataManager::IsEventActive(const GachaEventData* event) {
    if (!event) return false;
    const DateTime now = QZUtils::ServerTimeUtc();
    const GachaEventData::Run run = event->GetRun();
    // A permanent event has zeroDateTime at both ends, so the comparison alone would call it over.
    // Both ends of a run belong to it.
    return event->IsPermanent() || (run.start <= now && now <= run.end);
}

int GachaEventDataManager::GetFreeLootCount(const GachaEventStatus& status, const CurrencyAmounts& held) {
    const GachaEventData* event = status.Event;
    // The division drops the remainder: 250 held at a cost of 100 pay for 2 pulls. A cost below 1
    // gives 0, which also keeps the divisor from being zero.
    return event && event->Currency && event->Cost >= 1 ? held(event->Currency->ID) / event->Cost : 0;
}

int64_t GachaEventDataManager::GetEventGachaTimeLeft(const GachaEventStatus& status) {
    if (!status.Event || !status.LimitedTimeGacha) return 0;
    const GachaEventData::Run run = status.Event->GetRun();
    const int64_t now = QZUtils::EpochTime();
    const int64_t start = QZUtils::EpochTime(run.start);
    // With a start at 1000 and an end at 1600, a time of 900 gives 100 to the start, 1200 gives
    // 400 to the end, and 1700 gives 0 rather than a negative number.
    return std::max<int64_t>((now < start ? start : QZUtils::EpochTime(run.end)) - now, 0);
}

std::vector<GachaEventStatus> GachaEventDataManager::GetCurrentEvents(bool isTutorialComplete) const {
    const DateTime now = QZUtils::ServerTimeUtc();
    const DateTime previewEnd = now + std::chrono::hours(MiscParams::SpecialQuestPreviewHours());
    std::vector<GachaEventStatus> events;
    // An event that is over matches neither branch below and drops out. One that starts within the
    // preview hours is listed as inactive, unless an earlier row with the same id is already in
    // the list.
    for (const GachaEventData* event : GetDatabase()) {
        // There is nothing to pull in an event without a reward table, as those of the home screen's chests.
        if (!event->WeightTable || !IsListed(event->ID, isTutorialComplete)) continue;
        const DateTime start = event->GetRun().start;
        const auto hasSameId = [&](const GachaEventStatus& listed) { return listed.Event->ID == event->ID; };
        if (IsEventActive(event)) {
            events.push_back({event, true, !event->IsPermanent()});
        } else if (now < start && start <= previewEnd && std::ranges::none_of(events, hasSameId)) {
            events.push_back({event, false, true});
        }
    }
    return events;
}

std::vector<GachaEventStatus> GachaEventDataManager::GetAvailableLootEvents(bool isTutorialComplete,
                                                                            bool skipLimitedTimeGacha) const {
    std::vector<GachaEventStatus> events = GetCurrentEvents(isTutorialComplete);
    // The member itself serves as the condition. Upcoming events carry the flag as well, so only
    // active permanent events remain.
    if (skipLimitedTimeGacha) std::erase_if(events, std::mem_fn(&GachaEventStatus::LimitedTimeGacha));
    // The sort is stable, so events of equal priority stay in file order.
    std::ranges::stable_sort(events, {}, [](const GachaEventStatus& status) { return status.Event->Priority; });
    return events;
}

StringMap<std::string> GachaEventDataManager::GetAvailableCharacterListInLoot(bool isTutorialComplete) const {
    StringMap<std::string> eventByGroup;
    for (const GachaEventStatus& status : GetAvailableLootEvents(isTutorialComplete, false)) {
        for (const RewardEntry& reward : GetPossibleRewards(*status.Event)) {
            const std::string_view group = GetSuperstarGroup(reward.ItemRewarded);
            // The first insertion for a group stays and later ones are ignored, so the sorted
            // order decides: of two events with priorities 1 and 5 that give the same group, the
            // one with 1 is kept. Upcoming events count here too.
            if (!group.empty()) eventByGroup.try_emplace(std::string(group), status.Event->ID);
        }
    }
    return eventByGroup;
}
