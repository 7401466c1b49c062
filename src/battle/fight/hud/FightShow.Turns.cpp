// Waves, turns, tags, falls and the end of the fight.

#include "battle/fight/hud/FightShow.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/BoardLighting.h"
#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/messages/BattleMessagesController.h"
#include "battle/fight/hud/messages/StatusDisplayController.h"
#include "battle/fight/hud/moves/MoveTray.h"
#include "battle/fight/hud/pins/HoldDisplay.h"
#include "battle/fight/hud/sides/ShownCombatant.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "battle/fight/scene/Ring.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Guard.h"
#include "engine/scene/World.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

/// A wave may have to download its wrestlers, and the first has the entrance.
constexpr float waveDeadline = 60;
// The computer looks at the board, and then shows the group that it is about to tap.
constexpr float thinkingSeconds = 0.3f;
constexpr float pointingSeconds = 0.45f;
constexpr double secondsWithoutTaps = 0.4;

bool HasUsableMove(const FightDirector& fight) {
    return std::ranges::any_of(fight.GetActive(PlayerType::User).AbilitySet, [&](const auto& move) {
        return move && fight.CanUseMove(move->Index) == FightRefusal::None;
    });
}

const BattleMessagesController::Headline& GetHeadline(const BattleMessagesController& messages, FallCause cause) {
    if (cause == FallCause::Pinfall) return messages.Pinfall;
    return cause == FallCause::Submission ? messages.TapOut : messages.Knockout;
}

}  // namespace

std::vector<Entrant> FightShow::GetEntrants(PlayerType side) const {
    std::vector<Entrant> entrants;
    for (const auto& player : fight->GetState().teams.Get(side).players)
        entrants.push_back(Entrant::Of(player->Wrestler));
    return entrants;
}

Routine FightShow::LoadTeam(PlayerType side) {
    co_await Answer([&](Completion loaded) { ring->LoadTeam(side, GetEntrants(side), loaded); });

    // The ring takes them all for standing, and the first for the one in the ring.
    const TeamInfo& team = fight->GetState().teams.Get(side);
    if (team.activeIndex != 0) ring->PlayTag(GetSeat(team.GetActive()), {});
    for (const auto& player : team.players) {
        if (player->Eliminated()) ring->PlayCharacterEliminated(GetSeat(*player), -1, {});
    }
    ring->Skip();
}

void FightShow::ShowWave(const WaveRecord& wave, Completion done) {
    Guarded(this, "Filling the strap", [&] { tray->ShowWave(); });
    Guarded(this, "Filling the HUD", [&] { hud->Populate(); });
    Play(wave.wave == 0 ? PlayFirstWave(wave) : PlayLaterWave(wave), std::move(done), waveDeadline);
}

Routine FightShow::PlayFirstWave(WaveRecord wave) {
    co_await Ring::DownloadArena(options.arena);
    // A faulty package must not keep the wrestlers out of the ring.
    Guarded(this, "Building the arena", [&] { ring->LoadBattleBG(options.arena, options.screenPicture); });
    const RoutineHandle users = StartRoutine(LoadTeam(PlayerType::User));
    co_await LoadTeam(PlayerType::Opponent);
    co_await EndOf(users);
    isSkipping = false;  // Taps while the wrestlers were loading have seen nothing to skip.

    using enum Options::Entrance;
    if (options.entrance != None) ring->PlayEntrance(options.entrance == Brief, {});
    if (options.uncover) co_await Answer([&](Completion done) { std::exchange(options.uncover, {})(done); });
    co_await AwaitRing();

    hud->ShowPauseButton(options.canPause);
    for (const PlayerState* player : fight->GetState().teams.AllPlayers) ShowCondition(*player);
    if (options.isForTitle)
        messages->Announce(messages->TitleMatch, PlayerType::User, GetName(fight->GetActive(PlayerType::Opponent)));
    if (wave.waveCount > 1) messages->Announce(messages->Wave, PlayerType::User, fmt::format("1/{}", wave.waveCount));
    co_await AwaitHeadlines();
}

Routine FightShow::PlayLaterWave(WaveRecord wave) {
    ring->PlayWave(wave.wave, GetEntrants(PlayerType::Opponent), {});
    messages->Announce(messages->Wave, PlayerType::Opponent, fmt::format("{}/{}", wave.wave + 1, wave.waveCount));
    co_await AwaitRing();
    ShowCondition(fight->GetActive(PlayerType::Opponent));
    co_await AwaitHeadlines();
}

void FightShow::ShowWaveCleared(const WaveRecord& wave, Completion done) {
    Play(PlayWaveCleared(wave), std::move(done));
}

Routine FightShow::PlayWaveCleared(WaveRecord wave) {
    hud->ReleaseOpponents();
    messages->ShowTurnLine(PlayerType::User, {});
    messages->HideGemCounters();
    messages->statusDisplay->Clear();
    messages->Announce(messages->WaveCleared, PlayerType::User, std::to_string(wave.waveCount - wave.wave - 1));
    co_await AwaitHeadlines();
}

void FightShow::ShowTurn(const TurnRecord& turn, Completion done) {
    if (turn.side == PlayerType::User) isTurnSkipped = false;
    hasComputerUsedMove = false;
    Play(PlayTurn(turn), std::move(done));
}

Routine FightShow::PlayTurn(TurnRecord turn) {
    const bool changesSides = std::exchange(shownTurn, turn).side != turn.side;
    tray->ShowTurn(turn);
    hud->ShowTurn(turn);
    messages->HideGemCounters();
    ShowTurnLine();
    if (changesSides) PlaySoundEffect(turnSounds[static_cast<size_t>(turn.side)]);

    const ShownCombatant* active = hud->FindActive(turn.side);
    if (!active) co_return;
    const std::string name = GetName(*active->player);
    if (turn.kind == TurnRecord::Kind::Extra) {
        messages->Announce(messages->ExtraTurn, turn.side, name);
    } else if (turn.kind == TurnRecord::Kind::Skipped) {
        messages->Announce(messages->Stunned, !turn.side, name);
    } else {
        messages->statusDisplay->StartStatusStack(turn.side, name, active->effects, runningHold.has_value());
    }
    if (!hasExplainedWildCards && !view->GetGame().GetBoard().GetModifiedGems(GemModifier::RandomColor).IsEmpty()) {
        hasExplainedWildCards = true;
        messages->Announce(messages->WildCard, turn.side);
    }
    co_await AwaitHeadlines();
}

void FightShow::ShowTurnLine() {
    const ShownCombatant* active = hud->FindActive(shownTurn.side);
    const bool hasLine = active && shownTurn.kind != TurnRecord::Kind::Skipped && shownPrompt != FightPrompt::Selection;
    messages->ShowTurnLine(shownTurn.side, hasLine ? FillText(GetTurnKey(), {GetName(*active->player)}) : "");
}

std::string_view FightShow::GetTurnKey() const {
    using enum TurnRecord::Kind;
    const bool isUsers = shownTurn.side == PlayerType::User;
    if (shownTurn.kind == Pinned) return isUsers ? "!!FIGHT_TURN_PINNED" : "!!FIGHT_TURN_PINNED_OPP";
    if (shownTurn.kind == Held) return isUsers ? "!!BATTLE_BREAK_GEMS_ESCAPE" : "!!BATTLE_BREAK_GEMS_ESCAPE_OPP";
    if (!isUsers) return "!!FIGHT_TURN_OPP";

    const bool isAsked = shownPrompt == FightPrompt::Turn;
    if (isAsked && shownTurn.kind == Normal && shownTurn.number == 1) return "!!FIGHT_TURN_FIRST";
    if (isAsked && !hasPlayerUsedMove && HasUsableMove(*fight)) return "!!FIGHT_TURN_MOVE_READY";
    return shownTurn.kind == Extra ? "!!FIGHT_TURN_EXTRA" : "!!FIGHT_TURN";
}

void FightShow::ShowPrompt(const FightPrompt& prompt, Completion done) {
    shownPrompt = prompt;
    Guarded(this, "Asking the player", [&] {
        if (prompt == FightPrompt::Revival) revivalOffered.Raise();
        if (prompt == FightPrompt::Turn && std::exchange(hasTappedToSkip, false)) {
            tapsIgnoredUntil = World::GetClock().GetTime() + secondsWithoutTaps;
            skipArea->SetActive(true);
        }
        tray->ShowPrompt(prompt);
        const bool isTurn = prompt == FightPrompt::Turn;
        const TeamInfo& opponents = fight->GetState().teams.Get(PlayerType::Opponent);
        const bool hasChoice = isTurn && !runningHold && opponents.HasAvailableTeammate();
        ring->ShowTargetReticle(hasChoice ? std::optional(GetSeat(opponents.GetActive())) : std::nullopt);
        hud->ShowPlayersTurnHUD(isTurn);
        if (isTurn) messages->HideGemCounters();
        if (prompt != FightPrompt::Revival) ShowTurnLine();
        if (isTurn) Neighbour<ITutorial>().CheckTrigger("fight");
    });
    done.Done();
}

void FightShow::ShowComputerTap(const ComputerTapRecord& tap, Completion done) {
    Play(PlayComputerTap(tap.group), std::move(done));
}

Routine FightShow::PlayComputerTap(CellSet group) {
    while (!isSkipping && !view->IsSettled()) co_await NextFrame();
    co_await Pause(thinkingSeconds);
    const Ref<BoardLighting> lighting = view->GetComponent<BoardLighting>();
    lighting->SetHighlighted(group, true);
    const Hold highlight([lighting, group] {
        if (lighting) lighting->SetHighlighted(group, false);
    });
    co_await Pause(pointingSeconds);
}

void FightShow::OnBoardChange(const BoardChange& change) {
    if (!hud || !messages) return;
    if (change.kind == BoardChange::Kind::ShuffleAnnounced) messages->Announce(messages->Reshuffle, PlayerType::User);
    if (change.kind == BoardChange::Kind::Destroyed && runningHold == RingHold::Submission)
        hud->holdDisplay->UpdatePinnedIcon(
            view->GetGame().GetBoard().GetModifiedGems(GemModifier::Submission).GetCount());
}

void FightShow::ShowTag(const TagRecord& tag, Completion done) {
    Play(PlayTag(tag), std::move(done));
}

Routine FightShow::PlayTag(TagRecord tag) {
    ring->PlayTag(GetSeat(*tag.entering), {});
    tray->ShowTag(tag);
    hud->ShowTag(tag);
    ShowTurnLine();
    const bool isCalledOut = tag.cause == TagRecord::Cause::CalledOut;
    messages->Announce(isCalledOut ? messages->CalledOut : messages->SpecialPlayerSwitch,
                       isCalledOut ? !tag.side : tag.side, GetName(*tag.entering));
    co_await AwaitRing();
    ShowCondition(*tag.entering);
    co_await AwaitHeadlines();
}

void FightShow::ShowElimination(const EliminationRecord& fall, Completion done) {
    isTurnSkipped = false;
    Play(PlayElimination(fall), std::move(done));
}

Routine FightShow::PlayElimination(EliminationRecord fall) {
    Neighbour<ITutorial>().StartTutorialIfPrevStateComplete("Fight4_OpponentZeroHP");
    const RingSeat seat = GetSeat(*fall.who);
    if (fall.wasInRing && (runningHold || std::exchange(isCovering, false))) {
        ring->PlayHoldWon({});
        EndHold();
    }

    hud->UpdateEliminationDisplay(*fall.who, true);
    ShowCondition(*fall.who);
    if (fall.wasLastOfTeam) messages->ShowTurnLine(seat.side, {});
    if (seat.side == PlayerType::User && !fall.wasLastOfTeam && fight->GetState().terms.earnsStars)
        messages->statusDisplay->ShowBattleWarning(PlayerType::User, QelLocalization::Get("!!FIGHT_STAR_LOST"),
                                                   Sprite::Find("shapes/star-empty"));
    messages->Announce(GetHeadline(*messages, fall.cause), !seat.side, GetName(*fall.who));
    co_await AwaitRing();
    // The beaten make way for the next wave, but the last one lies there while the winner celebrates.
    const WaveRecord wave = fight->GetWave();
    const bool isLastFall = fall.wasLastOfTeam && (seat.side == PlayerType::User || wave.wave + 1 == wave.waveCount);
    ring->PlayCharacterEliminated(seat, isLastFall && fall.wasInRing ? seat.index : -1, {});
    co_await AwaitRing();
    co_await AwaitHeadlines();
}

void FightShow::ShowRevival(const HealthChange& health, Completion done) {
    Play(PlayRevival(health), std::move(done));
}

Routine FightShow::PlayRevival(HealthChange health) {
    ring->PlayerResurrect(GetSeat(*health.who), {});
    tray->ShowWave();
    hud->UpdateEliminationDisplay(*health.who, false);
    hud->UpdateHealthBar(*health.who, health.after);
    messages->Announce(messages->PartnerSave, health.who->Type, GetName(*health.who));
    co_await AwaitRing();
    ShowCondition(*health.who);
    co_await AwaitHeadlines();
}

void FightShow::ShowLineUp(const LineUpRecord&, Completion done) {
    Play(PlayLineUp(), std::move(done), waveDeadline);
}

Routine FightShow::PlayLineUp() {
    tray->ShowWave();
    Guarded(this, "Filling the HUD", [&] { hud->Populate(); });
    co_await LoadTeam(PlayerType::User);
}

void FightShow::ShowEnd(const EndRecord& end, Completion done) {
    isTurnSkipped = false;
    decided.Raise(end);
    Play(PlayEnd(end), std::move(done));
}

Routine FightShow::PlayEnd(EndRecord end) {
    ring->ShowTargetReticle({});
    ring->SetPinAlert({});
    for (const PlayerType side : {PlayerType::User, PlayerType::Opponent}) ring->FlashOutline(false, side);
    ring->StartVictoryDefeatAnimation(end.winner, {});
    tray->ShowEnd();

    EndHold();
    hud->ShowPlayersTurnHUD(false);
    hud->ShowPauseButton(false);
    hud->ShowPinMeter(false);
    messages->Skip();
    messages->ShowTurnLine(end.winner, {});
    messages->HideGemCounters();
    messages->statusDisplay->Clear();
    const bool hasWon = end.winner == PlayerType::User;
    const bool winsBelt = hasWon && options.isForTitle;
    messages->Announce(winsBelt ? messages->NewChampion
                       : hasWon ? messages->Victory
                                : messages->Defeat,
                       end.winner, GetName(*end.champion));
    if (winsBelt) messages->belt->SetActive(true);
    co_await AwaitRing();
    co_await AwaitHeadlines();
}
