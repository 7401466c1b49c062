#include "core/Singleton.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/PlayerInfoScript.h"
#include "resources/quality/QelLODManager.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// A panel that stages the player's current wrestler: as the figure or, on a weak device, as a big portrait.
class RosterCustomizeController : public Singleton<RosterCustomizeController> {
public:
    void Describe(Fields& f) override {
        Singleton::Describe(f);
        FIELDS(f, figure, portraitFrame, portrait, WrestlerName, usesPortraitOnLowEnd);
        ACTIONS(f, LoadWrestlerModelAndStats);
    }

    void LoadWrestlerModelAndStats() {
        const WrestlerPtr wrestler = GRResourceData::Current().GetCurrentWrestler();
        if (!wrestler) return;
        WrestlerName->SetText(wrestler->Form->Name());
        const bool usesPortrait = usesPortraitOnLowEnd && QelLODManager::IsLowEndDevice();
        portraitFrame->SetActive(usesPortrait);
        if (usesPortrait) {
            figure->Clear();
            return ShowPortrait(portrait, wrestler->Look().PortraitTextureBig);
        }
        GameStateData::Current().PlayerWrestlers[0] = wrestler;
        figure->Load(*wrestler);
    }

private:
    Ref<CharacterLoader> figure;
    Ref<SceneObject> portraitFrame;
    Ref<Image> portrait;
    Ref<Label> WrestlerName;
    bool usesPortraitOnLowEnd = true;
};

void FillSample(RosterCustomizeController& panel) {
    SampleRoster::Ensure();
    panel.LoadWrestlerModelAndStats();
}

}  // namespace

SCREEN("frontEnd_roster_customize", RosterCustomizeController, FillSample);
