#include "modes/pve/rules/CampaignAccess.h"

#include "core/params/MiscParams.h"
#include "modes/pve/rules/CampaignProgress.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"

void CampaignAccess::OpenDueLeagues(CampaignProgress& progress) {
    progress.ClearLimitedTimeLeagueProgress();
    for (const LeagueData* league : LeagueDataManager::Instance().GetDatabase()) {
        // A fight card is entered for a fee, the tutorial keeps its own progress, and what has no map is no part of the
        // campaign.
        if (league->IsFightCard || league->QuestLine == QuestLineEnum::Tutorial) continue;
        if (league->MapNodeTemplateIDs[0].empty() || !league->IsActive()) continue;
        const QuestData* gate = QuestDataManager::Instance().FindQuestThatUnlocks(league->ID);
        if (!gate || progress.GetQuestStarCount(0, gate) > 0) progress.AddUnlockedLeague(0, league);
    }
}

bool CampaignAccess::CanSkip(const QuestData& quest, const CampaignProgress& progress,
                             const CampaignProgress& lifetime) {
    const int best = std::max(progress.GetQuestStarCount(quest.Difficulty, &quest),
                              lifetime.GetQuestStarCount(quest.Difficulty, &quest));
    return progress.IsQuestUnlocked(quest.Difficulty, &quest) && best >= MiscParams::QuestResultStarCount();
}
