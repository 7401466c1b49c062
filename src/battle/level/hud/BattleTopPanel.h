#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/base/Callback.h"
#include "engine/templates/TemplateRef.h"
#include "ui/framework/popups/PopupNeighbours.h"

class BattleItemCounter;
class BattlePowerChargeMeter;
class BattlePowerupButton;
class BoardView;
class CanvasGroup;
class Label;
class LevelRun;
class MoveCounter;
class ScoreBar;
class TempAbilityHelp;
class UITweenController;
enum class LevelPhase;

/// The HUD of a level. It sets itself up when its board shows the run of the `GRGame`, and from then on only listens
/// and asks: no rule waits for it. See docs/levels.md.
class BattleTopPanel : public Singleton<BattleTopPanel>, public IBattlePause {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    bool IsPauseMenuOpen() const override;
    void OnClickSettingsButton() override;

    /// The prompt takes the place of the booster buttons.
    void ShowTapToSkipPrompt(bool show);
    /// While it is on, any tap on the screen goes to `clicked`.
    void EnableFullScreenClickDetector(bool on, Callback<> clicked = {});
    /// While it is on, no button of the panel answers.
    void EnableTopPanelClickBlocker(bool on);

    /// Bounces the icon of a booster that was chosen before the level. The first call adds it to the row.
    void StartBoostTween(std::string_view boosterId);
    /// Shows the amounts that the player has now on the booster buttons.
    void UpdateBoosts();

private:
    void SetupPanel();
    void OnPhaseChanged(LevelPhase phase);
    void GreyOutButtonsAndBackground(bool turnOn);
    void OnClickFullScreen() { backgroundClickedCallback(); }

    Ref<BoardView> view;
    Ref<CanvasGroup> controls;
    Ref<Label> level;
    Ref<MoveCounter> movesLeft;
    Ref<ScoreBar> scoreBar;
    Ref<BattlePowerChargeMeter> powerChargeMeter;
    Ref<BattleItemCounter> itemCounter;
    Ref<TempAbilityHelp> abilityHelp;
    Ref<SceneObject> boostRow;
    TemplateRef<UITweenController> boostTemplate;
    Ref<CanvasGroup> powerupRow;
    std::vector<Ref<BattlePowerupButton>> powerupButtons;
    Ref<SceneObject> tapToSkipPrompt;
    Ref<SceneObject> fullscreenClickDetector;

    std::shared_ptr<LevelRun> run;
    std::map<std::string, Ref<UITweenController>> boostActivationTweens;
    Callback<> backgroundClickedCallback;
};
