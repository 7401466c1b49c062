#include "battle/level/controller/GRGame.h"
#include "battle/level/screens/LevelScreens.h"
#include "battle/level/tiles/GoalRow.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "frontend/navigation/TopMenuController.h"
#include "modes/events/IEventCalendar.h"
#include "profile/PlayerInfoScript.h"
#include "services/segmentation/SegmentationEvents.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

namespace {

/// Shows the heart that a lost level has cost, or with "replenish_hearts" the hearts that came back, and how far the
/// goals got. Unless the player leaves, it leads on to another try by itself.
class PostMatchSimpleDefeatController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, livesText, livesGroup, infiniteGroup, infiniteHeartsTimer, battleGoals, button, defeatTween,
               replenishTween);
        ACTIONS(f, OnClickTryAgain);
    }

    Routine PushRoutine(ScreenInfo info) override {
        replenish = info.TryGet<bool>("replenish_hearts");
        const bool areHeartsUnlimited = TopMenuController::IsInfiniteHeartsActive();
        livesGroup->SetActive(!areHeartsUnlimited);
        infiniteGroup->SetActive(areHeartsUnlimited);
        if (areHeartsUnlimited) {
            const std::chrono::seconds left(Neighbour<IEventCalendar>().GetInfiniteHeartsSecondsLeft());
            infiniteHeartsTimer->Start(QZUtils::ServerTimeUtc() + left);
        }
        ShowHearts(replenish ? 0 : GRResourceData::Current().HealthPack() + (LevelScreens::IsHeartAtStake() ? 1 : 0));
        if (WasTrial()) button->GetComponentInChildren<Plate>()->SetCaption("!!Btn_Exit");
        battleGoals->ShowMissing();
        co_await PopupContentScreen::PushRoutine(info);
    }

    void PostPush() override {
        PopupContentScreen::PostPush();
        StartRoutine(AutoPushToNextScreen());
    }

    void Back() override {
        if (std::exchange(hasLedOn, true)) return;
        Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_level_fail_return_to_home",
                                                    {{"lp.player_level", GRPlayerData::Current().currentLevel}});
        GRGame::Instance() ? GRGame::GoBackToFrontEnd() : CloseScreen();
    }

private:
    static constexpr float heartSeconds = 0.5f;
    static constexpr float leadOnSeconds = 2;

    static bool WasTrial() { return GRGame::Instance() && GRGame::Instance()->HeartUseDisabled; }

    void ShowHearts(int count) { livesText->SetText(QelLocalization::GetFormattedNumber(count)); }

    Routine AutoPushToNextScreen() {
        co_await Seconds(heartSeconds);
        ShowHearts(GRResourceData::Current().HealthPack());
        if (livesGroup->IsActiveSelf() && LevelScreens::IsHeartAtStake())
            (replenish ? replenishTween : defeatTween)->Play();
        co_await Seconds(leadOnSeconds);
        TryAgain();
    }

    void OnClickTryAgain() { WasTrial() ? Back() : TryAgain(); }

    void TryAgain() {
        const Ref<GRGame> battle = GRGame::Instance();
        if (battle && !std::exchange(hasLedOn, true)) battle->ProceedToNextLevelPreMatch(true);
    }

    Ref<Label> livesText;
    Ref<SceneObject> livesGroup, infiniteGroup;
    Ref<Countdown> infiniteHeartsTimer;
    Ref<GoalRow> battleGoals;
    Ref<SceneObject> button;
    Ref<UITweenController> defeatTween, replenishTween;

    bool replenish = false;
    bool hasLedOn = false;
};

}  // namespace

SCREEN("battle_postmatch_simple_defeat", PostMatchSimpleDefeatController, LevelScreens::MakeSample);
