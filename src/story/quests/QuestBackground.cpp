#include "core/events/GlobalEvent.h"
#include "engine/canvas/Image.h"
#include "engine/scene/ComponentClass.h"
#include "engine/templates/Fields.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "resources/loading/ShowPicture.h"
#include "story/quests/QuestProgression.h"
#include "story/quests/StoryProgress.h"

namespace {

/// Shows where the current chapter of the story plays. Without one, what lies behind it stays.
class QuestBackground : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, bgImage, usualScene);
    }

    void OnFirstFrame() override {
        for (const char* event : {"QUEST_BEGIN", "CHECK_BADGES"})
            GlobalEvent::AddListener(event, this, [this](const EventInfo&) { Refresh(); });
        Refresh();
    }

private:
    void Refresh() {
        const QuestProgression::Ids active =
            PlayerInfoScript::IsReady() ? StoryProgress::Get().GetActiveMainQuestIDs() : QuestProgression::Ids();
        const std::string path =
            active.empty() ? "" : QuestDataManager::Instance().GetData(active.front())->FrontEndBackground;
        usualScene->SetActive(path.empty());
        if (std::exchange(shownPath, path) != path) ShowPicture(path, bgImage);
    }

    Ref<Image> bgImage;
    Ref<SceneObject> usualScene;
    std::optional<std::string> shownPath;
};
COMPONENT(QuestBackground);

}  // namespace
