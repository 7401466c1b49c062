/*
 * Offers injured superstars for healing by the faction and lets lessons point at them.
 * ShowPatients builds the list of patients from the inventory, leaving out those already asked
 * for, and fills the tiles and the counter. It runs at the opening, when the heal requests change
 * and when OnFrame finds that somebody has recovered. The lesson functions at the end find the
 * open screen through UIManager and read the same list, so places in it always follow the current
 * order.
 */
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/SampleFaction.h"
#include "superstars/rules/WrestlerItem.h"
#include "tutorial/TutorialTargets.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Lists the injured superstars whom the player's faction can heal, the strongest first. A tap asks it to.
class FactionRequestHelpController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, mScroller, mPIPAvailability);
    }

    Routine PushRoutine(ScreenInfo info) override {
        AllianceManager::Instance()->healRequestsChanged.Connect(this, &FactionRequestHelpController::ShowPatients);
        ShowPatients();
        co_await PopupContentScreen::PushRoutine(info);
    }

    // Superstars recover while the player looks.
    void OnFrame() override {
        PopupContentScreen::OnFrame();
        // One recovered patient is enough to rebuild the list. The new list holds injured ones
        // only, so the next frame finds nothing to do. An empty list passes the test as well and
        // isn't rebuilt every frame.
        if (!std::ranges::all_of(patients, [](const WrestlerPtr& patient) { return patient->IsInjured(); }))
            ShowPatients();
    }

    // Lessons point at a patient by his place. The screen remembers whom they have meant.

    Ref<SceneObject> GetInjuredSS(int place) {
        // The place comes from a lesson and may lie outside the list, which can shrink at any
        // time.
        if (place < 0 || place >= std::ssize(patients)) return nullptr;
        // Remembered before the search for the tile, so that the patient is known even if no tile
        // shows him at the moment.
        tut_ss_id = patients[place]->Form->ID;
        for (const Ref<WrestlerTileScript>& tile : mScroller->GetTiles<WrestlerTileScript>()) {
            if (tile->Wrestler == patients[place]) return &tile->GetObject();
        }
        return nullptr;
    }
    /// His tile may be out of view.
    bool IsTUT_SS_StillInjured() const {
        // Patients who have been asked for leave the list just as recovered ones do, so false can
        // mean either. The form's ID is compared because places shift whenever the list is
        // rebuilt.
        return std::ranges::any_of(patients, [&](const auto& patient) { return patient->Form->ID == tut_ss_id; });
    }

private:
    // Apart from being injured, he must not be in a fight card or a faction feud, and no open
    // request of the player may name him already.
    static bool CanBeOffered(const WrestlerPtr& wrestler) {
        const auto isAskedFor = [&](const HealRequest& request) { return request.wrestlerId == wrestler->Form->ID; };
        return wrestler->IsInjured() && !wrestler->InFightCard && !wrestler->InFactionFeud &&
               std::ranges::none_of(AllianceManager::Instance()->GetOwnHealRequests(), isAskedFor);
    }

    void ShowPatients() {
        patients.clear();
        std::ranges::copy_if(GRResourceData::Current().GetWrestlers(), std::back_inserter(patients), CanBeOffered);
        // Equal talents keep their order from the inventory, so tiles don't swap places when the
        // list is rebuilt.
        std::ranges::stable_sort(patients, std::greater(),
                                 [](const WrestlerPtr& patient) { return patient->Talent(); });
        mScroller->Show<WrestlerTileScript>(patients, [this](WrestlerTileScript& tile, const WrestlerPtr& patient) {
            tile.TileMode = WrestlerTileMode::RosterInventory;
            tile.OnClickCallback = {this, &FactionRequestHelpController::OnPortraitClicked};
            tile.Populate(patient);
        });
        const int slots = MiscParams::HealRequestSlotCount();
        const int used = static_cast<int>(AllianceManager::Instance()->GetOwnHealRequests().size());
        // More requests than slots would give a negative number: with 3 slots and 4 requests it
        // shows 0 and not -1.
        mPIPAvailability->SetText(
            FillText("!!FACTION_HELP_AVAILABILITY", {{"available", std::max(slots - used, 0)}, {"max", slots}}));
    }

    // The list isn't touched here. The patient disappears when healRequestsChanged brings
    // ShowPatients back.
    void OnPortraitClicked(Ref<WrestlerTileScript> tile) { FactionActions::SendHealRequest(tile->Wrestler->Form->ID); }

    Ref<TileList> mScroller;
    Ref<Label> mPIPAvailability;

    std::vector<WrestlerPtr> patients;
    /// The form at which a lesson has last pointed.
    std::string tut_ss_id;
};

Ref<FactionRequestHelpController> FindOpenScreen() {
    return UIManager::Instance()->GetScreen<FactionRequestHelpController>();
}

/// "injured_ss:0" is the strongest patient.
TutorialTargets::Things FindPatient(std::string_view place) {
    const auto screen = FindOpenScreen();
    // A closed screen, a place outside the list and a patient without a tile all end as an empty
    // result.
    const auto patient = screen ? screen->GetInjuredSS(QZUtils::ParseInvariantDefault<int>(place)) : nullptr;
    return patient ? TutorialTargets::Things{patient} : TutorialTargets::Things();
}
const TutorialTargetKeywords patientTargets{{"injured_ss", FindPatient}};

// Holds as soon as the remembered patient has left the list, and also when the screen is closed,
// so a lesson doesn't wait for a screen that is gone.
bool IsHelpAskedFor(const TutorialArguments&) {
    const auto screen = FindOpenScreen();
    return !screen || !screen->IsTUT_SS_StillInjured();
}
const TutorialConditions patientConditions{{"IsHelpAskedFor", IsHelpAskedFor}, {"IsStillSSInjured", IsHelpAskedFor}};

ScreenInfo MakePatientsSample() {
    MakeSampleFaction();
    // Nobody would be listed without injuries, so all superstars lose their health.
    for (const WrestlerPtr& wrestler : GRResourceData::Current().GetWrestlers()) {
        wrestler->SetCurrentHP(0);
    }
    return {};
}

}  // namespace

SCREEN("frontEnd_faction_ss_heal_request", FactionRequestHelpController, MakePatientsSample);
