#include "devtools/menu/DebugPage.h"
#include "engine/base/Log.h"
#include "tutorial/TutorialController.h"
#include "tutorial/tables/TutorialDataManager.h"

namespace {

void StartLesson(const std::string& id) {
    const Ref<TutorialController> tutorial = TutorialController::Instance();
    tutorial->GetRunner().StopAll();
    tutorial->GetRunner().ResetBlock(id);
    if (!tutorial->StartTutorialBlock(id, true))
        Throw("It cannot start here. It plays on: {}",
              TutorialDataManager::Instance().GetBlocks(id).front()->PlayerLocation());
}

std::vector<DebugItem> ListLessons() {
    const Ref<TutorialController> tutorial = TutorialController::Instance();
    if (!tutorial) return {};
    std::vector<DebugItem> items;
    const std::string running = tutorial->GetCurrentStateId();
    if (!running.empty()) items.push_back({"Stop " + running, [tutorial] { tutorial->GetRunner().StopAll(); }});
    for (const std::string& id : TutorialDataManager::Instance().GetBlockIds())
        items.push_back({id, [id] { StartLesson(id); }, "", true});
    return items;
}
DEBUG_PAGE("Lessons", ListLessons);

}  // namespace
