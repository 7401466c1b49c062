#include "battle/level/hud/BattleTopPanel.h"

#include "battle/board/tables/LevelData.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/BoardLighting.h"
#include "battle/board/view/marks/HudFlights.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/controller/TempPlayer.h"
#include "battle/level/hud/BattleItemCounter.h"
#include "battle/level/hud/BattlePowerChargeMeter.h"
#include "battle/level/hud/BattlePowerupButton.h"
#include "battle/level/hud/BoosterIcons.h"
#include "battle/level/hud/MoveCounter.h"
#include "battle/level/hud/ScoreBar.h"
#include "battle/level/hud/TempAbilityHelp.h"
#include "battle/level/rules/LevelRun.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/ConsumableAmounts.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(BattleTopPanel);

namespace {

constexpr std::string_view settingsScreen = "general_settings_popup";
constexpr float lowMovesSeconds = 0.7f;
constexpr float greyedAlpha = 0.7f;

std::vector<ConsumableAmounts::Entry> GetBoosterStock() {
    if (FeatureSwitches::Boosts_Active()) return ConsumableAmounts::GetConsumableInMatchBoostAmounts();
    std::vector<ConsumableAmounts::Entry> stock;
    const TempPlayer& player = TempPlayer::Instance();
    for (const std::string& id : player.GetInGamePowerupIDs()) stock.push_back({id, player.GetPowerupCount(id)});
    return stock;
}

}  // namespace

void BattleTopPanel::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, view, controls, level, movesLeft, scoreBar, powerChargeMeter, itemCounter, abilityHelp);
    FIELDS(f, boostRow, boostTemplate, powerupRow, powerupButtons, tapToSkipPrompt, fullscreenClickDetector);
    ACTIONS(f, OnClickSettingsButton, OnClickFullScreen);
}

void BattleTopPanel::OnCreate() {
    Singleton::OnCreate();
    view->gameChanged.Connect(this, &BattleTopPanel::SetupPanel);
    view->GetComponent<BoardLighting>()->tutorialHighlightChanged.Connect(this,
                                                                          &BattleTopPanel::GreyOutButtonsAndBackground);
    view->GetComponent<HudFlights>()->moveCounter = movesLeft->GetTransform();
    movesLeft->becameLow.Connect(this, [this](int left) {
        abilityHelp->StartBoardHelpSequence(FillText("!!LOW_MOVES_WARNING", {left}), "", lowMovesSeconds);
    });
}

void BattleTopPanel::SetupPanel() {
    const GRGame& battle = *GRGame::Instance();
    abilityHelp->Hide();
    run = battle.GetRun().shared_from_this();
    run->turns.phaseChanged.Connect(this, &BattleTopPanel::OnPhaseChanged);
    run->boosters.usedBeforeGame.Connect(
        this, [this](const Booster& booster) { StartBoostTween(BoosterIcons::GetId(booster)); });

    const bool isTournament = GameStateData::Current().CurrentPuzzleMode == PuzzleMode::ToC;
    if (const LevelData* row = run->GetLevelData())
        level->SetText(FillText(isTournament ? "!!PREMATCH_TOC_LEVEL" : "!!HUD_LEVEL", {row->LevelName}));
    scoreBar->Begin(run->GetStarScores(), isTournament);
    powerChargeMeter->Setup(run, battle.GetWrestler());
    itemCounter->Setup(run->drops.GetSpawnItemCount() > 0);
    boostRow->DestroyChildren();
    boostActivationTweens.clear();
    UpdateBoosts();
}

void BattleTopPanel::OnLateFrame() {
    if (!run) return;
    scoreBar->SetScore(run->game.GetBoard().GetScore());
    movesLeft->Show(run->GetMovesShown(), run->game.GetBoard().AreAllGoalsCompleted());
}

void BattleTopPanel::OnPhaseChanged(LevelPhase phase) {
    phase == LevelPhase::ChoosingTarget ? abilityHelp->Show(run->boosters) : abilityHelp->Hide();
    const bool isBonusStage = phase == LevelPhase::BonusStage;
    EnableFullScreenClickDetector(isBonusStage, {this, [] { GRGame::Instance()->BackgroundClicked(); }});
    ShowTapToSkipPrompt(isBonusStage);
    // The amounts are read again when a booster has been paid for, and whenever the player can use the next.
    if (phase == LevelPhase::UsingPowerup || phase == LevelPhase::Turn) UpdateBoosts();
}

void BattleTopPanel::UpdateBoosts() {
    const std::vector<ConsumableAmounts::Entry> stock = GetBoosterStock();
    for (size_t index = 0; index < powerupButtons.size(); ++index) {
        powerupButtons[index]->GetObject().SetActive(index < stock.size());
        if (index < stock.size()) powerupButtons[index]->Init(stock[index].consumableId, stock[index].amount);
    }
}

void BattleTopPanel::StartBoostTween(std::string_view boosterId) {
    Ref<UITweenController>& boost = boostActivationTweens[std::string(boosterId)];
    if (!boost) {
        boost = boostTemplate.Instantiate(boostRow);
        boost->GetComponentInChildren<Image>()->SetSprite(BoosterIcons::Get(boosterId));
    }
    boost->Play();
}

bool BattleTopPanel::IsPauseMenuOpen() const {
    return UIManager::Instance()->IsOpen(settingsScreen);
}

void BattleTopPanel::OnClickSettingsButton() {
    // The settings offer to give up, which a level that is over no longer can.
    if (!run || run->GetPhase() >= LevelPhase::OutOfMoves) return;
    UIManager::Instance()->QueuePush(settingsScreen);
}

void BattleTopPanel::ShowTapToSkipPrompt(bool show) {
    tapToSkipPrompt->SetActive(show);
    powerupRow->GetObject().SetActive(!show && !abilityHelp->IsShown());
}

void BattleTopPanel::EnableFullScreenClickDetector(bool on, Callback<> clicked) {
    fullscreenClickDetector->SetActive(on);
    backgroundClickedCallback = std::move(clicked);
}

void BattleTopPanel::EnableTopPanelClickBlocker(bool on) {
    controls->SetBlocksRaycasts(!on);
}

void BattleTopPanel::GreyOutButtonsAndBackground(bool turnOn) {
    powerupRow->SetInteractable(!turnOn);
    // The step that teaches the power leaves its meter bright.
    const bool dimsMeter = turnOn && Neighbour<ITutorial>().GetCurrentStateId() != "MonsterPower_Charge";
    powerChargeMeter->GetComponent<CanvasGroup>()->SetAlpha(dimsMeter ? greyedAlpha : 1);
    EnableTopPanelClickBlocker(turnOn);
}
