/*
 * Keeps the strap in step with what the fight has told so far, which may lag behind the rules.
 * Records arrive through the Show methods and change meters, inRing and prompt; ShowSide then
 * fills the plates from them, and SelectSlot opens or closes the card. ReadMeters copies the
 * rules' own values, at a wave and when the player's turn is prompted. ShowMove and
 * ShowComputerPick answer their Completion once their part is over. Begin must come first, since
 * it sets the fight and fills the meters.
 */
#include "battle/fight/hud/moves/MoveTray.h"

#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/TargetSelection.h"
#include "battle/controller/BattleEvents.h"
#include "battle/fight/hud/moves/AbilityHelp.h"
#include "battle/fight/hud/moves/AbilityTrayScript.h"
#include "battle/fight/hud/moves/ConsumableCase.h"
#include "battle/fight/hud/moves/GemInfoPanel.h"
#include "battle/fight/hud/moves/HUDAbilityFlyoutScript.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(MoveTray);

namespace {

// The result indexes inRing, which has two places, so a side's value must be 0 or 1.
size_t IndexOf(PlayerType side) {
    return static_cast<size_t>(side);
}

// Null stands for a missing owner, a slot out of range and an empty slot alike, so callers may
// pass -1 without a check of their own.
const AbilityState* FindMove(const PlayerState* owner, int slot) {
    const bool exists = owner && slot >= 0 && slot < std::ssize(owner->AbilitySet) && owner->AbilitySet[slot];
    return exists ? &*owner->AbilitySet[slot] : nullptr;
}

}  // namespace

void MoveTray::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, view, plates, consumableCase, abilityHelp, gemInfo, flyout, allMovesButton, card, pointer, showTween);
    FIELDS(f, attachedTileTemplate, turnOverSound, refusalSound, pickSound);
    FIELDS(f, TimeToShowAbilityInspired, useSeconds, pickSeconds);
    ACTIONS(f, OnClickAbility, OnClickUseButton, OnClickClose, OnClickAllMoves, OnClickConsumables);
}

void MoveTray::Begin(std::shared_ptr<FightDirector> director) {
    fight = std::move(director);
    // The fight is already set here, because ShowPrompt, which this calls, returns early without
    // one. Anything still open or playing is closed before ShowWave fills the strap.
    ShowEnd();
    gemInfo->Begin(fight, view);
    view->shown.Connect(this, [this](const BoardChange&) { HideComputerPicks(); });
    ShowWave();
}

// What the fight tells.

void MoveTray::ShowWave() {
    if (!fight) return;  // The template is damaged, and this one only stands in.
    ReadMeters();
    for (const PlayerType side : {PlayerType::User, PlayerType::Opponent}) {
        inRing[IndexOf(side)] = fight->GetActive(side).allPlayersIndex;
    }
    // With -1, ShowSide fills the plates again even if the same wrestler is still in the ring, and
    // it leaves out the turn-over sound.
    shownPlayer = -1;
    isShownPlayerHeld = false;
    ShowSide(PlayerType::User);
}

void MoveTray::ShowTurn(const TurnRecord& turn) {
    HideComputerPicks();
    // Taken from the record and not from the rules, which may already be past this turn.
    isShownPlayerHeld = turn.kind == TurnRecord::Kind::Pinned || turn.kind == TurnRecord::Kind::Held;
    ShowSide(turn.side);
}

void MoveTray::ShowPrompt(FightPrompt newPrompt) {
    if (!fight) return;
    HideComputerPicks();
    prompt = newPrompt;
    gemInfo->SetAllowed(prompt != FightPrompt::Selection);
    prompt == FightPrompt::Selection ? abilityHelp->Show(fight, view) : abilityHelp->Hide();
    // Outside the player's turn the meters are not read again, since the rules may hold charges
    // that have not been shown yet.
    if (!IsPlayersTurn()) return SelectSlot(-1);

    // The show has caught up with the rules.
    ReadMeters();
    isShownPlayerHeld = fight->GetActive(PlayerType::User).IsHeld();
    ShowSide(PlayerType::User);
    for (const Ref<AbilityFillTileScript> tile : GetTiles()) tile->SetTargetValue(meters[shownPlayer][tile->GetSlot()]);
    // Choosing the same slot again fills the open card with the fresh meter, and the opening tween
    // does not replay because the slot is unchanged.
    SelectSlot(selectedSlot);
}

void MoveTray::ShowTag(const TagRecord& tag) {
    inRing[IndexOf(tag.side)] = tag.entering->allPlayersIndex;
    // A tag on the other side changes only inRing; the newcomer's plates appear when ShowSide next
    // turns to that side.
    if (tag.side != shownSide) return;
    isShownPlayerHeld = false;
    ShowSide(tag.side);
}

void MoveTray::ShowMeters(const MeterRecord& record) {
    for (const MeterRecord::Meter& told : record.meters) {
        const MeterPlace place{told.owner->allPlayersIndex, told.move->Index};
        // Indices are reused when a wave brings new combatants, so the move itself is compared
        // too. A record of a move that no longer sits in that slot is dropped.
        if (FindMove(FindPlayer(place.allPlayersIndex), place.slot) != told.move) continue;
        if (place.allPlayersIndex >= std::ssize(meters)) continue;
        const MoveMeter meter{told.after, told.size, told.cooldown};
        // Stored for combatants who are not on the strap as well, so that their plates start with
        // the right charge when ShowSide brings them up.
        meters[place.allPlayersIndex].at(place.slot) = meter;
        if (const Ref<AbilityFillTileScript> tile = GetAbilityTile(place)) tile->SetTargetValue(meter);
    }
}

void MoveTray::ShowMove(const MoveRecord& record, Completion done) {
    // A passive move has no plate to fire, so it is answered at once and leaves the open card and
    // a running routine alone.
    if (record.kind == MoveKind::Passive) return done.Done();
    playing.Stop();
    SelectSlot(-1);
    gemInfo->Hide();
    if (record.kind == MoveKind::Consumable) {
        playing = StartRoutine(PlayConsumable(Sprite::Find(GetConsumable(record).IconTexture), done));
        return;
    }
    if (!record.isByComputer) Analytics::AddBattlePlayerMovesUsed();
    // The record names who acts, so the strap turns to that wrestler even if inRing still held
    // another of his side.
    inRing[IndexOf(record.owner->Type)] = record.owner->allPlayersIndex;
    ShowSide(record.owner->Type);
    playing = StartRoutine(PlayMove(record.move->Index, record.isByComputer, done));
}

const CurrencyData& MoveTray::GetConsumable(const MoveRecord& record) const {
    const TeamInfo& team = fight->GetState().teams.Get(record.owner->Type);
    const std::string& id = team.Consumables.at(record.consumableSlot).consumableId;
    return *ConsumableDataManager::Instance().GetData(id)->ConsumableCurrency;
}

void MoveTray::ShowComputerPick(const MoveSelection& selection, Completion done) {
    showsComputerPicks = true;
    view->GetComponent<TargetSelection>()->ShowPicks(selection.cells.GetCells());
    PlaySoundEffect(pickSound);
    CallLater(pickSeconds, done);
}

void MoveTray::HideComputerPicks() {
    // The flag makes repeated calls harmless, and the marks are cleared only if ShowComputerPick
    // has set them.
    if (std::exchange(showsComputerPicks, false)) view->GetComponent<TargetSelection>()->ShowPicks({});
}

void MoveTray::ShowEnd() {
    playing.Stop();
    ShowPrompt(FightPrompt::None);
    // This has to follow ShowPrompt, which allows the gem panel for every prompt but Selection and
    // would undo it.
    gemInfo->SetAllowed(false);
}

Routine MoveTray::PlayMove(int slot, bool isByComputer, Completion done) {
    const Ref<AbilityFillTileScript> tile = plates->FindTile(slot);
    if (tile && isByComputer) {
        tile->HoldFill(TimeToShowAbilityInspired);
        // The plate is marked directly, because SelectSlot would open the card as well.
        plates->Select(slot);
        // The countdown is a member so that Skip can set it to 0, which ends the loop at the next
        // frame. Untouched, 0.6 seconds last about 36 frames at 60 a second.
        for (pointingSeconds = TimeToShowAbilityInspired; pointingSeconds > 0;
             pointingSeconds -= World::GetClock().GetFrameTime()) {
            co_await NextFrame();
        }
        SelectSlot(-1);
    }
    if (tile) tile->PlayUseAnimation();
    // The wait runs even without a tile, and Skip does not shorten it.
    co_await Seconds(useSeconds);
    done.Done();
}

Routine MoveTray::PlayConsumable(SpritePtr picture, Completion done) {
    // The case may be showing the opponent's portrait, so it is turned back before the item flies.
    consumableCase->ShowCase(*fight);
    co_await consumableCase->PlayUseConsumableAnimation(picture);
    done.Done();
}

// What the strap shows.

const PlayerState* MoveTray::FindPlayer(int allPlayersIndex) const {
    if (!fight || allPlayersIndex < 0) return nullptr;
    const std::vector<PlayerState*>& players = fight->GetState().teams.AllPlayers;
    return allPlayersIndex < std::ssize(players) ? players[allPlayersIndex] : nullptr;
}

const PlayerState* MoveTray::GetShownPlayer() const {
    return FindPlayer(shownPlayer);
}

std::span<const Ref<AbilityFillTileScript>> MoveTray::GetTiles() const {
    return plates->GetTiles();
}

Ref<AbilityFillTileScript> MoveTray::GetAbilityTile(MeterPlace place) const {
    return place.allPlayersIndex == shownPlayer ? plates->FindTile(place.slot) : nullptr;
}

void MoveTray::ReadMeters() {
    meters.clear();
    for (const PlayerState* player : fight->GetState().teams.AllPlayers) {
        std::vector<MoveMeter>& own = meters.emplace_back();
        for (const std::optional<AbilityState>& move : player->AbilitySet) {
            // An empty slot gets a blank meter so that positions match slots: with moves in slots
            // 0 and 2, the second move's meter stays at index 2.
            own.push_back(move ? MoveMeter::Of(*move) : MoveMeter());
        }
    }
}

void MoveTray::ShowSide(PlayerType side) {
    const PlayerState* player = FindPlayer(inRing[IndexOf(side)]);
    if (!player) return;
    shownSide = side;
    side == PlayerType::User ? consumableCase->ShowCase(*fight) : consumableCase->ShowPortrait(*player);
    // For the same wrestler the plates and an open card stay as they are, and only the blocked
    // marks are renewed.
    if (shownPlayer != player->allPlayersIndex) {
        // The card is closed while shownPlayer still names the old wrestler, whose plate it
        // belongs to.
        SelectSlot(-1);
        if (std::exchange(shownPlayer, player->allPlayersIndex) >= 0) PlaySoundEffect(turnOverSound);
        plates->Populate(*player, meters.at(shownPlayer));
        for (const Ref<AbilityFillTileScript> tile : GetTiles()) tile->PlayIntro();
    }
    ShowBlockedMoves();
}

void MoveTray::ShowBlockedMoves() {
    for (const Ref<AbilityFillTileScript> tile : GetTiles()) {
        const AbilityState* move = FindMove(GetShownPlayer(), tile->GetSlot());
        // The rules are asked only about moves that CanBeUsed accepts, and only in the player's
        // turn. Here `value` needs the user's active wrestler to have a move in the same slot.
        const bool isRefused = IsPlayersTurn() && move && move->CanBeUsed() && !CanUseMove(tile->GetSlot()).value();
        // A held wrestler has only his defensive moves open, and a free one only the others; an
        // inequality of the two flags covers both cases.
        tile->SetBlocked(!move || move->IsDefensive() != isShownPlayerHeld || isRefused);
    }
}

// A slot without a move or a plate counts as -1, so every such call closes the card. Otherwise the
// card takes its meter from the plate, so that both show the same charge.
void MoveTray::SelectSlot(int slot) {
    const Ref<AbilityFillTileScript> tile = FindMove(GetShownPlayer(), slot) ? plates->FindTile(slot) : nullptr;
    const int slotBefore = std::exchange(selectedSlot, tile ? slot : -1);
    plates->Select(selectedSlot);
    flyout->SetActive(selectedSlot >= 0);
    if (!tile) return;
    gemInfo->Hide();
    card->Populate(*fight, *GetShownPlayer(), slot, tile->GetMeter());
    allMovesButton->SetActive(IsPlayersTurn());
    // Only x follows the plate; the pointer keeps its own height.
    pointer->SetAnchoredPosition({tile->GetRect().GetAnchoredPosition().x, pointer->GetAnchoredPosition().y});
    if (slot != slotBefore) showTween->Play();
}

std::optional<bool> MoveTray::CanUseMove(int slot) const {
    // Empty means that there is no such move to ask about, which differs from false, a move that
    // the rules refuse.
    if (!fight || !FindMove(&fight->GetActive(PlayerType::User), slot)) return {};
    return fight->CanUseMove(slot) == FightRefusal::None;
}

void MoveTray::AttachAbilityTile(SceneObject& moveCard, int allPlayersIndex, int slot) const {
    const PlayerState* owner = FindPlayer(allPlayersIndex);
    const AbilityState* move = FindMove(owner, slot);
    if (!move) return;
    const Ref<AbilityFillTileScript> tile = attachedTileTemplate.Instantiate(moveCard);
    // The meter comes from the rules here and not from the stored copy, so it can be ahead of the
    // strap.
    tile->Init(*move, owner->Type, MoveMeter::Of(*move));
    tile->ToggleButton(false);
}

// What the player does.

void MoveTray::OnClickAbility(Ref<AbilityFillTileScript> tile) {
    // While a move plays, a tap on any plate only hurries it and selects nothing.
    if (playing.IsActive()) return Skip();
    if (tile->GetSlot() != selectedSlot) return SelectSlot(tile->GetSlot());
    // This is the second tap on the open plate: it uses the move in the player's turn and
    // otherwise closes the card.
    IsPlayersTurn() ? OnClickUseButton() : SelectSlot(-1);
}

void MoveTray::OnClickUseButton() {
    // Success closes the card; a refusal leaves it open, with its reason still readable.
    if (fight->UseMove(selectedSlot) == FightRefusal::None) return SelectSlot(-1);
    if (const Ref<AbilityFillTileScript> tile = plates->FindTile(selectedSlot)) tile->PlayRefusal();
    PlaySoundEffect(refusalSound);
}

void MoveTray::OnClickClose() {
    SelectSlot(-1);
}

void MoveTray::OnClickAllMoves() {
    if (const PlayerState* player = GetShownPlayer()) ShowMovesOf(*player);
}

void MoveTray::ShowMovesOf(const PlayerState& player) {
    if (playing.IsActive() || fight->GetState().isMatchOver || !UIManager::Instance()->IsScreenTransitionIdle()) return;
    SelectSlot(-1);
    gemInfo->Hide();
    const ScreenInfo info =
        ScreenInfo().Add("Fight", fight).Add("playerType", player.Type).Add("allPlayersIndex", player.allPlayersIndex);
    UIManager::Instance()->QueuePush("battle_ability_popup", info);
}

void MoveTray::OnClickConsumables() {
    if (!fight) return;
    if (playing.IsActive()) return Skip();
    // When the case is not on offer, or the opponent is shown, the tap opens the list of moves
    // instead.
    if (shownSide != PlayerType::User || !ConsumableCase::AllowsConsumables(*fight)) return OnClickAllMoves();
    SelectSlot(-1);
    gemInfo->Hide();
    const bool isEmpty = fight->GetState().teams.Get(PlayerType::User).Consumables.empty();
    if (isEmpty || !IsPlayersTurn()) {
        consumableCase->PlayRefusal();
        PlaySoundEffect(refusalSound);
        // An empty case is named first, even outside the player's turn, because waiting would not
        // help.
        ToolTip::ShowBelow(consumableCase->GetObject(),
                           isEmpty ? "!!CONSUMABLE_CASE_EMPTY" : "!!CONSUMABLE_CASE_NOT_NOW");
    } else if (UIManager::Instance()->IsScreenTransitionIdle()) {
        UIManager::Instance()->QueuePush("battle_consumable_use", ScreenInfo().Add("Fight", fight));
    }
}
