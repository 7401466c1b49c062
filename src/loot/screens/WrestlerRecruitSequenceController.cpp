/*
 * Stages the recruiting of a superstar in two halves, divided by the moment the darkness goes.
 * PushRoutine prepares everything beforehand: the poster, the texts of the panel and the model,
 * which already stands on the stage behind the darkness. Perform lets the poster tremble and
 * burst, then brings in the strap, the lines and the stars. ShowEnd repeats each lasting change,
 * because a skip may come before any of them.
 */
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "loot/screens/PresentationScreen.h"
#include "loot/screens/WrestlerRecruitDisplayController.h"
#include "profile/EconomyEvents.h"
#include "roster/tiles/PosterTileScript.h"
#include "roster/tiles/TileButton.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// Presents the superstar whom its parameter "poster" has recruited: the poster hangs in the dark, is stamped and
/// bursts, and he stands in its place.
class WrestlerRecruitSequenceController : public PresentationScreen {
public:
    void Describe(Fields& f) override {
        PresentationScreen::Describe(f);
        FIELDS(f, panel, darkness, posterTile, posterTween, trembleTween);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const PosterData& poster = *info.Get<const PosterData*>("poster");
        // The item is built from the poster's wrestler ID, not looked up among what the player
        // owns. Perform, ShowEnd and OnAdvance share it.
        recruit = std::make_shared<WrestlerItem>(poster.WrestlerID);
        posterTile->Populate(poster);
        // The poster is a prop here, so a tap on it must not act as it would on a tile in a list.
        SetTappable(*posterTile, false);
        panel->Populate(*recruit);
        stage->SpawnWrestlerModel(recruit);
        stage->ConvertToClassColor();
        co_await PresentationScreen::PushRoutine(info);
    }

private:
    Routine Perform() override {
        posterTween->Play();
        co_await Seconds(0.9f);
        posterTile->ShowShatterOverlay();
        co_await trembleTween->PlayAndWait();

        // This takes the poster away too, since it hangs on the darkness. The shreds and the flash
        // start in the same step and cover the change.
        darkness->SetActive(false);
        SpawnEffect("poster-shreds", *chest);
        Flash();
        stage->PlayWrestlerFuseEvoAnim("Cheer");
        co_await Seconds(0.8f);
        Announce("!!EVO_RECRUITED");
        co_await panel->EnterLines();
        // The panel gets a bare pointer; the member keeps the wrestler alive while the stars are
        // stamped.
        co_await panel->StampStars(recruit.get(), 0.3f);
    }

    void ShowEnd() override {
        darkness->SetActive(false);
        Announce("!!EVO_RECRUITED");
        panel->ShowAll(*recruit);
        // PushRoutine put the model into its class colour, and it keeps that through the whole of
        // Perform.
        stage->ConvertBackToDefaultColor();
        stage->PlayWrestlerFuseEvoAnim("Flex");
        FireConfetti();
    }

    void OnAdvance() override { Analytics::TriggerSuperstarInterstitial("trigger.interstitial_recruit", *recruit); }

    Ref<WrestlerRecruitDisplayController> panel;
    /// It hides the stage, and the poster hangs on it.
    Ref<SceneObject> darkness;
    Ref<PosterTileScript> posterTile;
    Ref<UITweenController> posterTween;
    Ref<UITweenController> trembleTween;

    WrestlerPtr recruit;
};

ScreenInfo MakeWrestlerRecruitSequenceSample() {
    return ScreenInfo().Add("poster", PosterDataManager::Instance().GetData("Poster_owl"));
}

}  // namespace

SCREEN("frontEnd_recruitSequence", WrestlerRecruitSequenceController, MakeWrestlerRecruitSequenceSample);
