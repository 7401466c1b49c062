#include "modes/fightcards/FightCard.h"

#include <cmath>

#include "core/time/ServerClock.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// The line-up that the server has locked into the league's card, or none.
std::vector<WrestlerPtr> FindLockedLineup(const LeagueData& league) {
    const LeagueStatus* status = Campaign::Progress().FindLeague(0, &league);
    std::vector<WrestlerPtr> lineup;
    for (const std::string& id : status ? status->characterIds : std::vector<std::string>()) {
        lineup.push_back(id.empty() ? nullptr : GRResourceData::Current().GetWrestler(id));
        if (lineup.back() && !lineup.back()->InFightCard) return {};
    }
    const bool hasAnybody = std::ranges::any_of(lineup, [](const WrestlerPtr& place) { return place != nullptr; });
    return hasAnybody ? lineup : std::vector<WrestlerPtr>();
}

int FindNextMatch(const LeagueData& league) {
    const GRPVEProgressionData& progress = Campaign::Progress();
    const LeagueData::QuestList& quests = league.GetQuests(0);
    int next = 0;
    for (int match = 0; match < std::ssize(quests); ++match) {
        if (progress.IsQuestUnlocked(0, quests[match]))
            next = match + (progress.GetQuestStarCount(0, quests[match]) > 0 ? 1 : 0);
    }
    return next;
}

}  // namespace

FightCard::FightCard(const FightCardData& data) : data(data), ends(data.GetEnd()), slots(data.Slots) {
    Refresh();
}

void FightCard::Refresh() {
    if (GetTimeRemaining() == 0) return;
    const LeagueStatus* status = Campaign::Progress().FindLeague(0, data.League);
    lockedTalent = status ? status->totalTalent : 0;
    nextMatch = FindNextMatch(*data.League);
    const bool wasJoined = IsJoined();
    lineup = FindLockedLineup(*data.League);
    if (lineup.empty()) {
        opponents.clear();
    } else if (!wasJoined) {
        opponents = BuildCardOpponents(data, lineup);
    }
    if (lockedTalent > 0) return;
    // Some servers do not tell the line-up's talent.
    for (const WrestlerPtr& member : GetMembers()) lockedTalent += member->Talent();
}

void FightCard::RecordPlayerVictory(const QuestData& quest) {
    const LeagueData::QuestList& quests = data.League->GetQuests(0);
    nextMatch = std::max(nextMatch, static_cast<int>(std::ranges::find(quests, &quest) - quests.begin()) + 1);
}

std::vector<WrestlerPtr> FightCard::GetMembers() const {
    std::vector<WrestlerPtr> members = lineup;
    std::erase(members, nullptr);
    return members;
}

int64_t FightCard::GetTimeRemaining() const {
    return std::max<int64_t>(ends - QZUtils::EpochTime(), 0);
}

bool FightCard::IsWon() const {
    return GetNextMatch() >= std::ssize(data.League->GetQuests(0));
}

bool FightCard::AreAllInjured() const {
    return IsJoined() &&
           std::ranges::all_of(lineup, [](const WrestlerPtr& place) { return !place || place->isDefeatedFF(); });
}

std::vector<WrestlerPtr> FightCard::GetOpponents(const QuestData& quest) const {
    const auto built = opponents.find(quest.ID);
    if (built == opponents.end()) {
        std::vector<WrestlerPtr> preview;
        for (const QuestLoadoutData* loadout : quest.SetLoadouts) preview.push_back(loadout->BuildOpponentWrestler());
        return preview;
    }
    const QuestStatus* status = Campaign::Progress().FindQuest(0, &quest);
    for (size_t place = 0; place < built->second.size(); ++place) {
        WrestlerItem& opponent = *built->second[place];
        const bool isHurt = status && place < status->opponentDamage.size();
        const float fraction = isHurt ? status->opponentDamage[place] : 1;
        const auto fullHealth = static_cast<float>(opponent.HP());
        opponent.health.SetShown(static_cast<int>(std::lrint(fraction * fullHealth)), opponent.GetHealthRules());
    }
    return built->second;
}

std::vector<WrestlerPtr> FightCard::GetBeaten(const QuestData& quest) const {
    const QuestStatus* status = Campaign::Progress().FindQuest(0, &quest);
    std::vector<WrestlerPtr> beaten;
    for (const std::string& id : status ? status->winnerIds : std::vector<std::string>()) {
        if (const WrestlerData* form = WrestlerDataManager::Instance().GetData(id, AllowNull))
            beaten.push_back(std::make_shared<WrestlerItem>(*form));
    }
    return beaten.empty() ? GetOpponents(quest) : beaten;
}
