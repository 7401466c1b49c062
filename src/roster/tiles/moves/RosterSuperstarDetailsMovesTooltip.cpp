/*
 * Builds the content of a moves tooltip, one line per move, from the parameters it is opened with.
 * Each Populate destroys the lines of the previous one before it adds new ones, and `lines` holds
 * what has to be destroyed next time.
 */
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "roster/tiles/moves/MoveInfoTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/screens/ScreenInfo.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The content of a tip that lists the moves of its parameter "wrestler": with "onRoster" all that he has, with
/// "onConsumables" those that he takes into a fight and his passives.
class RosterSuperstarDetailsMovesTooltip : public Component, public UIToolTipScreen {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, moveTileTemplate);
    }

    void Populate(const ScreenInfo& info) override {
        // The exchange empties `lines` before the loop, so the early returns below leave an empty
        // tip and no references to destroyed lines.
        for (const Ref<MovesTooltipItemScript> line : std::exchange(lines, {})) Destroy(line->GetObject());
        const WrestlerPtr wrestler = info.TryGet<WrestlerPtr>("wrestler");
        if (!wrestler) return;
        // This flag wins if both are set, and with neither the tip stays empty.
        if (info.TryGet<bool>("onRoster")) return AddLines(wrestler->moves.InnateCards, false);
        if (!info.TryGet<bool>("onConsumables")) return;
        AddLines(wrestler->moves.AbilitySet, false);
        AddLines(wrestler->moves.PassiveAbilitySet, true);
    }

private:
    void AddLines(std::span<const AbilityPtr> moves, bool arePassive) {
        for (const AbilityPtr& move : moves) {
            // Null entries get no line, so the remaining moves close up in their order.
            if (move) lines.emplace_back(moveTileTemplate.Instantiate(GetObject()))->Populate(move, arePassive);
        }
    }

    TemplateRef<MovesTooltipItemScript> moveTileTemplate;
    std::vector<Ref<MovesTooltipItemScript>> lines;
};

void FillSample(RosterSuperstarDetailsMovesTooltip& tip) {
    tip.Populate(ScreenInfo().Add("wrestler", std::make_shared<WrestlerItem>("CH_oma_5")).Add("onRoster", true));
}

}  // namespace

SCREEN("frontEnd_moves_tooltip", RosterSuperstarDetailsMovesTooltip, FillSample);
