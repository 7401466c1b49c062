#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/scene/ComponentClass.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/home/MainMenuController.h"
#include "modes/events/WinStreakManager.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/ScreenInfo.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// Shows the player's win streak on the golden button: the flame of its tier and the number of wins. It comes a moment
/// after home does. When a streak has been lost, it goes out before the player's eyes, once.
class WinStreakLevelBadge : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, badge, StreakLevelIcon, StreakLevelText, showStreakBadge, hideStreakBadge, showLossOfStreak);
        ACTIONS(f, OnClickBadge);
    }

    void OnFirstFrame() override {
        if (const auto streaks = WinStreakManager::Instance())
            streaks->OnCurrentStreakChange.Connect(this, &WinStreakLevelBadge::RefreshUI);
        if (const auto home = MainMenuController::Instance())
            home->OnFocusChangeToMainMenu.Connect(this, &WinStreakLevelBadge::RefreshUI);
        RefreshUI();
    }

private:
    static constexpr float DelayRevealSecs = 1;
    static constexpr float DelayLossSecs = 3;
    static constexpr float secondsBeforeFlameGoesOut = 0.9f;

    void RefreshUI() {
        const Ref<WinStreakManager> streaks = WinStreakManager::Instance();
        const WinStreakEventsData* running = streaks ? streaks->GetRunningEvent() : nullptr;
        tier = running ? running->GetTier(streaks->GetRunningWinStreakLevel()) : nullptr;
        presenting.Stop();
        if (tier) {
            presenting = StartRoutine(PlayRevealTween(streaks->GetTotalWins()));
        } else if (const int lostWins = running ? WinStreakManager::GetLostWins() : 0; lostWins > 0) {
            presenting = StartRoutine(PlayLossOfStreakTween(running->GetTier(running->GetStreakLevel(lostWins))));
        } else if (badge->IsActiveSelf()) {
            presenting = StartRoutine(Hide());
        }
    }

    Routine PlayRevealTween(int wins) {
        badge->SetActive(false);
        co_await Seconds(DelayRevealSecs);
        StreakLevelText->SetText(std::to_string(wins));
        ShowPicture(tier->TierIcon, StreakLevelIcon);
        badge->SetActive(true);
        showStreakBadge->Play();
    }

    // A streak below the first tier has had no flame.
    Routine PlayLossOfStreakTween(const WinStreakLevelsData* lostTier) {
        badge->SetActive(false);
        co_await Seconds(DelayLossSecs);
        if (lostTier) {
            StreakLevelText->SetText("0");
            ShowPicture(lostTier->TierIcon, StreakLevelIcon);
            badge->SetActive(true);
        }
        WinStreakManager::MarkLossAsShown();
        if (!lostTier) co_return;
        showLossOfStreak->Play();
        co_await Seconds(secondsBeforeFlameGoesOut);
        ShowPicture("UI/WinStreak/flame", StreakLevelIcon);
        while (showLossOfStreak->IsPlaying()) co_await NextFrame();
        badge->SetActive(false);
    }

    Routine Hide() {
        co_await hideStreakBadge->PlayAndWait();
        badge->SetActive(false);
    }

    void OnClickBadge() {
        if (!tier) return;
        ToolTip::ShowTemplate(*badge, "frontEnd_win_streak_tip", ScreenInfo().Add("tier", tier));
    }

    Ref<SceneObject> badge;
    Ref<Image> StreakLevelIcon;
    Ref<Label> StreakLevelText;
    Ref<UITweenController> showStreakBadge, hideStreakBadge, showLossOfStreak;

    /// Null while there is none to show.
    const WinStreakLevelsData* tier = nullptr;
    RoutineHandle presenting;
};

}  // namespace

COMPONENT(WinStreakLevelBadge);
