// Jumps to any level, quest or screen.

#include "battle/board/tables/LevelData.h"
#include "battle/fight/controller/QuestShortcut.h"
#include "battle/level/PracticeBoard.h"
#include "devtools/editor/PZLevelEditor.h"
#include "devtools/menu/DebugPage.h"
#include "engine/base/Log.h"
#include "modes/pve/tables/QuestData.h"
#include "net/transport/PrivateServer.h"
#include "profile/PlayerInfoScript.h"
#include "story/quests/QuestProgression.h"
#include "story/quests/StoryProgress.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

std::vector<DebugItem> ListLevels() {
    std::vector<DebugItem> items;
    for (const LevelData* level : LevelDataManager::Instance().GetDatabase()) {
        // The stem drops folders and the extension: "levels/a12.json" gives "a12", the name by
        // which both the practice board and the editor are asked for the level.
        const std::string name = std::filesystem::path(level->LevelFile).stem();
        items.push_back({name, [name] { PracticeBoard::Start(name); }, "", true});
    }
    return items;
}
DEBUG_PAGE("Levels", ListLevels);

std::vector<DebugItem> ListLevelsToEdit() {
    std::vector<DebugItem> items{{"new", [] { PZLevelEditor::Enter("new"); }, "", true}};
    // Takes only the names from the other page and gives each an action of its own, so both pages
    // list the same levels in the same order. "new" stands before them.
    for (DebugItem& level : ListLevels())
        items.push_back({level.name, [name = level.name] { PZLevelEditor::Enter(name); }, "", true});
    return items;
}
DEBUG_PAGE("Level editor", ListLevelsToEdit);

void FightQuest(const std::string& id) {
    // The private server is given the quest before the start, so that it is there when the fight
    // begins.
    PrivateServer::Get().Give("Quest_" + id);
    QuestShortcut::Start(id);
}

/// Makes it the only quest of the story that the player has ever had.
void TellQuest(const QuestData& quest) {
    // The whole story progress is replaced by a fresh one, and this is saved below. What the
    // player had reached in the story is lost.
    StoryProgress::Get() = {};
    StoryProgress::Begin(quest);
    PlayerInfoScript::SaveGR();
}

std::vector<DebugItem> ListQuests() {
    std::vector<DebugItem> items;
    for (const QuestData* quest : QuestDataManager::Instance().GetDatabase()) {
        const std::string id = quest->ID;
        if (quest->IsQuest()) items.push_back({id, [quest] { TellQuest(*quest); }});
        if (!quest->IsTask && !quest->GetWaves().empty()) items.push_back({id, [id] { FightQuest(id); }, "", true});
    }
    return items;
}
DEBUG_PAGE("Quests", ListQuests);

void OpenScreen(std::string_view shortName) {
    // Only a template with a UIScreen can be pushed by itself. For others the exception's text
    // becomes the menu's message, and the menu stays open.
    if (!UITemplates::GetTemplateComponent<UIScreen>(shortName))
        Throw("It is a part of other screens; --screen {} shows it alone.", shortName);
    UIManager::Instance()->QueuePush(shortName);
}

std::vector<DebugItem> ListScreens() {
    std::vector<DebugItem> items;
    for (const UITemplates::Registration& screen : UITemplates::GetRegistrations()) {
        const std::string name(screen.shortName);
        // A registration that brings a function to fill in a sample is left out. The rest may
        // still hold parts that are no screens, which OpenScreen turns down.
        if (!screen.fillSample) items.push_back({name, [name] { OpenScreen(name); }, "", true});
    }
    return items;
}
DEBUG_PAGE("Screens", ListScreens);

}  // namespace
