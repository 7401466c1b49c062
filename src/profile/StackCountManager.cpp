#include "profile/StackCountManager.h"

#include "battle/board/tables/LevelSequenceData.h"
#include "core/params/MiscParams.h"
#include "engine/scene/ComponentClass.h"
#include "mail/IMail.h"
#include "modes/events/ILiveEvents.h"
#include "modes/pve/LimitedTimeLeagueManager.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/InventoryBadges.h"
#include "social/factions/IFactions.h"
#include "store/offers/OffersDataManager.h"

COMPONENT(StackCountManager);

namespace {

using enum StackCountType;

constexpr std::pair<std::string_view, StackCountType> offerTabs[] = {{"Friends", Stack_StoreOffer_Friends},
                                                                     {"Bundles", Stack_StoreOffer_Bundles},
                                                                     {"Support", Stack_StoreOffer_Support}};

bool IsChat(StackCountType type) {
    return type == Stack_AllianceChat || type == stack_GlobalChat || type == stack_FactionFeudChat;
}

int GetStoredCount(StackCountType type) {
    const auto& stored = GRPlayerData::Current().StoredBadgeCounts;
    const auto found = stored.find(GetEnumName(type));
    return found == stored.end() ? 0 : found->second;
}

void StoreCount(StackCountType type, int count) {
    if (GetStoredCount(type) == count) return;
    GRPlayerData::Current().StoredBadgeCounts[std::string(GetEnumName(type))] = count;
    PlayerInfoScript::SaveGR();
}

int CountNewOffers(StackCountType type) {
    int count = 0;
    for (const auto& [tab, tabType] : offerTabs) {
        if (type == tabType || type == Stack_StoreOffer)
            count += OffersDataManager::Instance()->GetStackCountForTab(*ParseEnum<StoreTabType>(tab));
    }
    return count;
}

/// It is -1 outside the tournament.
int CountTournamentOfChampions() {
    const LevelProgress progress = GRPlayerData::Current().GetLevelProgress();
    if (!LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(progress)) return -1;
    const std::string& category = MiscParams::TournamentOfChampsLevelSequenceGroupID();
    return Neighbour<ILiveEvents>().GetCurrentCategoryRBEStackCount(category).value_or(-1);
}

/// None for a badge whose count is only ever pushed in.
std::optional<int> Count(StackCountType type) {
    // clang-format off
    switch (type) {
        case Stack_Roster: return InventoryBadges::GetRosterStackCount();
        case Stack_Loot: return InventoryBadges::GetActiveGachaTokenCount();
        case Stack_Inventory: return InventoryBadges::GetTotalInventoryStackCount_r12();
        case Stack_DailyGacha: return GRPlayerData::Current().CheckDailyGachaTokenAvailability() ? 1 : 0;
        case Stack_AdsTheater: return GRPlayerData::Current().Adverts.AdsTheaterLastWatchedIndex < 2 ? 1 : 0;

        case Stack_AllianceChat:
        case stack_GlobalChat:
        case stack_FactionFeudChat: return GetStoredCount(type);
        case Stack_AllianceHelp: return Neighbour<IFactions>().GetActiveHelpEntryCount();
        case Stack_AllianceRequest: return Neighbour<IFactions>().GetPendingJoinRequestCount();

        case Stack_PVP: return Neighbour<IMail>().GetUnclaimedFameRewards();
        case Stack_MailRewards:
        case Stack_MailMessages: return Neighbour<IMail>().GetAllUnreadMessageCount();

        case Stack_StoreOffer:
        case Stack_StoreOffer_Friends:
        case Stack_StoreOffer_Bundles:
        case Stack_StoreOffer_Support: return CountNewOffers(type);

        case Stack_Battle: return LimitedTimeLeagueManager::GetUpdateValue(QuestLineEnum::Daily);
        case Stack_Invasion: return LimitedTimeLeagueManager::GetUpdateValue(QuestLineEnum::FightCard);
        case Stack_LTPVE: return LimitedTimeLeagueManager::GetUpdateValue(QuestLineEnum::Event);

        case Stack_Missions: return Neighbour<ILiveEvents>().GetMissionBadgeCount();
        case Stack_RBEEvents: return Neighbour<ILiveEvents>().GetCurrentRBEStackCount();
        case Stack_TournamentOfChamps:
        case Stack_RBEEvent_ToC: return CountTournamentOfChampions();

        case Stack_WarGame: break;
    }
    // clang-format on
    return std::nullopt;
}

}  // namespace

int StackCountManager::Get(StackCountType type) {
    UpdateStackBubble(type);
    return GetData(type).visibleStackCount;
}

void StackCountManager::UpdateStackBubble(StackCountType type) {
    const CountStackType kind = IsChat(type) ? CountStackType::Persistent : CountStackType::Session;
    if (const std::optional<int> count = Count(type)) UpdateCountData(type, DeltaType::Set, kind, *count);
}

int StackCountManager::UpdateCountData(StackCountType type, DeltaType deltaType, CountStackType countStackType,
                                       int delta) {
    StackCountData& badge = GetData(type);
    const bool isPersistent = countStackType == CountStackType::Persistent;
    // A message that is counted before the badge was ever shown adds to the saved count; it must not replace it.
    if (isPersistent && deltaType != DeltaType::Set && badge.persistentStackCount != GetStoredCount(type)) {
        UpdateStackBubble(type);
    }

    int& count = badge.GetCount(countStackType);
    const bool isNews = deltaType == DeltaType::Increment || (deltaType == DeltaType::Set && count != delta);
    count = deltaType == DeltaType::Set ? delta : count + (deltaType == DeltaType::Increment ? delta : -delta);
    if (isNews && countStackType != CountStackType::Visible) {
        const bool addsUp = delta != 0 && (isPersistent || deltaType == DeltaType::Increment);
        badge.visibleStackCount = addsUp ? badge.visibleStackCount + delta : delta;
    }

    if (isPersistent) StoreCount(type, count);
    DispatchChangedEvent(type);
    return badge.visibleStackCount;
}

int& StackCountManager::StackCountData::GetCount(CountStackType kind) {
    if (kind == CountStackType::Visible) return visibleStackCount;
    return kind == CountStackType::Persistent ? persistentStackCount : sessionStackCount;
}

void StackCountManager::MarkAsSeenThisSession(StackCountType type) {
    UpdateCountData(type, DeltaType::Set, CountStackType::Visible, 0);
    UpdateCountData(type, DeltaType::Set, CountStackType::Persistent, 0);
}

void StackCountManager::SubscribeToChanged(StackCountType type, Callback<int> listener) {
    const int count = Get(type);
    GetData(type).OnStackCountChangedEvent.Connect(listener);
    listener(count);
}

void StackCountManager::UnsubscribeFromChanged(StackCountType type, const Callback<int>& listener) {
    GetData(type).OnStackCountChangedEvent.Disconnect(listener);
}

void StackCountManager::DispatchChangedEvent(StackCountType type) {
    StackCountData& badge = GetData(type);
    badge.OnStackCountChangedEvent.Raise(badge.visibleStackCount);
}

StackCountType StackCountManager::GetStackCountType(std::string_view storeTab) {
    for (const auto& [tab, type] : offerTabs) {
        if (tab == storeTab) return type;
    }
    return Stack_StoreOffer;
}
