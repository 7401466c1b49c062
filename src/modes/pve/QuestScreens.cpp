#include "modes/pve/QuestScreens.h"

#include "core/gates/FeatureSwitches.h"
#include "frontend/navigation/MenuScreens.h"
#include "loot/tables/GachaWeightTable.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"

namespace {

IFightCards::Match GetCardMatch(const QuestData& quest) {
    return Neighbour<IFightCards>().GetMatch(quest.League->ID, quest.ID);
}

}  // namespace

void QuestScreens::OpenPreMatch(const QuestData& quest) {
    Campaign::StageQuest(quest);
    MenuScreens::Open(FeatureSwitches::M6_PreMatch() ? "frontEnd_preMatch" : "frontEnd_event",
                      ScreenInfo().Add("isPVE", true).Add("Quest", &quest).Add("Difficulty", quest.Difficulty));
}

void QuestScreens::OpenLootInfo(const QuestData& quest, LootInfoMode mode) {
    MenuScreens::Open("frontEnd_loot_info",
                      ScreenInfo().Add("quest", &quest).Add("mode", mode).Add("difficulty", quest.Difficulty));
}

std::vector<WrestlerPtr> QuestScreens::GetOpponents(const QuestData& quest) {
    if (quest.League->IsFightCard) return GetCardMatch(quest).opponents;
    std::vector<WrestlerPtr> opponents;
    for (const QuestLoadoutData* loadout : quest.SetLoadouts) opponents.push_back(loadout->BuildOpponentWrestler());
    return opponents;
}

std::optional<RewardEntry> QuestScreens::GetGuaranteedReward(const QuestData& quest) {
    return quest.League->IsFightCard ? RewardEntry::TryMake(GetCardMatch(quest).reward) : quest.GuaranteedDrop;
}

std::vector<RewardEntry> QuestScreens::GetTopLoot(const QuestData& quest) {
    std::vector<RewardEntry> loot;
    if (quest.League->IsFightCard) {
        for (const std::string& text : GetCardMatch(quest).topLoot) {
            if (const std::optional<RewardEntry> reward = RewardEntry::TryMake(text)) loot.push_back(*reward);
        }
        return loot;
    }
    for (const GachaWeightTable* table : quest.WeightsTables) {
        if (table && !table->TopRewards.empty()) loot.push_back(table->TopRewards.front());
    }
    return loot;
}
