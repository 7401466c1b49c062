#pragma once

#include <array>
#include <memory>

#include "battle/fight/rules/records/TurnRecords.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Hold.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class BattleCharInfoPopupController;
class BattleHudCharacterInfoController;
class Countdown;
class FightDirector;
class HUDTeamController;
class HeroPortraitScript;
class HoldDisplay;
class Label;
class LootGemCounter;
class PinMeterView;
class TeamBarController;
class UITweenController;
struct ShownCombatant;
enum class FightRefusal;

/// What stands on a fight's screen all the time: the template battle/hud/panel. It has both sides' plates, the wave,
/// the pin meter, the side's health and the loot. `FightShow` tells it what to show. It passes the player's taps on
/// wrestlers to the director, and opens the papers that explain them.
class BattleHudController : public Singleton<BattleHudController> {
public:
    Event<> pauseTapped;
    Event<PlayerType> teamTapped;
    Ref<PinMeterView> pinMeter;
    Ref<HoldDisplay> holdDisplay;
    Ref<LootGemCounter> lootCounter;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    void Begin(std::shared_ptr<FightDirector> director);
    /// Reads both teams, the wave and the pin meter from the director.
    void Populate();
    /// Lets go of the opponents, who are about to be destroyed.
    void ReleaseOpponents();
    /// The pause plate is there from the entrance's end until the fight is decided.
    void ShowPauseButton(bool show);

    /// These two give null for somebody who is not shown.
    const PlayerState* FindPlayer(PlayerType side, int teamIndex) const;
    const ShownCombatant* Find(const PlayerState& player) const;
    /// The side's wrestler in the ring; null between two waves.
    const ShownCombatant* FindActive(PlayerType side) const;
    Ref<HeroPortraitScript> GetHeroPortrait(const PlayerState& player) const;
    Ref<HeroPortraitScript> GetHeroPortrait(int allPlayersIndex) const;

    void UpdateHealthBar(const PlayerState& player, int hp);
    void UpdateEliminationDisplay(const PlayerState& player, bool isEliminated);
    void ShowMeters(const MeterRecord& record);
    void ShowStatus(const StatusRecord& record);
    void ShowTurn(const TurnRecord& turn);
    void ShowTag(const TagRecord& tag);
    /// In the player's turn the partners who can be sent in light up. Its end closes all papers.
    void ShowPlayersTurnHUD(bool show);
    /// It is hidden during a pin or a hold.
    void ShowPinMeter(bool show);
    /// The edges of the ring flash red.
    void PulseRedScreen();
    /// The same, longer and stronger with each count of the referee.
    void UpdateDangerIcons(int pinCount);
    /// The opponents' plates leave the ring's top to a move of the player's, while the result is held.
    Hold HideOpponentPortraits();

    /// Why the player cannot send a partner in or call an opponent out. It is empty where that is plain to see.
    static std::string ExplainRefusedEntry(FightRefusal refusal, const FightDirector& fight);
    /// Sends a partner in, calls an opponent's partner out, or uses the first move of the player's wrestler in the
    /// ring, if it is ready. Anybody else is explained.
    void OnTapPortrait(const PlayerState& player);
    /// Opens the paper with his health, damage, passive and status effects.
    void ShowCharacterInfo(const PlayerState& player);
    /// Opens the pages with all his moves and boosts, in the player's turn.
    void ShowSSInfo(const PlayerState& player);
    void ClosePopups();

private:
    HUDTeamController& GetTeamController(PlayerType side) const;
    /// Lets `change` work on what is shown of him, and plays the difference.
    template <class Change>
    void Update(const PlayerState& player, Change change);
    void ShowClassMarks();
    void RefreshCharacterInfo();
    void PopulateWaveCount(int current, int total);
    void CountDownGrace();
    void OnClickPause() { pauseTapped.Raise(); }
    void OnTeamTapped(PlayerType side);

    std::array<Ref<HUDTeamController>, 2> teams;
    Ref<TeamBarController> teamHealthBar;
    Ref<SceneObject> pauseButton;
    Ref<Label> waveCountText;
    Ref<Countdown> FFBrawlTimerText;
    Ref<SceneObject> FFBrawlTimerObject;
    Ref<Label> FFBrawlHelpText;
    Ref<UITweenController> pulseRedScreenTween;
    std::array<Ref<UITweenController>, 3> dangerStateTweens;
    Ref<SceneObject> CharInfo_Attach, popupBackdrop;
    TemplateRef<BattleHudCharacterInfoController> charInfoPopupTemplate;
    TemplateRef<BattleCharInfoPopupController> superstarInfoTemplate;
    AudioClip refusalSound;

    std::shared_ptr<FightDirector> fight;
    bool isPlayersTurn = false;
    double turnChangeTime = 0;
    Ref<BattleHudCharacterInfoController> CharInfoScript;
    Ref<BattleCharInfoPopupController> superstarInfo;
};
