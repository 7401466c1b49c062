#include "battle/level/controller/GRGame.h"
#include "battle/level/controller/TrialCharacter.h"
#include "battle/level/screens/LevelScreens.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "loot/tiles/RewardList.h"
#include "modes/events/IWinStreak.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Asks before a running level is given up ("uimode" is "uimode1") or started again ("uimode2"), and shows what that
/// costs.
class UiBattleQuitScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, quitGroup, restartGroup, heartsImage, heartsMessage, streakMessage, rewardsGroup);
        ACTIONS(f, OnClickQuitLevel, OnClickRestartLevel);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const bool isRestart = info.TryGet<std::string>("uimode") == "uimode2";
        SetTitle(isRestart ? "!!RESTART_LEVEL" : "!!QUIT_LEVEL");
        quitGroup->SetActive(!isRestart);
        restartGroup->SetActive(isRestart);
        ShowStakes();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void ShowStakes() {
        const bool costsHeart = LevelScreens::IsHeartAtStake();
        const std::vector<RewardEntry> drops = LevelScreens::GetDropsAtStake();
        heartsImage->SetActive(costsHeart);
        heartsMessage->GetObject().SetActive(!costsHeart || !drops.empty());
        heartsMessage->SetTemplateText(TrialCharacter::IsLent() ? "!!QUIT_LEVEL_TRIAL"
                                       : drops.empty()          ? "!!QUIT_LEVEL_FREE"
                                       : costsHeart             ? "!!QUIT_LEVEL_PROMPT"
                                                                : "!!INFINITE_QUIT_REWARDS");
        const std::optional<IWinStreak::WinStreak> streak = Neighbour<IWinStreak>().GetRunningWinStreak();
        streakMessage->SetActive(streak && !streak->tierIcon.empty());
        rewardsGroup->GetObject().SetActive(!drops.empty());
        for (const RewardEntry& drop : drops) rewardsGroup->Add(drop);
    }

    void OnClickQuitLevel() { EndLevel(GameEndType::none); }
    void OnClickRestartLevel() { EndLevel(GameEndType::restart); }

    void EndLevel(GameEndType ending) {
        if (IsClosing()) return;
        CloseScreen();
        if (const Ref<GRGame> battle = GRGame::Instance()) battle->UpdateServerWithEndLevelLoss(ending);
    }

    Ref<SceneObject> quitGroup, restartGroup;
    Ref<SceneObject> heartsImage;
    Ref<Label> heartsMessage;
    Ref<SceneObject> streakMessage;
    Ref<RewardList> rewardsGroup;
};

ScreenInfo MakeBattleQuitSample() {
    return LevelScreens::MakeSample().Add("uimode", "uimode1");
}

}  // namespace

SCREEN("battle_quit_popup", UiBattleQuitScreen, MakeBattleQuitSample);
