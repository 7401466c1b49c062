/*
 * Plays a short victory show from a headline key and a finished body text. PushRoutine fills in
 * the text and spawns the player's current superstar before it hands over to the base. Perform
 * then runs the timed part, a guard pose, the flash with the victory pose, the headline and the
 * belt, while ShowEnd sets up the same final state without waits and adds the confetti. Both go
 * through ShowBelt, so the show can be cut short at any wait.
 */
#include "core/text/QelLocalization.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/screens/PresentationScreen.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// Celebrates what its parameters "title" and "text" say: the player's superstar holds the belt up before the crowd.
class TitleWonScreen : public PresentationScreen {
public:
    void Describe(Fields& f) override {
        PresentationScreen::Describe(f);
        FIELDS(f, text, belt, beltTween);
    }

    Routine PushRoutine(ScreenInfo info) override {
        title = info.Get<std::string>("title");
        text->SetText(info.Get<std::string>("text"));
        stage->SpawnWrestlerModel(GRResourceData::Current().GetCurrentWrestler());
        co_await PresentationScreen::PushRoutine(info);
    }

private:
    Routine Perform() override {
        stage->PlayWrestlerFuseEvoAnim("Guard");
        co_await Seconds(0.6f);
        Flash();
        stage->PlayWrestlerFuseEvoAnim("Victory");
        Announce(title);
        co_await Seconds(0.3f);
        ShowBelt();
        // An unskipped show takes 0.6 + 0.3 + 0.7 = 1.6 seconds.
        co_await Seconds(0.7f);
    }

    void ShowEnd() override {
        Announce(title);
        ShowBelt();
        FireConfetti();
    }

    void ShowBelt() {
        // The belt's own active flag is the guard: if Perform has raised it already, ShowEnd must
        // not play its tween again.
        if (belt->IsActiveSelf()) return;
        belt->SetActive(true);
        beltTween->Play();
    }

    Ref<Label> text;
    Ref<SceneObject> belt;
    Ref<UITweenController> beltTween;

    std::string title;
};

ScreenInfo MakeSample() {
    MakeSamplePlayer();
    return ScreenInfo()
        .Add("title", std::string("!!BOSS_DEFEATED_CHAPTER"))
        .Add("text", QelLocalization::Get("!!BOSS_DEFEATED_BODY") + "\n" + QelLocalization::Get("!!UNLOCK_CHAPTER"));
}

}  // namespace

SCREEN("frontEnd_title_won", TitleWonScreen, MakeSample);
