#include "modes/pve/QuestScreens.h"

#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "loot/tables/GachaWeightTable.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/screens/ModeSelectPVEController.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "ui/framework/screens/UIManager.h"

namespace {

IFightCards::Match GetCardMatch(const QuestData& quest) {
    return Neighbour<IFightCards>().GetMatch(quest.League->ID, quest.ID);
}

std::vector<const GachaWeightTable*> FindTables(const std::vector<std::string>& ids) {
    std::vector<const GachaWeightTable*> tables;
    for (const std::string& id : ids) tables.push_back(GachaWeightDataManager::Instance().GetData(id, AllowNull));
    return tables;
}

}  // namespace

void QuestScreens::OpenLeagueList(bool ofEvents, const LeagueData* focus) {
    using Mode = ModeSelectPVEController::Mode;
    UIManager::Instance()->QueuePush(
        Campaign::modeSelectName, ScreenInfo().Add("mode", ofEvents ? Mode::LTE : Mode::PVE).Add("focusLeague", focus));
}

void QuestScreens::OpenMap(const LeagueData& league, int difficulty, const QuestData* target) {
    ModeSelectPVEController::ProceedToCylinderMap(league, difficulty, target);
}

void QuestScreens::OpenPreMatch(const QuestData& quest, std::shared_ptr<MatchKind> kind) {
    UIManager::Instance()->QueuePush(FeatureSwitches::M6_PreMatch() ? "frontEnd_preMatch" : "frontEnd_event",
                                     ScreenInfo().Add("Quest", &quest).Add("Kind", std::move(kind)));
}

void QuestScreens::OpenLootInfo(const QuestData& quest, LootInfoMode mode) {
    UIManager::Instance()->QueuePush("frontEnd_loot_info", ScreenInfo().Add("quest", &quest).Add("mode", mode));
}

std::string QuestScreens::GetMatchName(const QuestData& quest) {
    const std::string name = QelLocalization::Get(quest.LevelName);
    return quest.LevelNo.empty() ? name : quest.LevelNo + " · " + name;
}

std::string QuestScreens::GetMatchNameWithDifficulty(const QuestData& quest) {
    const std::string name = GetMatchName(quest);
    return quest.Difficulty < 1 ? name
                                : FillText("!!NAME_WITH_NOTE", {name, Campaign::GetDifficultyName(quest.Difficulty)});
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

QuestScreens::LootTables QuestScreens::GetLootTables(const QuestData& quest) {
    LootTables tables{quest.WeightsTables, quest.BaseRewardWeightsTables};
    if (quest.League->IsFightCard) {
        const IFightCards::Match match = GetCardMatch(quest);
        tables = {FindTables(match.lootTables), FindTables(match.baseTables)};
    }
    std::erase(tables.boxes, nullptr);
    std::erase(tables.base, nullptr);
    return tables;
}
