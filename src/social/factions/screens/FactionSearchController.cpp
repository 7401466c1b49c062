// The list of factions that one can look into, on a screen of its own and on the first tab for a player without one.

#include "core/text/FillText.h"
#include "core/util/QelRandom.h"
#include "core/util/Strings.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/InputField.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerInfoScript.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/PlayerContextualMenu.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/tiles/FactionTiles.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Shows some of the factions that are open to newcomers, or those with a name that the player looks for.
class FactionSearchView : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, searchField, cancelButton, list, defaultFactionsShown);
        ACTIONS(f, OnClickSearch, OnClickCancelSearch, OnClickFactionTile);
    }

    void OnFirstFrame() override {
        // Fills the list with open factions before the player has typed anything.
        if (PlayerInfoScript::IsReady()) Search("");
    }

private:
    // A text of nothing but blanks becomes empty by trimming and so brings back the open factions.
    void OnClickSearch() { Search(std::string(Trim(searchField->GetText()))); }

    void OnClickCancelSearch() {
        // Clears the field as well, so that it doesn't show a name that the list no longer
        // follows.
        searchField->SetText("");
        Search("");
    }

    /// Without a name it shows factions that are open.
    void Search(std::string name) {
        // Cancelling makes sense during a search by name only, so the button is hidden for the
        // open factions.
        cancelButton->SetActive(!name.empty());
        searching = StartRoutine(name.empty() ? ShowOpenFactions() : ShowFactionsNamed(name));
    }

    Routine ShowOpenFactions() {
        const auto op = MakeOp(GetOpenAlliancesRequest());
        co_await op->SendAndBlock();
        // A failed request leaves the list as it was.
        if (!op->succeeded) co_return;
        const int count = static_cast<int>(op->reply.records.size());
        // Picks a random stretch of the reply, so that different factions get a chance to be seen.
        // With 50 records and 20 to show, the start is drawn from 30 values, and the stretch fits
        // even from the last of them. With 12 records the difference is negative, the 1 leaves 0
        // as the only start, and all 12 are shown. An empty reply gives an empty list.
        const int first = QelRandom::GetRandomIndex(std::max(count - defaultFactionsShown, 1));
        ShowFactions(std::span(op->reply.records).subspan(first).first(std::min(count, defaultFactionsShown)),
                     "!!GUILDS_RECOMMENDED");
    }

    // Takes the name by value, because the routine goes on after Search has returned and needs it
    // for the title once the answer is there.
    Routine ShowFactionsNamed(std::string name) {
        const auto op = MakeOp(GetAllAlliancesByNameRequest{name});
        co_await op->SendAndBlock();
        if (!op->succeeded) co_return;
        ShowFactions(op->reply.records, FillText("!!FACTION_SEARCH_RESULTS", {name}));
    }

    /// The player's own faction is left out.
    void ShowFactions(std::span<const FactionRecord> records, std::string title) {
        const Ref<AllianceManager> factions = AllianceManager::Instance();
        std::vector<AlliancePtr> shown;
        for (const FactionRecord& record : records) {
            // Goes from the record to the object that AllianceManager holds for this ID. The
            // comparison below is one of pointers and works because both sides come from the
            // manager.
            const AlliancePtr faction = factions->FindAllianceData(record.faction.ID);
            if (faction != factions->GetPlayerAlliance()) shown.push_back(faction);
        }
        list->Show<FactionTileController>(std::move(shown), &FactionTileController::Populate, {.title = title});
    }

    void OnClickFactionTile(Ref<FactionTileController> tile) {
        PlayerContextualMenu::ShowFaction(tile->GetFaction()->ID);
    }

    Ref<InputField> searchField;
    Ref<SceneObject> cancelButton;
    Ref<TileList> list;
    // The most open factions shown at once. It is among the described fields, so 20 is merely the
    // default. Searches by name aren't cut to it.
    int defaultFactionsShown = 20;
    RoutineHandle searching;
};
COMPONENT(FactionSearchView);

// Neither this screen nor the tab below adds behaviour of its own. The searching is done by
// FactionSearchView, which is a component so that both can use it.
class FactionSearchController : public UIScreen {};
class FactionJoinViewController : public UITabScreen {};

}  // namespace

SCREEN("frontEnd_allianceSearch", FactionSearchController, MakeFactionSample);
SCREEN("frontEnd_allianceSearch_tab", FactionJoinViewController, MakeFactionSample);
