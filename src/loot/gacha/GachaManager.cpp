#include "loot/gacha/GachaManager.h"

#include "core/Neighbour.h"
#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "engine/scene/ComponentClass.h"
#include "engine/storage/Preferences.h"
#include "loot/rules/RewardRecords.h"
#include "mail/notifications/IReminders.h"
#include "net/api/YKMultiplayer.h"
#include "profile/StackCountManager.h"
#include "profile/account/GRPlayerData.h"
#include "profile/account/OfPlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(GachaManager);

namespace {

constexpr char detailScreen[] = "frontEnd_gacha_details";

std::string GetVisitKey(const GachaEventData& event) {
    return OfPlayer("Gacha_Event_Last_Visit_" + event.ID);
}

bool ShowsItsTime(const GachaEventStatus& status) {
    return status.LimitedTimeGacha && !status.Event->HideTimer;
}

void OnGachaDetails(const GachaDetailsMessage& message) {
    GachaManager::Instance()->GachaInfo = message.events;
    GachaManager::Instance()->infoTime = QZUtils::ServerTimeUtc();
}
MESSAGE_HANDLER(OnGachaDetails);

void OnGachaOpened(const GachaOpenedMessage& message) {
    const Ref<GachaManager> manager = GachaManager::Instance();
    // One message tells the whole pull, so one that comes twice tells no further prizes.
    manager->RewardEntries.clear();
    for (const std::string& text : message.rewards) {
        if (auto reward = RewardRecords::Read(ParseJson(text).value_or(JsonValue())))
            manager->RewardEntries.push_back(std::move(*reward));
    }
    if (message.transaction)
        manager->LastAnalyticsTransaction = GRAnalyticsTransaction::FromServer(*message.transaction);
}
MESSAGE_HANDLER(OnGachaOpened);

/// The superstar's group, if the reward is a poster of that usage.
std::string_view GetRecruitGroup(const RewardEntry& reward, PosterUsageType usage) {
    const PosterData* poster = reward.ItemRewarded.Poster;
    const bool counts = poster && poster->WrestlerToRecruit && reward.ItemRewarded.PosterUsage == usage;
    return counts ? std::string_view(poster->WrestlerToRecruit->SSGroupID) : std::string_view();
}

using SortKey = std::tuple<int, int, std::string_view, std::string_view>;

/// Returns null for an item that lists leave out.
std::optional<SortKey> GetSortKey(const RewardEntry& reward) {
    const InventoryItem& item = reward.ItemRewarded;
    if (const PosterData* poster = item.Poster) return SortKey(0, -poster->Rarity, poster->WrestlerID, poster->ID);
    if (const SkinData* skin = item.Skin)
        return SortKey(1, -static_cast<int>(skin->SkinVisual->Rarity), skin->SSGroupID, skin->ID);
    if (const CurrencyData* currency = item.Currency)
        return SortKey(2, static_cast<int>(currency->CurrencyCategory), currency->ID, "");
    return std::nullopt;
}

/// The pulls that the player can pay for in the current events.
int CountPulls() {
    const auto held = [](std::string_view id) { return GRResourceData::Current().GetCurrencyAmount(id); };
    const bool isTutorialComplete = Neighbour<ITutorial>().IsFTUEComplete();
    int pulls = 0;
    for (const GachaEventStatus& event : GachaEventDataManager::Instance().GetCurrentEvents(isTutorialComplete))
        pulls += GachaEventDataManager::GetFreeLootCount(event, held);
    return pulls;
}
BADGE(Stack_Loot, CountPulls);

int CountFreeLoot() {
    return GRPlayerData::Current().CheckDailyGachaTokenAvailability() ? 1 : 0;
}
BADGE(Stack_DailyGacha, CountFreeLoot);

void RemindOfFreeLoot(IReminders& reminders) {
    reminders.Add(GRPlayerData::Current().GetDailyGachaTokenAvailableTime(), DisableNotificationType::FreeLoot,
                  "!!LOCAL_PUSH_FREE_LOOT");
}
REMINDERS(RemindOfFreeLoot);

}  // namespace

const GachaDetailInfo* GachaManager::Exist(std::string_view eventId) const {
    const auto found = std::ranges::find(GachaInfo, eventId, &GachaDetailInfo::ID);
    return found == GachaInfo.end() ? nullptr : &*found;
}

bool GachaManager::IsFreeBox(const GachaEventData& event) {
    return event.Currency && event.Currency->ID == MiscParams::DailyGachaCurrencyName();
}

void GachaManager::OpenFreeBox() {
    for (const GachaEventData* event : GachaEventDataManager::Instance().GetDatabase()) {
        if (IsFreeBox(*event)) return OpenGachaDetailMenu(event->ID);
    }
}

void GachaManager::GetGachaDetails(Completion received) {
    MakeOp(GetGachaDetailsRequest(), std::move(received))->ExecuteBlocking();
}

void GachaManager::OpenGachaDetailMenu(std::string eventId) {
    const auto open = [this, eventId](Outcome outcome) {
        if (outcome != Outcome::Done) return;
        const bool isTutorialComplete = Neighbour<ITutorial>().IsFTUEComplete();
        const auto events = GachaEventDataManager::Instance().GetCurrentEvents(isTutorialComplete);
        const auto event = std::ranges::find(events, eventId, [](const auto& status) { return status.Event->ID; });
        if (event == events.end()) return;
        // A server may have no details of an event, which then has no bonus.
        const auto info = std::ranges::find(GachaInfo, eventId, &GachaDetailInfo::ID);
        if (info != GachaInfo.end()) info->isNew = false;
        if (ShowsItsTime(*event))
            Preferences::SetString(GetVisitKey(*event->Event), QZUtils::ToIsoText(QZUtils::ServerTimeUtc()));
        UIManager::Instance()->QueuePush(detailScreen, ScreenInfo().Add("eventStatus", *event));
    };
    // Each run counts the pulls towards its bonus anew.
    const GachaEventData* row = GachaEventDataManager::Instance().GetData(eventId, AllowNull);
    const bool isOutdated = row && infoTime && *infoTime < row->GetRun().start;
    const bool fetchesToken = row && IsFreeBox(*row) && GRPlayerData::Current().CheckDailyGachaTokenAvailability();
    // Requests are answered in their order, so the token is there when the details are.
    if (fetchesToken) GRPlayerData::Current().ClaimDailyGachaToken();
    Exist(eventId) && !fetchesToken && !isOutdated ? open(Outcome::Done) : GetGachaDetails(Completion(this, open));
}

std::string GachaManager::GetOpenDetailEvent() {
    const Ref<UIScreen> screen = UIManager::Instance()->GetScreen(detailScreen);
    return screen ? screen->GetInfoParam().Get<GachaEventStatus>("eventStatus").Event->ID : "";
}

bool GachaManager::IsNewToPlayer(const GachaEventStatus& status) {
    if (!ShowsItsTime(status)) return false;
    const std::string lastVisit = Preferences::GetString(GetVisitKey(*status.Event));
    return QZUtils::ParseDateTime(lastVisit, zeroDateTime) < status.Event->GetRun().start || lastVisit.empty();
}

void GachaManager::OpenGacha(const GachaEventStatus& event, bool useToken, int amount, int amountGuaranteed,
                             bool isStarChest, Completion opened) {
    GachaEvent = event;
    UseToken = useToken;
    Amount = amount;
    RewardEntries.clear();
    infoTime = DateTime::min();  // the bonus has moved on
    LastAnalyticsTransaction.reset();
    GRResourceData::Current().OnGoingTransactionSubType = event.Event->ID;
    GRResourceData::Current().TrackCurrentShardAmounts();
    const auto answer = [this, opened](bool succeeded, const JsonObject&) {
        succeeded && !RewardEntries.empty() ? opened.Done() : opened.Fail();
    };
    MakeOp(OpenGachaRequest{event.Event->ID, useToken, amount, amountGuaranteed, isStarChest, NewGuid()}, answer)
        ->ExecuteBlocking();
}

void GachaManager::ArrangeRewardOrder(std::vector<RewardEntry>& rewards) {
    for (auto reward = rewards.begin(); reward != rewards.end(); ++reward) {
        const std::string_view group = GetRecruitGroup(*reward, PosterUsageType::New);
        if (group.empty()) continue;
        const auto duplicate = std::find_if(rewards.begin(), reward, [group](const RewardEntry& earlier) {
            return GetRecruitGroup(earlier, PosterUsageType::Dupe) == group;
        });
        std::rotate(duplicate, reward, reward + 1);
    }
}

std::vector<RewardEntry> GachaManager::GetSortedList(std::vector<RewardEntry> rewards) {
    std::erase_if(rewards, [](const RewardEntry& reward) { return !GetSortKey(reward); });
    std::ranges::stable_sort(rewards, {}, GetSortKey);
    ArrangeRewardOrder(rewards);
    return rewards;
}
