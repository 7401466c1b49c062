#include "roster/LineupHost.h"

#include "ui/framework/screens/UIManager.h"

LineupHost* LineupHost::Find() {
    if (!FindFirst<LineupHost>()) return nullptr;
    const UIManager& screens = *UIManager::Instance();
    for (int index = 0; index < screens.GetScreenCount(); ++index) {
        if (auto* host = dynamic_cast<LineupHost*>(screens.GetScreen(index).Get())) return host;
    }
    return nullptr;
}
