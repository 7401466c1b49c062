#include "battle/board/tables/LevelData.h"
#include "core/events/GlobalEvent.h"
#include "engine/canvas/Image.h"
#include "engine/scene/ComponentClass.h"
#include "engine/templates/Fields.h"
#include "frontend/navigation/TopMenuController.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "story/quests/QuestProgression.h"
#include "story/quests/StoryProgress.h"

namespace {

/// Shows where the current chapter of the story plays. Without one, hard levels have a scene of their own, and
/// otherwise the usual one stays.
class QuestBackground : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, bgImage, usualScene, hardScene);
    }

    void OnFirstFrame() override {
        for (const char* event : {"QUEST_BEGIN", "CHECK_BADGES"})
            GlobalEvent::AddListener(event, this, [this](const EventInfo&) { Refresh(); });
        if (const Ref<TopMenuController> topBar = TopMenuController::Instance())
            topBar->gains->levelPresented.Connect(this, &QuestBackground::Refresh);
        Refresh();
    }

private:
    std::string FindScene() const {
        const QuestProgression::Ids chapters = StoryProgress::Get().GetActiveMainQuestIDs();
        if (!chapters.empty()) return QuestDataManager::Instance().GetData(chapters.front())->FrontEndBackground;
        LevelProgress progress = GRPlayerData::Current().GetLevelProgress();
        progress.currentLevel = GRPlayerData::Current().LastLevel();
        return LevelData::IsShownAsHard(LevelDataManager::Instance().GetLevelDataWithToC(progress)) ? hardScene : "";
    }

    void Refresh() {
        const std::string path = PlayerInfoScript::IsReady() ? FindScene() : "";
        if (std::exchange(shownPath, path) == path) return;
        // The usual scene stands in until the picture is there, and stays if there is none.
        usualScene->SetActive(true);
        ShowPicture(
            path, bgImage,
            {.loaded = {this, [this](const SpritePtr& picture) { usualScene->SetActive(!picture); }}, .fadeInTime = 0});
    }

    Ref<Image> bgImage;
    Ref<SceneObject> usualScene;
    std::string hardScene;
    std::optional<std::string> shownPath;
};
COMPONENT(QuestBackground);

}  // namespace
