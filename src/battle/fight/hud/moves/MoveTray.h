#pragma once

#include <array>
#include <memory>
#include <optional>

#include "battle/fight/hud/moves/AbilityFillTileScript.h"
#include "battle/fight/rules/abilities/MoveShows.h"
#include "battle/fight/rules/records/HealthRecords.h"
#include "battle/fight/rules/records/TurnRecords.h"
#include "core/Singleton.h"
#include "engine/base/Completion.h"
#include "engine/templates/TemplateRef.h"

class AbilityHelp;
class AbilityTrayScript;
class BoardView;
class ConsumableCase;
class CurrencyData;
class FightDirector;
class GemInfoPanel;
class HUDAbilityFlyoutScript;
class RectTransform;

/// The strap between ring and board: battle/move-tray. Its plates are the moves of the wrestler whose turn it is. A tap
/// on one opens its card, and a second tap uses the move. The fight's stage passes its records on to it, and it gives
/// the player's commands to the director.
class MoveTray : public Singleton<MoveTray> {
public:
    /// It owns the board's finger while a move is aimed, and explains its gems.
    Ref<BoardView> view;

    void Describe(Fields& f) override;

    void Begin(std::shared_ptr<FightDirector> director);

    /// Reads both teams and their meters afresh. It is also for a changed line-up and a revival.
    void ShowWave();
    void ShowTurn(const TurnRecord& turn);
    void ShowPrompt(FightPrompt newPrompt);
    void ShowTag(const TagRecord& tag);
    void ShowMeters(const MeterRecord& record);
    /// Fires the move's plate, after pointing at it if the computer has chosen it, or lets a consumable fly. The banner
    /// and the ring's show of the move follow the answer.
    void ShowMove(const MoveRecord& record, Completion done);
    /// The item that is used up by a move of the kind `Consumable`.
    const CurrencyData& GetConsumable(const MoveRecord& record) const;
    /// The picks stay marked until the board changes.
    void ShowComputerPick(const MoveSelection& selection, Completion done);
    void ShowEnd();
    /// Stops pointing at the computer's move, and fires it.
    void Skip() { pointingSeconds = 0; }

    /// Opens the popup in which all moves of all combatants can be looked at, beginning with his.
    void ShowMovesOf(const PlayerState& player);

    /// Empty unless that move is on the strap now.
    Ref<AbilityFillTileScript> GetAbilityTile(MeterPlace place) const;
    std::span<const Ref<AbilityFillTileScript>> GetTiles() const;
    /// The one whose moves are on the strap; null before the first wave.
    const PlayerState* GetShownPlayer() const;

    // These serve the move cards and the popups that the roster shares with a fight.

    /// It is none for a slot in which the player's wrestler has no move.
    std::optional<bool> CanUseMove(int slot) const;
    int GetSelectedSlot() const { return selectedSlot; }
    /// Opens the card of that move on the strap; -1 closes it.
    void SelectSlot(int slot);
    /// Covers a move's card with its plate.
    void AttachAbilityTile(SceneObject& moveCard, int allPlayersIndex, int slot) const;

private:
    const PlayerState* FindPlayer(int allPlayersIndex) const;
    void ReadMeters();
    void ShowSide(PlayerType side);
    void ShowBlockedMoves();
    void HideComputerPicks();
    bool IsPlayersTurn() const { return prompt == FightPrompt::Turn; }
    Routine PlayMove(int slot, bool isByComputer, Completion done);
    Routine PlayConsumable(SpritePtr picture, Completion done);

    void OnClickAbility(Ref<AbilityFillTileScript> tile);
    void OnClickUseButton();
    void OnClickClose();
    void OnClickAllMoves();
    void OnClickConsumables();

    Ref<AbilityTrayScript> plates;
    Ref<ConsumableCase> consumableCase;
    Ref<AbilityHelp> abilityHelp;
    Ref<GemInfoPanel> gemInfo;
    Ref<SceneObject> flyout, allMovesButton;
    Ref<HUDAbilityFlyoutScript> card;
    Ref<RectTransform> pointer;
    Ref<UITweenController> showTween;
    TemplateRef<AbilityFillTileScript> attachedTileTemplate;
    AudioClip turnOverSound, refusalSound, pickSound;
    /// In seconds: the computer's move is pointed at, a plate fires, and the computer picks one cell.
    float TimeToShowAbilityInspired = 0.6f;
    float useSeconds = 0.25f;
    float pickSeconds = 0.2f;

    std::shared_ptr<FightDirector> fight;
    /// The rules may be ahead of the show, so these three are kept as they were told. Combatants are named by their
    /// `allPlayersIndex`, which stays safe when a wave takes them away.
    std::vector<std::vector<MoveMeter>> meters;
    std::array<int, 2> inRing{-1, -1};
    FightPrompt prompt = FightPrompt::None;

    PlayerType shownSide = PlayerType::User;
    int shownPlayer = -1;
    bool isShownPlayerHeld = false;
    int selectedSlot = -1;
    RoutineHandle playing;
    float pointingSeconds = 0;
    bool showsComputerPicks = false;
};
