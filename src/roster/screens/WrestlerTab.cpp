/*
 * Gathers the update signals of the inventory and the wrestlers in one flag, so that however many
 * arrive before a late frame, the page is refreshed once. KeepShown puts that off until its Hold
 * is released.
 */
#include "roster/screens/WrestlerTab.h"

#include "profile/inventory/GRResourceData.h"
#include "ui/framework/screens/ScreenInfo.h"

void WrestlerTab::Populate(const ScreenInfo& info) {
    GRResourceData::Current().onProcessInventoryUpdate.Connect(this, &WrestlerTab::OnInventoryChanged);
    GRResourceData::Current().onWrestlerUpdated.Connect(this, &WrestlerTab::OnWrestlerChanged);
    if (const auto shown = info.Get<WrestlerPtr>("wrestler"); shown != wrestler) {
        wrestler = shown;
        OnWrestlerChosen();
    }
    isStale = true;
    RefreshIfStale();
}

void WrestlerTab::OnLateFrame() {
    RefreshIfStale();
}

Hold WrestlerTab::KeepShown() {
    isPresenting = true;
    return Hold(Callback<>(this, [this] { isPresenting = false; }));
}

void WrestlerTab::RefreshIfStale() {
    // The order matters: during a presentation the flag must stay set, or the update would be
    // lost.
    if (!isPresenting && std::exchange(isStale, false)) Refresh();
}
