#include "battle/fight/controller/QuestShortcut.h"

#include "battle/fight/controller/BattleServerController.h"
#include "engine/app/CommandLine.h"
#include "engine/base/Log.h"
#include "inventory/ConsumableSelectionManager.h"
#include "modes/lineup/rules/LineupRules.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

std::string chosenId;

GameStateData::Team MakeTeam(std::span<const WrestlerPtr> wrestlers, size_t size) {
    GameStateData::Team team;
    std::ranges::copy(wrestlers.first(std::min({wrestlers.size(), size, team.size()})), team.begin());
    return team;
}

}  // namespace

void QuestShortcut::AddOption(CommandLine& commandLine) {
    commandLine.Add("--quest", "ID", "fight this open quest of the campaign at once", chosenId);
}

bool QuestShortcut::StartIfChosen() {
    const std::string id = std::exchange(chosenId, "");
    if (id.empty()) return false;
    if (!QuestDataManager::GetDataWithDifficulty(id, 0)) {
        Log::Error("There is no quest \"{}\"; content/blueprints/db_Quest.json lists them", id);
        return false;
    }
    Start(id);
    return true;
}

void QuestShortcut::Start(std::string_view questId, std::span<const WrestlerPtr> team) {
    const QuestData* quest = QuestDataManager::GetDataWithDifficulty(questId, 0);
    if (!quest || quest->GetWaves().empty()) Throw("\"{}\" is no quest with opponents", questId);
    Campaign::StageQuest(*quest);
    GameStateData::Current().PlayerWrestlers =
        team.empty() ? LineupRules::Of(*quest).AutoFill(GRResourceData::Current().GetWrestlers(), {})
                     : MakeTeam(team, quest->PlayerTeamSize);
    ConsumableSelectionManager::CleanSelectedConsumables();
    ConsumableSelectionManager::AutoEquipConsumables();

    BattleServerController::StartMatch(Completion([](Outcome outcome) {
        if (outcome == Outcome::Failed && !SceneFlowManager::InFrontEnd())
            SceneFlowManager::Instance()->LoadFrontEndScene();
    }));
}
