#include "server/factions/FactionProfiles.h"

#include "core/time/ServerClock.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "server/battle/LevelState.h"
#include "server/frame/Call.h"
#include "server/players/People.h"
#include "server/profile/StoredPlayer.h"
#include "server/pve/PlayerCampaign.h"
#include "server/realtime/Presence.h"
#include "superstars/tables/WrestlerData.h"

namespace {

/// The hours since a cast member was last in the game; 0 while he plays.
int64_t CountHoursAway(const CastMember& member, int64_t hour) {
    constexpr int64_t longestAway = 20;
    for (int64_t away = 0; away < longestAway; ++away) {
        if (member.MakeDice(hour - away)() % 3 == 0) return away;
    }
    return longestAway;
}

/// Each has a liking for other superstars, and shows the picture of the strongest.
void DescribeFavorites(const CastMember& member, AllianceUserData& profile) {
    const std::vector<const WrestlerData*>& forms = WrestlerDataManager::Instance().GetDatabase();
    const size_t first = 7 * Cast::Instance().GetIndex(&member);
    profile.FavoriteSSList.clear();
    for (size_t place = 0; place < AllianceUserData::favoriteCount; ++place) {
        const WrestlerData& form = *forms[(first + 11 * place) % forms.size()];
        const int talent = 12 * member.Rank - 30 * static_cast<int>(place);
        profile.FavoriteSSList.push_back({form.ID, std::max(talent, 10), form.Rarity});
    }
    profile.ProfilePicID = profile.FavoriteSSList.front().SSID;
    profile.PlayerPower = 6 * member.Rank * profile.RosterCount;
}

std::vector<const QuestData*> GetMainRoute() {
    std::vector<const QuestData*> route;
    for (const LeagueData* league : CampaignRoute::GetChainFrom(QuestData::FIRST_QUEST_ID))
        std::ranges::copy_if(league->GetQuests(0), std::back_inserter(route),
                             [](const QuestData* quest) { return CampaignRoute::IsOnMainPath(*quest); });
    return route;
}

/// The furthest quest that the player has fought, also if he has gone back to an earlier one since.
std::string GetReachedQuest(const CampaignProgress& progress) {
    std::string reached;
    for (const QuestData* quest : GetMainRoute()) {
        if (progress.GetQuestStarCount(0, quest) != QuestStatus::neverPlayed) reached = quest->ID;
    }
    return reached;
}

/// Each has come as far in the campaign as the rank suggests.
std::string GetReachedQuest(const CastMember& member) {
    constexpr size_t rankAtTheEnd = 80;
    const std::vector<const QuestData*> route = GetMainRoute();
    const size_t reached = route.size() * static_cast<size_t>(member.Rank) / rankAtTheEnd;
    return route.empty() ? "" : route[std::min(reached, route.size() - 1)]->ID;
}

void DescribeCastMember(const CastMember& member, AllianceUserData& profile) {
    constexpr int64_t secondsAnHour = 60 * 60;
    const int64_t hour = QZUtils::EpochTime() / secondsAnHour;
    const int64_t away = CountHoursAway(member, hour);
    profile.Name = member.Name;
    profile.PlayerLevel = member.Rank;
    profile.LastOnline = away == 0 ? 0 : (hour - away + 1) * secondsAnHour * 1000;
    profile.RosterCount = 3 + member.Rank / 3;
    profile.PVE_HighestIDS["normal"] = GetReachedQuest(member);
    DescribeFavorites(member, profile);
    profile.TotalHealCount += static_cast<uint32_t>(member.Rank * 7);
}

}  // namespace

void FactionProfiles::Refresh(Call& call, AllianceUserData& profile) {
    profile.Name = call.State<PlayerStanding>().name;
    profile.PlayerLevel = call.State<LevelState>().currentLevel;
    profile.PVE_HighestIDS["normal"] = GetReachedQuest(call.State<StoredCampaign>().progress);
    profile.SetRoster(StoredPlayer::Of(call));
}

AllianceUserData FactionProfiles::Describe(Call& call, const AllianceUserData& profile) {
    AllianceUserData described = profile;
    const int64_t lastOnline = Presence::GetLastOnline(call.db, profile.Id);
    described.LastOnline = lastOnline == 0 ? 0 : std::max(profile.LastOnline, lastOnline * 1000);
    if (const CastMember* member = Cast::Instance().GetData(profile.Id, AllowNull))
        DescribeCastMember(*member, described);
    return described;
}
