#include "engine/templates/Fields.h"
#include "frontend/navigation/MenuScreens.h"
#include "modes/events/EventSamples.h"
#include "modes/events/EventScreens.h"
#include "modes/events/RBEManager.h"
#include "modes/events/tiles/RBETiles.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Lists the live events that run for this player.
class RBEEventListController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list);
        ACTIONS(f, OnClickEventTile);
    }

    Routine PushRoutine(ScreenInfo info) override {
        RBEManager::Instance()->RBEDataUpdated.Connect(this, &RBEEventListController::ShowEvents);
        ShowEvents();
        co_await UIScreen::PushRoutine(info);
    }

    // The player may have looked at an event, or claimed a reward.
    void OnFocus() override {
        list->Refresh();
        UIScreen::OnFocus();
    }

private:
    void ShowEvents() {
        list->Show<RBEEventListTileScript>(
            RBEManager::Instance()->GetLiveEvents(RBEEventData::valueRegularRBEPlacement),
            &RBEEventListTileScript::Populate, {.tile = "rbe_event_list_tile"});
    }

    void OnClickEventTile(Ref<RBEEventListTileScript> tile) {
        RBEManager::Instance()->OpenEventDetails(tile->GetEvent()->ID);
    }

    Ref<TileList> list;
};

ScreenInfo MakeListSample() {
    MakeSampleEvent();
    return {};
}

}  // namespace

SCREEN("frontEnd_rbe_event_list", RBEEventListController, MakeListSample);
MENU(RBEEvent, "frontEnd_rbe_event_list", MenuAccess::WithRank);
