#include "roster/IRosterHub.h"

#include "ui/framework/screens/UIManager.h"

void IRosterHub::OpenCharacterHub(WrestlerPtr wrestler) {
    UIManager::Instance()->QueuePush(std::string(screenName), ScreenInfo().Add("wrestler", std::move(wrestler)));
}
