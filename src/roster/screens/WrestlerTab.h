#pragma once

#include "engine/base/Hold.h"
#include "superstars/rules/IWrestlerOwner.h"
#include "ui/framework/menus/UITabScreen.h"

/// A page of the hub about the wrestler of its parameter "wrestler". It is shown anew whenever the server has changed
/// a wrestler or the inventory, once for a whole reply.
class WrestlerTab : public UITabScreen {
public:
    void Populate(const ScreenInfo& info) override;
    void OnLateFrame() override;

protected:
    /// Runs before `Refresh` when the page turns to another wrestler.
    virtual void OnWrestlerChosen() {}
    virtual void Refresh() = 0;
    /// For a presentation: while this is held, the page is refreshed only by its own calls.
    Hold KeepShown();

    WrestlerPtr wrestler;

private:
    void OnInventoryChanged(bool) { isStale = true; }
    void OnWrestlerChanged(const WrestlerPtr&) { isStale = true; }
    void RefreshIfStale();

    bool isStale = false;
    bool isPresenting = false;
};
