// Where the details of a faction are shown: in a popup above any screen, and on a tab of the player's own faction.

#include "engine/templates/Fields.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/screens/FactionDetailsView.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Shows the faction of its parameter "faction". It closes when the player joins or leaves one.
class FactionDetailsController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, view);
    }

    void Setup() override {
        view->joined.Connect(this, &FactionDetailsController::CloseScreen);
        AllianceManager::Instance()->membershipChanged.Connect(this, &FactionDetailsController::CloseScreen);
    }

    Routine PushRoutine(ScreenInfo info) override {
        view->Populate(info.Get<AlliancePtr>("faction"));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<FactionDetailsView> view;
};

/// The player's own faction.
class FactionDetailsTabViewController : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, view);
    }

    void Populate(const ScreenInfo&) override { view->Populate(AllianceManager::Instance()->GetPlayerAlliance()); }

private:
    Ref<FactionDetailsView> view;
};

}  // namespace

SCREEN("frontEnd_allianceDetail", FactionDetailsController, MakeFactionSample);
SCREEN("frontEnd_allianceDetail_ViewOnly", FactionDetailsController, MakeFactionSample);
SCREEN("frontEnd_factionhub_detail_tab", FactionDetailsTabViewController, MakeFactionSample);
