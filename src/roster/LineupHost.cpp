/*
 * Finds the open line-up screen by walking the screen stack from index 0, and edits its line-up as
 * a copy that is handed back whole.
 */
#include "roster/LineupHost.h"

#include "ui/framework/screens/UIManager.h"

LineupHost* LineupHost::Find() {
    // Spares the walk when no host is alive.
    if (!FindFirst<LineupHost>()) return nullptr;
    const UIManager& screens = *UIManager::Instance();
    for (int index = 0; index < screens.GetScreenCount(); ++index) {
        if (auto* host = dynamic_cast<LineupHost*>(screens.GetScreen(index).Get())) return host;
    }
    return nullptr;
}

bool LineupHost::Place(const WrestlerPtr& wrestler, int slot) {
    std::vector<WrestlerPtr> lineup = GetLineup();
    if (slot < 0 || slot >= std::ssize(lineup)) return false;
    // Clears his old slot first: placing C in slot 0 of A, B, C gives C, B, empty.
    std::ranges::replace(lineup, wrestler, WrestlerPtr());
    lineup[slot] = wrestler;
    SetLineup(std::move(lineup));
    return true;
}
