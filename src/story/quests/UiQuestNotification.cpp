#include "core/events/GlobalEvent.h"
#include "engine/scene/ComponentClass.h"
#include "modes/pve/tables/QuestData.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/overlays/ToastController.h"

namespace {

/// Announces a new quest when a scene of the story asks for it with the global event "QUEST_SHOW". Without an id of
/// its own, that means the quest that has begun last.
class UiQuestNotification : public Component {
public:
    void OnCreate() override {
        GlobalEvent::AddListener("QUEST_BEGIN", this, [this](const EventInfo& event) { Remember(event); });
        GlobalEvent::AddListener("QUEST_SHOW", this, [this](const EventInfo& event) {
            Remember(event);
            ShowQuest();
        });
    }

private:
    void Remember(const EventInfo& event) { lastQuestId = event.Get<std::string>(0).value_or(lastQuestId); }

    void ShowQuest() const {
        const QuestData* quest = QuestDataManager::Instance().GetData(lastQuestId, AllowNull);
        const Ref<ToastController> toasts = ToastController::Instance();
        if (!quest || !toasts) return;
        const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(quest->CharacterName);
        toasts->Show({.configName = quest->IsSideQuest ? "NewSideQuest" : "NewQuest",
                      .text = quest->QuestTitle,
                      .portrait = poster ? poster->PortraitTexture : ""});
    }

    std::string lastQuestId;
};
COMPONENT(UiQuestNotification);

}  // namespace
