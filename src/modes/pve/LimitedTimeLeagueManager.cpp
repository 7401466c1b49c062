#include "modes/pve/LimitedTimeLeagueManager.h"

#include "core/time/ServerClock.h"
#include "engine/scene/ComponentClass.h"
#include "engine/storage/Preferences.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/rules/CampaignAccess.h"
#include "modes/pve/tables/LeagueData.h"
#include "profile/StackCountManager.h"
#include "profile/account/OfPlayer.h"

COMPONENT(LimitedTimeLeagueManager);

namespace {

std::string GetLastSeenKey(const LeagueData& league) {
    return OfPlayer("lteLastSeenTime_" + league.GetBookOrLeagueID());
}

DateTime GetNextChange(const LeagueData& league, DateTime now) {
    const std::optional<StartEndTime> window = league.Schedule.GetCurrent(now);
    const DateTime next = window ? window->EndTime : league.Schedule.GetNextStartTime(now).value_or(DateTime::max());
    // A fight card may run on one day of its league only.
    const DateTime tomorrow = std::chrono::floor<std::chrono::days>(now) + std::chrono::days(1);
    return league.IsFightCard ? std::min(next, tomorrow) : next;
}

template <QuestLineEnum questLine>
int CountNewLeagues() {
    return LimitedTimeLeagueManager::GetUpdateValue(questLine);
}
BADGE(Stack_Battle, CountNewLeagues<QuestLineEnum::Daily>);
BADGE(Stack_Invasion, CountNewLeagues<QuestLineEnum::FightCard>);
BADGE(Stack_LTPVE, CountNewLeagues<QuestLineEnum::Event>);

}  // namespace

void LimitedTimeLeagueManager::OnFrame() {
    const LeagueDataManager& leagues = LeagueDataManager::Instance();
    if (!leagues.IsLoaded()) return nextChanges.clear();
    const DateTime now = QZUtils::ServerTimeUtc();
    const bool isFirstLook = nextChanges.empty();
    bool hasChanged = false;
    bool hasFightCardChanged = false;
    for (const LeagueData* league : leagues.GetDatabase()) {
        if (!league->IsLimitedTime()) continue;
        DateTime& nextChange = nextChanges[league];
        if (now < nextChange) continue;
        nextChange = GetNextChange(*league, now);
        hasChanged = true;
        hasFightCardChanged |= league->IsFightCard;
    }
    if (!hasChanged) return;
    // The server applies the same rule with its next request, so it need not be asked.
    if (!isFirstLook) CampaignAccess::OpenDueLeagues(Campaign::Progress());
    UpdateLTPVEStackCount();
    if (hasFightCardChanged) Neighbour<IFightCards>().RebuildCurrentFightCards();
}

DateTime LimitedTimeLeagueManager::GetLastSeenTime(const LeagueData& league) {
    return QZUtils::ParseDateTime(Preferences::GetString(GetLastSeenKey(league)), zeroDateTime);
}

void LimitedTimeLeagueManager::LogLastSeenTime(const LeagueData& league) {
    Preferences::SetString(GetLastSeenKey(league), QZUtils::ToIsoText(QZUtils::ServerTimeUtc()));
    UpdateLTPVEStackCount();
}

bool LimitedTimeLeagueManager::IsNew(const LeagueData& league) {
    return league.IsNew(GetLastSeenTime(league));
}

int LimitedTimeLeagueManager::GetUpdateValue(QuestLineEnum questLine) {
    const auto counts = [&](const LeagueData* league) {
        return IsNew(*league) &&
               (questLine != QuestLineEnum::FightCard || Neighbour<IFightCards>().HasCard(league->ID));
    };
    return static_cast<int>(
        std::ranges::count_if(LeagueDataManager::Instance().GetActiveEvents(true, true, {questLine}), counts));
}

void LimitedTimeLeagueManager::UpdateLTPVEStackCount() {
    const Ref<StackCountManager> badges = StackCountManager::Instance();
    if (!badges) return;
    using enum StackCountType;
    for (const StackCountType badge : {Stack_Battle, Stack_Invasion, Stack_LTPVE}) badges->UpdateStackBubble(badge);
}
