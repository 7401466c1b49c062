#include "tutorial/FTUEManager.h"

#include <ranges>

#include "frontend/links/DeepLinkManager.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/inventory/ActivationOffers.h"
#include "profile/tables/CurrencyData.h"
#include "tutorial/rules/TutorialRunner.h"
#include "tutorial/tables/TutorialDataManager.h"
#include "tutorial/tables/TutorialParams.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

const QuestData* FindNormalQuest(const std::string& questId) {
    return questId.empty() ? nullptr : QuestDataManager::GetDataWithDifficulty(questId, 0);
}

/// The quest of the first of these lessons that has another one than `questId`; none without such a lesson.
template <std::ranges::range Ids>
std::optional<std::string> FindOtherQuest(const Ids& blockIds, const std::string& questId) {
    for (const std::string& id : blockIds) {
        const TutorialBlock* block = TutorialDataManager::Instance().GetDefaultBlock(id);
        if (block && block->StartState().QuestID != questId) return block->StartState().QuestID;
    }
    return std::nullopt;
}

}  // namespace

const TutorialBlock* FTUEManager::GetFirstIncompleteBlock() const {
    const TutorialDataManager& lessons = TutorialDataManager::Instance();
    for (const std::string& id : lessons.GetFTUEBlockIds()) {
        const TutorialBlock* block = lessons.GetDefaultBlock(id);
        if (block && !runner.IsBlockComplete(id)) return block;
    }
    return nullptr;
}

FTUEManager::Quests FTUEManager::GetQuests(const TutorialBlock* block) {
    const std::string& afterAll = TutorialParamsDataManager::Instance().FirstPostFtueQuest;
    if (!block) return {.next = FindNormalQuest(afterAll)};
    const std::vector<std::string>& ids = TutorialDataManager::Instance().GetFTUEBlockIds();
    const auto place = std::ranges::find(ids, block->ID);
    const std::string& questId = block->StartState().QuestID;
    const auto before = std::ranges::subrange(ids.begin(), place) | std::views::reverse;
    const auto after = std::ranges::subrange(place == ids.end() ? place : place + 1, ids.end());
    return {.previous = FindNormalQuest(FindOtherQuest(before, questId).value_or("")),
            .current = FindNormalQuest(questId),
            .next = FindNormalQuest(FindOtherQuest(after, questId).value_or(afterAll))};
}

bool FTUEManager::TryStart() {
    const TutorialBlock* block = GetFirstIncompleteBlock();
    if (!block) return false;
    const std::string& location = block->PlayerLocation();
    if (!location.empty() && runner.IsAt(location)) return runner.StartTutorialBlock(block->ID);
    if (SceneFlowManager::InBattleScene())
        return !block->StartState().QuestID.empty() && runner.StartTutorialBlock(block->ID);
    if (!SceneFlowManager::InFrontEnd() || !runner.IsAt(UIManager::mainMenuRootName)) return false;
    return location.empty() ? runner.StartTutorialBlock(block->ID) : LeadToLesson(*block);
}

// A lesson on another screen starts when the player arrives there.
bool FTUEManager::LeadToLesson(const TutorialBlock& block) {
    const std::string& location = block.PlayerLocation();
    if (location == "frontEnd_store") {
        DeepLinkManager::StartMenuTransition(MenuType::Store, true);
        return false;
    }
    if (location == "frontEnd_playHub" || location == "frontEnd_roster_hub") return false;
    if (location == "frontEnd_mission_main") {
        DeepLinkManager::JumpToMissions();
    } else if (location == "frontEnd_cylinder" || location == "frontEnd_preMatch") {
        const auto [previous, current, next] = GetQuests(&block);
        const bool isLast = !next || next->ID == TutorialParamsDataManager::Instance().FirstPostFtueQuest;
        const QuestData* quest = !isLast ? next : current ? current : previous;
        if (!quest || !quest->League) return false;
        DeepLinkManager::JumpToPvELeague(quest->League->ID, quest->ID, -1, location == "frontEnd_preMatch");
    } else {
        return runner.StartTutorialBlock(block.ID);
    }
    DeepLinkManager::StartDeepLinkJump(true);
    return false;
}

void FTUEManager::LoadScene() {
    for (const CurrencyData* currency : CurrencyDataManager::Instance().GetDatabase()) {
        if (currency->CurrencyCategory == CurrencyCategoryEnum::CharacterShard)
            ActivationOffers::CheckForVornActivatePromote(*currency);
    }
    const auto [previous, current, next] = GetQuests(GetFirstIncompleteBlock());
    if (!previous || !next || !next->League || previous->League == next->League) return;
    GRPVEProgressionData& progress = Campaign::Progress();
    progress.AddQuestToNewList(0, previous, GRPVEProgressionData::CLEAR_FIRSTTIME_KEY);
    progress.LastActiveQuest = previous->ID;
    progress.SetUnlockFeature(GRPVEProgressionData::UNLOCK_LEAGUE_KEY, next->League->ID);
}
