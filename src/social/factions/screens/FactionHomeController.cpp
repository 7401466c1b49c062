#include "engine/templates/Fields.h"
#include "frontend/navigation/MenuScreens.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/SampleFaction.h"
#include "social/feud/IFeud.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The home of the player's faction, with tabs for its chat, its members and those who want to join.
class FactionHomeController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, tabManager);
    }

    void Setup() override {
        AllianceManager::Instance()->changed.Connect(this, &FactionHomeController::UpdateRequestTab);
        tabManager->onDynamicTabsGenerated.Connect(this, &FactionHomeController::UpdateRequestTab);
    }

    void PostPush() override {
        UIScreen::PostPush();
        Neighbour<IFeud>().StartFactionPageLesson();
    }

    void OnFocus() override {
        UIScreen::OnFocus();
        tabManager->OnFocus();
    }

    void OnLostFocus() override {
        UIScreen::OnLostFocus();
        tabManager->OnLostFocus();
    }

private:
    static constexpr int requestTab = 2;

    /// Only a faction that lets people in on request has that tab, and one in which somebody still waits.
    void UpdateRequestTab() {
        const Ref<AllianceManager> factions = AllianceManager::Instance();
        const AlliancePtr& faction = factions->GetPlayerAlliance();
        if (!faction || !tabManager->IsTabReady()) return;
        const bool hasRequests =
            faction->RecruitmentStatus == AllianceData::FACTION_TYPE_ID_REQUEST || !faction->PendingJoinUserIds.empty();
        tabManager->GetTabs()[requestTab].genericTabButtonScript->GetObject().SetActive(hasRequests);
        tabManager->SetStackCount(requestTab, factions->GetPendingJoinRequestCount());
    }

    Ref<UITabManager> tabManager;
};

/// Where a player without a faction looks for one or founds his own.
class FactionJoinHubViewController : public UIScreen {};

}  // namespace

SCREEN("frontEnd_allianceMain", FactionHomeController, MakeFactionSample);
SCREEN("frontEnd_allianceNoAlliance", FactionJoinHubViewController, MakeFactionSample);
MENU(Alliance, "frontEnd_allianceMain", MenuAccess::WithRank);
MENU(No_Alliance, "frontEnd_allianceNoAlliance");
