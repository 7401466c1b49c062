/*
 * Lists the applicants of the player's faction and can turn all of them away at once. Refresh
 * fills the list and the button, both when the tab is populated and whenever factions change.
 * Rejecting all runs as a routine that sends one request after another and leaves the display to
 * Refresh.
 */
#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "services/platform/IAgeGate.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/PlayerContextualMenu.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "social/factions/tiles/FactionMemberTileController.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Whether the server would answer the same for the next applicant. It is 0 if no answer came.
bool WouldRecur(int errorCode) {
    // These errors concern the player or the connection and not the applicant, so trying the next
    // one would be pointless.
    return errorCode == 0 || errorCode == ErrorCode::RoleForbidsIt || errorCode == ErrorCode::HasNoFaction;
}

/// Those who want to join the player's faction. Whoever may let them in decides here.
class FactionRequestTabViewController : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, list, btnRejectAll);
        ACTIONS(f, OnClickRejectAll, OnClickMemberTile);
    }

    void Setup() override {
        AllianceManager::Instance()->changed.Connect(this, &FactionRequestTabViewController::Refresh);
    }
    void Populate(const ScreenInfo&) override { Refresh(); }

private:
    void Refresh() {
        const Ref<AllianceManager> factions = AllianceManager::Instance();
        const AlliancePtr& faction = factions->GetPlayerAlliance();
        // The change may be that the player has just left his faction, and then there is nothing
        // to list.
        if (!faction) return;
        const std::vector<AllianceUserPtr> applicants = factions->GetApplicants();
        const bool mayDecide = factions->GetPermissions().MemberAccept;
        const bool hasRoom = !faction->IsFull();
        // Players who are too young for social networks see nothing that others have written.
        const bool isLocked = Neighbour<IAgeGate>().IsSocialNetworkLocked();
        const auto texts = isLocked ? std::map<std::string, std::string>() : faction->ApplicationTexts;
        // Captures copies, as the tiles may be filled after Refresh has returned and its local
        // variables are gone. Applicants without a text get an empty one, which under the age lock
        // applies to all.
        const auto fill = [=](FactionMemberTileController& tile, const AllianceUserPtr& applicant) {
            const auto text = texts.find(applicant->Id);
            tile.PopulateAsApplicant(applicant, text == texts.end() ? "" : text->second, mayDecide, hasRoom);
        };
        const std::string title = FillText("!!FACTION_MEMBERS", {faction->MemberCount, faction->MaxMemberCount});
        list->Show<FactionMemberTileController>(applicants, fill, {.title = title});
        // Needs both the right to decide and somebody to reject.
        btnRejectAll->GetObject().SetActive(mayDecide && !applicants.empty());
        btnRejectAll->GetComponentInChildren<Plate>()->SetCaption(
            FillText("!!BUTTON_REJECT_ALL", {{"count", applicants.size()}}));
    }

    void OnClickMemberTile(Ref<FactionMemberTileController> tile) {
        PlayerContextualMenu::ShowPlayerProfile(tile->GetUserData()->Id, true);
    }

    void OnClickRejectAll() {
        // A second tap while the routine runs is ignored. Otherwise two routines would send
        // rejections for the same applicants.
        if (!rejecting.IsActive()) rejecting = StartRoutine(RejectAll());
    }

    Routine RejectAll() {
        // A list of its own, since the faction's applicants can change while the routine waits for
        // the server.
        const std::vector<AllianceUserPtr> applicants = AllianceManager::Instance()->GetApplicants();
        for (const AllianceUserPtr& applicant : applicants) {
            const auto op = FactionActions::MakeChange(RejectApplicationRequest{applicant->Id});
            // Waits for each answer before the next request. If the second of three applicants
            // fails for a reason of his own, the third still gets his rejection. If the role
            // forbids it, the routine ends there.
            co_await op->SendAndBlock();
            // One who cannot be sent away, as he has found another faction meanwhile, holds up nobody else.
            if (!op->succeeded && WouldRecur(op->errorCode)) co_return;
        }
    }

    Ref<TileList> list;
    Ref<Button> btnRejectAll;
    RoutineHandle rejecting;
};

}  // namespace

SCREEN("frontEnd_factionhub_request_tab", FactionRequestTabViewController, MakeFactionSample);
