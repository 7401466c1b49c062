// Hauls, blows, moves, and all else that changes health, meters and status effects.

#include <fmt/ranges.h>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/BoardIndicators.h"
#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/FightShow.h"
#include "battle/fight/hud/LootGemCounter.h"
#include "battle/fight/hud/messages/BattleMessagesController.h"
#include "battle/fight/hud/messages/StatusDisplayController.h"
#include "battle/fight/hud/moves/BattleHudAbilityEffectsController.h"
#include "battle/fight/hud/moves/BattleHudVFXController.h"
#include "battle/fight/hud/moves/MoveTray.h"
#include "battle/fight/hud/pins/HoldDisplay.h"
#include "battle/fight/hud/sides/HeroPortraitScript.h"
#include "battle/fight/hud/sides/ShownCombatant.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Guard.h"
#include "engine/scene/Transform.h"
#include "profile/tables/CurrencyData.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

// All are in seconds.
/// The cleared gems are on their way to the wrestlers.
constexpr float haulSeconds = 0.35f;
/// A move's name is up, and its owner winds up.
constexpr float windUpSeconds = 0.45f;
/// The card of a passive, or of a move that nobody acts out, stays this long when it is new, and after that.
constexpr float readingSeconds = 1.8f;
constexpr float glancingSeconds = 0.45f;
constexpr float healingSeconds = 0.6f;
constexpr float newStatusSeconds = 0.7f;

void AddTargetCause(std::vector<std::string>& reasons, TargetCause cause) {
    if (cause == TargetCause::Confusion) reasons.push_back(QelLocalization::Get("!!FIGHT_WHY_CONFUSED"));
    if (cause == TargetCause::Berserk) reasons.push_back(QelLocalization::Get("!!FIGHT_WHY_BERSERK"));
}

/// There is room for two reasons, so the rarest come first.
std::string Join(std::vector<std::string> reasons) {
    // Taking the smaller size means the list is cut but never padded. What is pushed first wins: a
    // confused wrestler's blow that is also blocked and boosted shows the confusion and the block,
    // and drops the boost.
    reasons.resize(std::min<size_t>(reasons.size(), 2));
    return fmt::format("{}", fmt::join(reasons, " · "));
}

std::string Explain(const BlowRecord& blow) {
    std::vector<std::string> reasons;
    AddTargetCause(reasons, blow.targetCause);
    if (blow.blocked > 0) reasons.push_back(FillText("!!FIGHT_WHY_BLOCKED", {blow.blocked}));
    if (blow.strikeBonus > 0) reasons.push_back(FillText("!!FIGHT_WHY_STRIKE", {blow.strikeBonus}));
    if (blow.boostPercent > 0) reasons.push_back(FillText("!!FIGHT_WHY_BOOSTED", {blow.boostPercent}));
    // The sign is turned, so that -20 reads as weakened by 20.
    if (blow.boostPercent < 0) reasons.push_back(FillText("!!FIGHT_WHY_WEAKENED", {-blow.boostPercent}));
    if (blow.hasAdvantage) reasons.push_back(QelLocalization::Get("!!FIGHT_WHY_ADVANTAGE"));
    return Join(std::move(reasons));
}

std::string Explain(const MoveRecord& move) {
    std::vector<std::string> reasons;
    AddTargetCause(reasons, move.targetCause);
    return Join(std::move(reasons));
}

// A positive amount is damage and a negative one is healing, here and in the rest of the show.
// That sign alone tells whether a status effect is named as Bleed or Heal. Other causes give the
// move's name if there is a move, then the marked gem, and otherwise an empty reason.
std::string Explain(const HealthRecord& health) {
    if (health.cause == HealthCause::StatusEffect)
        return StatusLine{health.change.amount > 0 ? StatusEffectType::Bleed : StatusEffectType::Heal}.GetName();
    if (health.move) return health.move->Item.Form->Name;
    return health.cause == HealthCause::GemModifier ? QelLocalization::Get("!!FIGHT_WHY_MARKED_GEM") : "";
}

std::string GetTitle(const MoveRecord& move, const MoveTray& tray) {
    if (move.kind == MoveKind::Consumable) return tray.GetConsumable(move).CurrencyName();
    const AbilityItem& item = move.move->Item;
    return fmt::format("{} <size=60%>{} {}</size>", item.Form->Name, QelLocalization::Get("!!LV"), item.AbilityLevel());
}

/// A hold is shown by its own record, which follows.
bool IsActedOut(const MoveRecord& move) {
    return !move.isOwnerHeld && !move.isSubmission;
}

/// The player has read what his own move does before he chose it.
bool NeedsDescription(const MoveRecord& move) {
    return move.isByComputer || move.kind == MoveKind::Passive;
}

std::string GetDetail(const MoveRecord& move, std::string_view ownerName) {
    // For a move the player chose himself, the detail is empty unless it is a finisher.
    if (!NeedsDescription(move)) return move.isFinisher ? QelLocalization::Get("!!FIGHT_FINISHER") : "";
    const CombatantBuffs buffs = move.owner->GetBuffs();
    const AbilityItem& item = move.move->Item;
    const std::string effect = item.ReplaceTokens(item.GetUnparsedDescription(false), nullptr, &buffs);
    return move.kind == MoveKind::Passive ? FillText("!!FIGHT_PASSIVE", {ownerName, effect}) : effect;
}

/// Puts the strength of each of these gems over it. A negative `sign` shows it as damage.
void ShowStrengths(const BoardView& view, CellSet gems, int sign) {
    for (const CellIndex cell : gems) {
        if (const PZGameBlock* gem = view.GetGame().GetBoard().GetBlock(cell))
            view.GetComponent<BoardIndicators>()->ShowDamageOrHeal(cell, sign * gem->counter);
    }
}

}  // namespace

void FightShow::ShowHaul(const HaulRecord& haul, Completion done) {
    Play(PlayHaul(haul), std::move(done));
}

// The record is taken by value, as in the other routines here: a routine goes on after its first
// wait, when the caller's reference may no longer be valid.
Routine FightShow::PlayHaul(HaulRecord haul) {
    boardEffects->ShowHaul(haul);
    ShowLoot(haul.lootGemCount);
    if (!runningHold) messages->ShowGemCounter(haul);
    // A haul without gems has nothing in flight, so it is answered without a wait.
    if (haul.gemCount > 0) co_await Pause(haulSeconds);
}

void FightShow::ShowLoot(int lootGemCount) {
    const int before = std::exchange(shownLootGemCount, lootGemCount);
    // An unchanged count ends here, so no icon flies for a haul that brought no loot.
    if (before == lootGemCount) return;
    const Ref<LootGemCounter> counter = hud->lootCounter;
    counter->GetObject().SetActive(true);
    counter->Show(lootGemCount, before);
    const Ref<LootGemIcon> trunk = counter->GetNextLootGemTarget(before);
    // Reads the count when the icon lands, not when it left. With 3 gems going to 5, the counter
    // first gets Show(5, 3) and on landing Show(5, 5); if another haul has raised the count to 6
    // meanwhile, it gets Show(6, 6).
    const Completion landed(this, [this, counter](Outcome) { counter->Show(shownLootGemCount, shownLootGemCount); });
    boardEffects->GenericFlyFX(Vec2(view->GetTransform().GetPosition()),
                               trunk ? trunk->GetTransform() : counter->GetTransform(), GemType::Loot, landed);
}

void FightShow::ShowBlow(const BlowRecord& blow, Completion done) {
    Play(PlayBlow(blow), std::move(done));
}

// Prepares the landing, starts the ring and then waits. The health bar is not touched here: it
// moves when the ring reports hits to OnHitLanded.
Routine FightShow::PlayBlow(BlowRecord blow) {
    co_await AwaitCover();
    // Must come before the ring starts, because OnHitLanded ignores hits while no landing is
    // expected.
    Expect(blow.target, Explain(blow), blow.hasAdvantage || blow.boostPercent > 0);
    ring->PlayDamageSequence({.attacker = GetSeat(*blow.attacker),
                              .target = GetSeat(*blow.target.who),
                              .tier = blow.tier,
                              .damage = blow.target.amount,
                              .eliminates = blow.target.IsFatal(),
                              .partnersFollow = !blow.isLast},
                             {});
    // Strike gems show their strength as damage, block gems as a positive number.
    ShowStrengths(*view, blow.strikeGems, -1);
    ShowStrengths(*view, blow.blockGems, 1);

    const Ref<HeroPortraitScript> portrait = hud->GetHeroPortrait(*blow.attacker);
    if (portrait) portrait->OSPDamageCountUpOnPortrait(blow.target.amount, blow.color);
    // The pose lasts as long as this local, which is until the ring has finished.
    const Hold pose = portrait ? portrait->HoldAttackPose() : Hold();
    co_await AwaitRing();
}

void FightShow::ShowMove(const MoveRecord& move, Completion done) {
    // Remembers whether the move itself does damage. If it does not, the first damage from its
    // script is acted out as the move, in StrikeForScript.
    hasMoveStruck = move.target.amount > 0;
    // The player's moves always show their stamps. For the computer, exchange gives false the
    // first time, so that move shows them, and true afterwards, so later ones do not. A move of
    // the player's leaves the flag alone, as the right side is then not evaluated.
    showsStamps = !move.isByComputer || !std::exchange(hasComputerUsedMove, true);
    // This only looks the passive up. PlayMove enters it, so the first showing gets the full card
    // and later ones the short notice.
    const bool isKnownPassive = move.kind == MoveKind::Passive && explainedMoves.contains(move.move->Item.Form);
    Play(isKnownPassive ? PlayKnownPassive(move) : PlayMove(move), std::move(done));
    // The routine may already have run to its end inside Play. The pointer is to the caller's
    // record, not to the routine's copy, so it is set only while the answer is still pending.
    if (!answer.IsPending()) return;
    shownMove = &move;
    Guarded(this, "Looking for a lesson", [] { Neighbour<ITutorial>().CheckTrigger("fight"); });
}

// Shows a move in order: the tray fires it, the card and poses go up, its owner winds up, and
// ActOut starts the ring. How long it then waits depends on whether the move strikes, is a
// finisher or is a passive.
Routine FightShow::PlayMove(MoveRecord move) {
    const bool strikes = move.target.amount > 0;
    // insert tells whether the form was missing until now. The player's own active moves are not
    // entered, since they need no description.
    const bool isNew = NeedsDescription(move) && explainedMoves.insert(move.move->Item.Form).second;
    if (move.kind == MoveKind::Move && !move.isByComputer) hasPlayerUsedMove = true;
    // Healing has a negative amount and is prepared too, hence the test against zero rather than
    // for damage.
    if (move.target.amount != 0) Expect(move.target, Explain(move), true);
    co_await Answer([&](Completion fired) { tray->ShowMove(move, fired); });

    messages->HideGemCounters();
    const PlayerState& owner = *move.owner;
    const Ref<HeroPortraitScript> portrait = hud->GetHeroPortrait(owner);
    const Hold pose = portrait ? portrait->HoldAttackPose() : Hold();
    if (portrait && move.kind == MoveKind::Passive) portrait->ShowUsingPassiveAbilityEffect();
    // The card is held by this local and so stays up through the waits below.
    const Hold card = messages->ShowBannerPowerMove(owner.Type, GetTitle(move, *tray), GetDetail(move, GetName(owner)),
                                                    Sprite::Find(move.move->Item.Form->MoveCardIconTexture));
    if (IsActedOut(move) && strikes && move.kind == MoveKind::Move) {
        ring->SetChargeTrigger(owner.Type);
        // They are back when he hits, so that their health is seen to fall.
        if (owner.Type == PlayerType::User) hiddenOpponents = hud->HideOpponentPortraits();
    }
    if (move.kind != MoveKind::Passive) co_await Pause(windUpSeconds);

    ActOut(move);
    // A passive's effect goes on while its owner still gestures.
    if (!IsActedOut(move) || move.kind == MoveKind::Passive) co_await Pause(isNew ? readingSeconds : glancingSeconds);
    // Land empties the landing with the last hit, so the loop ends at the impact, while the ring
    // may still be playing. Skipping ends it as well.
    if (move.isFinisher && strikes) {
        // The cover follows as soon as he has hit, without a walk back to his mark.
        while (!isSkipping && landing) co_await NextFrame();
    } else if (strikes || move.kind != MoveKind::Passive) {
        co_await AwaitRing();
    }
}

// The short form for a passive the player has already read about: a notice with names and icon in
// place of the card, and no turn of the tray.
Routine FightShow::PlayKnownPassive(MoveRecord move) {
    if (move.target.amount != 0) Expect(move.target, Explain(move), true);
    const AbilityData& form = *move.move->Item.Form;
    if (const Ref<HeroPortraitScript> portrait = hud->GetHeroPortrait(*move.owner))
        portrait->ShowUsingPassiveAbilityEffect();
    messages->statusDisplay->ShowBattleWarning(move.owner->Type,
                                               FillText("!!FIGHT_NOTICE", {GetName(*move.owner), form.Name}),
                                               Sprite::Find(form.MoveCardIconTexture));
    ActOut(move);
    co_await Pause(glancingSeconds);
    // A passive that does no damage is not waited for, so its owner may still be gesturing when
    // the next record is shown.
    if (move.target.amount > 0) co_await AwaitRing();
}

// Picks what the ring plays. A striking move is a full attack, unless its owner is held or it is a
// submission; then only the target reacts. A move without damage is a gesture of its owner's, and
// if it is not acted out either, the ring plays nothing.
void FightShow::ActOut(const MoveRecord& move) {
    const bool strikes = move.target.amount > 0;
    const RingSeat owner = GetSeat(*move.owner);
    const std::string& act = move.move->Item.Form->AnimTrigger;
    if (IsActedOut(move) && strikes) {
        ring->PlayDamageSequence({.attacker = owner,
                                  .target = GetSeat(*move.target.who),
                                  .kind = move.isFinisher ? RingAttack::Kind::Finisher : RingAttack::Kind::Move,
                                  .act = act,
                                  .damage = move.target.amount,
                                  .eliminates = move.target.IsFatal()},
                                 {});
    } else if (strikes) {
        ring->PlayHitReaction(GetSeat(*move.target.who), move.target.amount, move.target.IsFatal(), {});
    } else if (IsActedOut(move)) {
        ring->PlayAbilitySequence(owner, act, {});
    }
}

void FightShow::ShowHealth(const HealthRecord& health, Completion done) {
    Play(PlayHealthChange(health), std::move(done));
}

// Damage goes through the ring, whose hits lower the health. Healing has no hit to wait for, so it
// is landed directly.
Routine FightShow::PlayHealthChange(HealthRecord health) {
    const HealthChange& change = health.change;
    // Leaves before AwaitCover, so a change of nothing neither waits nor replaces an expected
    // landing.
    if (change.amount == 0) co_return;
    co_await AwaitCover();
    Expect(change, Explain(health));
    if (change.amount > 0) {
        StrikeForScript(health);
        co_await AwaitRing();
    } else {
        // Passing the whole amount makes Land treat this as the last hit, which also clears the
        // landing.
        Land(change.amount);
        co_await Pause(healingSeconds);
    }
}

// Damage from a move's script is acted out as an attack if the move is an active one, its source
// is free and the target is on the other side. Bleeding, passives, damage to his own side and the
// like show only the target's reaction.
void FightShow::StrikeForScript(const HealthRecord& health) {
    const HealthChange& change = health.change;
    const RingSeat target = GetSeat(*change.who);
    const PlayerState* source = health.source;
    const bool strikes = health.cause == HealthCause::Move && health.move && !health.move->Item.isPassive && source &&
                         source->Type != change.who->Type && !source->IsHeld();
    if (!strikes) return ring->PlayHitReaction(target, change.amount, change.IsFatal(), {});
    // For a move that did no damage itself, hasMoveStruck is false: its first scripted hit plays
    // as the move, and the next ones, finding true, as blows.
    ring->PlayDamageSequence(
        {.attacker = GetSeat(*source),
         .target = target,
         .kind = std::exchange(hasMoveStruck, true) ? RingAttack::Kind::Blow : RingAttack::Kind::Move,
         .act = health.move->Item.Form->AnimTrigger,
         .damage = change.amount,
         .eliminates = change.IsFatal()},
        {});
}

void FightShow::Expect(const HealthChange& change, std::string reason, bool isBoosted) {
    using enum VFXManager::BoostLevel;
    // Replaces whatever landing was expected. The new one has no number yet, so its first hit
    // spawns one.
    landing = {change, std::move(reason), VFXManager::Instance()->GetBoostLevelFontSize(isBoosted ? Usual : Weakened)};
}

void FightShow::OnHitLanded(const RingHit& hit) {
    // The last hit takes the full amount from the record, so the parts the ring reported need not
    // add up to it exactly.
    if (landing) Land(hit.isLast ? landing->change.amount : hit.damageSoFar);
}

// Applies a hit to the screen; amountSoFar is the running total, not this hit's share. It needs an
// expected landing, because it reads one without asking. The last hit takes the landing away,
// which is what PlayMove waits for after a finisher.
void FightShow::Land(int amountSoFar) {
    hiddenOpponents = {};
    // A copy, because the landing may be emptied two lines below while the change is still in use.
    const HealthChange change = landing->change;
    const PlayerState& player = *change.who;
    const bool isLast = amountSoFar == change.amount;
    Landing shown = isLast ? *std::exchange(landing, {}) : *landing;

    const ShownCombatant* combatant = hud->Find(player);
    // Taken before the bar is updated, so that the red flash and the sound come on the hit that
    // makes him critical and not on later ones.
    const bool wasCritical = combatant && combatant->IsCritical();
    // From 100 down to 40, a first hit of 25 shows 75 and the last shows 40. The lower bound
    // matters when damage exceeds health: from 30 with 50 damage and 0 left, a total of 35 would
    // give -5 and shows 0.
    hud->UpdateHealthBar(player, isLast ? change.after : std::max(change.before - amountSoFar, change.after));
    ShowCondition(player);
    if (combatant && combatant->IsCritical() && !wasCritical && change.after > 0 && player.Type == PlayerType::User) {
        hud->PulseRedScreen();
        PlaySoundEffect(criticalSound);
    }

    // The number is made at the first hit and handed back to the landing while more are to come,
    // so that one number counts up instead of several piling up.
    if (!shown.number) shown.number = SpawnNumber(shown);
    shown.number->ShowAmount(amountSoFar);
    if (landing) landing->number = shown.number;
}

Ref<DamageIndicator> FightShow::SpawnNumber(const Landing& landed) const {
    std::vector<Vec2> heads;
    for (const PlayerState* player : fight->GetState().teams.AllPlayers)
        heads.push_back(ring->GetScreenPoint(GetSeat(*player)));
    const PlayerType side = landed.change.who->Type;
    using enum DamageIndicator::Kind;
    // Healing is tested first, so it looks the same on both sides; damage then depends on whose it
    // is.
    const auto kind = landed.change.amount < 0 ? Healed : side == PlayerType::User ? Suffered : Dealt;
    return messages->SpawnDamageLabel(side, kind, heads, landed.fontSize, landed.reason);
}

void FightShow::ShowCondition(const PlayerState& player) {
    const ShownCombatant* shown = hud->Find(player);
    if (!shown) return;
    const bool isStunned = shown->Has(StatusEffectType::SkipNumberOfTurns);
    using enum RingCondition;
    // Being stunned outranks being tired, so a critical wrestler who is stunned shows as stunned.
    ring->SetCondition(GetSeat(player), isStunned ? Stunned : shown->IsCritical() ? Tired : Fit);
    // The outline belongs to the side's wrestler in the ring, so a change to a waiting partner
    // must not switch it.
    if (shown == hud->FindActive(player.Type)) ring->FlashOutline(shown->IsCritical(), player.Type);
}

void FightShow::ShowMeters(const MeterRecord& meters, Completion done) {
    Guarded(this, "Showing meters", [&] {
        tray->ShowMeters(meters);
        hud->ShowMeters(meters);
    });
    // Answered at once: the meters move while the next record is already being shown.
    done.Done();
}

void FightShow::ShowStatus(const StatusRecord& status, Completion done) {
    Play(PlayStatus(status), std::move(done));
}

Routine FightShow::PlayStatus(StatusRecord status) {
    hud->ShowStatus(status);
    ShowCondition(*status.who);
    // A negative index means that no effect was added. The plates and his condition are refreshed
    // by then, and there is nothing to announce.
    if (status.added < 0) co_return;
    const StatusLine& effect = status.effects.at(status.added);
    messages->statusDisplay->ShowNewStatus(status.who->Type, GetName(*status.who), effect);
    co_await Pause(newStatusSeconds);
}

void FightShow::ShowStamps(const MoveStamps& stamps, Completion done) {
    // Stamps that are not shown must still be answered, or the one who sent the record would go on
    // waiting.
    if (!showsStamps) return done.Done();
    Play(PlayStamps(stamps), std::move(done));
}

Routine FightShow::PlayStamps(MoveStamps stamps) {
    co_await Answer([&](Completion landed) { stampEffects->ShowStamps(stamps, landed); });
    // Added only after the stamps have landed, and only while the owner is pinned, as the bonus
    // goes to the display of the pin.
    if (stamps.target == StampTarget::PinCount && stamps.owner->pinned) hud->holdDisplay->AddBonus(stamps.amount);
}

void FightShow::ShowMeterFlight(const MeterFlight& flight, Completion done) {
    Guarded(this, "Showing stolen charge", [&] { boardEffects->ShowMeterFlight(flight); });
    done.Done();
}

void FightShow::ShowComputerPick(const MoveSelection& selection, Completion done) {
    // Uses the choice ShowMove made for the latest move, so picks are left out along with the
    // stamps.
    if (!showsStamps) return done.Done();
    Play(PlayComputerPick(selection), std::move(done));
}

Routine FightShow::PlayComputerPick(MoveSelection selection) {
    co_await Answer([&](Completion shown) { tray->ShowComputerPick(selection, shown); });
}
