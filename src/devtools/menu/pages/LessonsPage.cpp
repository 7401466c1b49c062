/*
 * Lists the tutorial's lessons so that each can be started, and adds items to stop, complete or
 * skip the running one and to forget lessons or tips. Everything goes through the
 * TutorialController; without it the page is empty. A lesson that cannot start throws, and the
 * menu shows the text as its message.
 */
#include <fmt/ranges.h>

#include "devtools/menu/DebugPage.h"
#include "engine/base/Log.h"
#include "tutorial/PopupTipsController.h"
#include "tutorial/TutorialController.h"
#include "tutorial/tables/TutorialDataManager.h"

namespace {

void StartLesson(const std::string& id) {
    const Ref<TutorialController> tutorial = TutorialController::Instance();
    // Whatever runs is stopped and the lesson's own progress is reset before the start, so that a
    // lesson already played can be played again.
    tutorial->GetRunner().StopAll();
    tutorial->GetRunner().ResetBlock(id);
    if (!tutorial->StartTutorialBlock(id, true))
        Throw("It cannot start here. It plays on: {}",
              TutorialDataManager::Instance().GetBlocks(id).front()->PlayerLocation());
}

void ForgetTips() {
    // Logged before the save is cleared, because the list could not be read from it afterwards.
    Log::Info("These tips had been shown: {}", fmt::join(PopupTipsController::ViewedList(), ", "));
    PopupTipsController::ClearSave();
}

std::vector<DebugItem> ListLessons() {
    const Ref<TutorialController> tutorial = TutorialController::Instance();
    if (!tutorial) return {};
    std::vector<DebugItem> items;
    // These names carry the running block or state. If the lesson has moved on since the page was
    // shown, the clicked name is no longer found, so the menu refreshes the list instead of
    // skipping a different state.
    if (const TutorialState* running = tutorial->GetRunner().GetCurrent()) {
        items.push_back({"Stop " + running->BlockId, [tutorial] { tutorial->GetRunner().StopAll(); }});
        items.push_back({"Complete " + running->BlockId, [tutorial] { tutorial->GetRunner().FinishTutorial(); }});
        items.push_back({"Skip " + running->ID, [tutorial] { tutorial->AdvanceTutorialState(); }});
    }
    items.push_back({"Complete all lessons", [tutorial] { tutorial->CompleteAllTutorials(); }});
    items.push_back({"Forget all lessons", [tutorial] { tutorial->ResetAllTutorials(); }});
    items.push_back({"Forget all tips", ForgetTips});
    items.push_back({"End of the first-time experience", [tutorial] { tutorial->ShowEndOfTutorial(); }, "", true});
    // The only items here named by a bare ID. They fold the menu up, so that the lesson can be
    // seen.
    for (const std::string& id : TutorialDataManager::Instance().GetBlockIds())
        items.push_back({id, [id] { StartLesson(id); }, "", true});
    return items;
}
DEBUG_PAGE("Lessons", ListLessons);

}  // namespace
