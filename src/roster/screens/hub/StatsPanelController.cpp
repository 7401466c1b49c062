/*
 * Fills a sheet about the current wrestler and keeps it in step with the profile. A check in each
 * frame notices when the profile points to a different wrestler and fills the sheet anew. Changes
 * to the wrestler already shown come in through the profile's update signal, which refills the
 * sheet and adds an effect if the level has risen. Both paths end in Show, which stores the
 * wrestler and level that the next check compares against.
 */
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/effects/Effect.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/SampleRoster.h"
#include "roster/screens/hub/RaiseLevelTutorial.h"
#include "roster/tiles/SmallTiles.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "roster/tiles/cards/HealthInfoGroup.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The template lists its gem stats in this order.
constexpr WrestlerStat gemStats[] = {WrestlerStat::ATK, WrestlerStat::PWR, WrestlerStat::AGI,
                                     WrestlerStat::TEC, WrestlerStat::RES, WrestlerStat::CHT};

/// A sheet about the player's current wrestler that any screen may hold: `{"use": "roster/stats-panel"}`.
/// It follows the profile by itself.
class StatsPanelController : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, tile, wrestlerName, wrestlerTitle, level, talent, classAndEra, bio, stats, health, crests);
        FIELDS(f, crestTemplate, posterBadge);
    }

    void OnFrame() override {
        const WrestlerPtr current = GRResourceData::Current().GetCurrentWrestler();
        // With no current wrestler the sheet keeps what it last showed, and the tutorial is not
        // updated either.
        if (!current) return;
        if (current != wrestler) Show(current);
        tutorial.Update(*this, shownLevel);
    }

private:
    void OnWrestlerUpdated(const WrestlerPtr& updated) {
        if (updated != wrestler) return;
        // This must run before Show, which overwrites shownLevel. When 9 is on the sheet and the
        // update brings 10, the effect appears; an update at the same level only refills.
        if (updated->Level() > shownLevel) Effect::Spawn("confetti", GetObject(), level->GetTransform().GetPosition());
        Show(updated);
    }

    void Show(WrestlerPtr newWrestler) {
        GRResourceData::Current().onWrestlerUpdated.Connect(this, &StatsPanelController::OnWrestlerUpdated);
        // The parameter is empty after this move, so everything below reads the member.
        wrestler = std::move(newWrestler);
        shownLevel = wrestler->Level();
        const SSGroupData& group = *wrestler->Form->SSGroup;
        tile->Populate(wrestler);
        health->Populate(wrestler);
        wrestlerName->SetText(group.Name);
        wrestlerTitle->SetText(group.Title);
        bio->SetText(QelLocalization::Get(group.Bio));
        level->SetText(FillText("!!STATS_LEVEL", {shownLevel, wrestler->MaxLevel()}));
        talent->SetText(FillText("!!STATS_TALENT", {wrestler->Talent()}));
        // Labels and stats are paired by position, and at() throws if the template lists fewer
        // labels than there are stats here.
        for (size_t index = 0; index < std::size(gemStats); ++index)
            stats.at(index)->SetText(QelLocalization::GetFormattedNumber(wrestler->GetStat(gemStats[index])));
        posterBadge->SetCount(GRResourceData::Current().GetTotalPosterCount());
        ShowMemberships();
    }

    void ShowMemberships() {
        // Show runs again on updates, so the old crests have to go before new ones are added.
        for (const auto crest : crests->GetComponentsInChildren<EraAndStableTileScript>()) Destroy(crest->GetObject());
        std::string names;
        for (const EraAndStableData* row : wrestler->Form->Stables) {
            // Skipped rows get neither a crest nor a place in the text.
            if (!row || row->ID.starts_with("Rarity_")) continue;
            crestTemplate.Instantiate(crests)->Populate(*row);
            // The other rows all get a crest, but only these are named. Names A and B give "A /
            // B", and the separator is left out before the first.
            if (row->ID.starts_with("Color") || row->ID.starts_with("Era"))
                names += (names.empty() ? "" : " / ") + QelLocalization::Get(row->Name);
        }
        classAndEra->SetText(names);
    }

    Ref<WrestlerTileScript> tile;
    Ref<Label> wrestlerName;
    Ref<Label> wrestlerTitle;
    Ref<Label> level;
    Ref<Label> talent;
    Ref<Label> classAndEra;
    Ref<Label> bio;
    std::vector<Ref<Label>> stats;
    /// It also heals him, and asks the faction for help.
    Ref<HealthInfoGroup> health;
    Ref<SceneObject> crests;
    TemplateRef<EraAndStableTileScript> crestTemplate;
    Ref<StackBubbleSpawner> posterBadge;

    WrestlerPtr wrestler;
    int shownLevel = 0;
    RaiseLevelTutorial tutorial;
};

ScreenInfo MakeStatsPanelSample() {
    SampleRoster::Ensure();
    GRResourceData::Current().SetCurrentWrestler(SampleRoster::GetWrestler("SS_diva"), 0);
    return {};
}

}  // namespace

COMPONENT(StatsPanelController);
SCREEN("frontEnd_stats_panel", PopupContentScreen, MakeStatsPanelSample);
