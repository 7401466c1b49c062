#include "roster/IRosterHub.h"

#include "superstars/stage/FrontEndWrestlerController.h"
#include "ui/framework/screens/UIManager.h"

void IRosterHub::OpenCharacterHub(WrestlerPtr wrestler) {
    UIManager::Instance()->QueuePush(std::string(screenName), ScreenInfo().Add("wrestler", std::move(wrestler)));
}

Ref<FrontEndWrestlerController> IRosterHub::GetStage() const {
    return nullptr;
}
