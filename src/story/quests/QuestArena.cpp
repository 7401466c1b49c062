#include "battle/GameStateData.h"
#include "battle/board/tables/LevelData.h"
#include "battle/fight/scene/Ring.h"
#include "engine/templates/Fields.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "story/quests/QuestProgression.h"
#include "story/quests/StoryProgress.h"

namespace {

/// Puts the levels into the arena of the story's current chapter. Without one, hard levels have an arena of their own.
class QuestArena : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, hardArena);
    }

    void OnCreate() override {
        if (!PlayerInfoScript::IsReady()) return;
        const std::string arena = FindArena();
        if (!arena.empty()) StartRoutine(ShowArena(arena));
    }

private:
    Routine ShowArena(std::string arena) {
        co_await Ring::DownloadArena(arena);
        GetComponent<Ring>()->LoadArena(arena);
    }

    std::string FindArena() const {
        const QuestProgression::Ids chapters = StoryProgress::Get().GetActiveMainQuestIDs();
        if (!chapters.empty()) return QuestDataManager::Instance().GetData(chapters.front())->BattleBG;
        return LevelData::IsShownAsHard(GameStateData::Current().CurrentLevelData) ? hardArena : "";
    }

    std::string hardArena;
};
COMPONENT(QuestArena);

}  // namespace
