/*
 * Shows a wrestler's missing health and lets the player heal him or ask his faction for help.
 * Refresh is the centre: it reads the health, hides the widget if nothing is missing, settles the
 * state and lets ShowControls fill the plate. OnFrame repeats it as the clock moves on. A tap runs
 * from OnClickHeal through Heal to the server, and the answer starts Fill, which animates the bar.
 * While an answer is awaited or the bar fills, Refresh does nothing, so code that needs a redraw
 * must end that phase first.
 */
#include "roster/tiles/cards/HealthInfoGroup.h"

#include "core/events/QelDebug.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/effects/Effect.h"
#include "engine/graphics/Display.h"
#include "engine/input/InputModule.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "inventory/BoostController.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/CountdownTexts.h"
#include "resources/audio/SoundEffect.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/cards/HealthBarScript.h"
#include "services/platform/IAgeGate.h"
#include "social/factions/IFactions.h"
#include "superstars/HealingManager.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

using State = HealthInfoGroup::HealthInfoState;

constexpr float fillSeconds = 2;
/// The popups of the outer cards move this far towards the middle of the screen, at most.
constexpr float popupReach = 95;
/// So much room stays between a popup and the side of the screen.
constexpr float popupMargin = 14;

bool IsInjuredState(State state) {
    return state == State::INJURED || state == State::REQUEST_HELP;
}

// The toggle swaps within two pairs: one heal with a full heal, and healing an injury with asking
// for help. REQUEST_HELP takes the default branch back to INJURED.
State GetPartner(State state) {
    switch (state) {
    case State::SINGLE_HEAL: return State::MAX_HEAL;
    case State::MAX_HEAL: return State::SINGLE_HEAL;
    case State::INJURED: return State::REQUEST_HELP;
    default: return State::INJURED;
    }
}

bool HasHelpers() {
    return !Neighbour<IFactions>().GetPlayerAllianceName().empty() && !Neighbour<IAgeGate>().IsSocialNetworkLocked();
}

void FillSample(HealthInfoGroup& widget) {
    widget.Populate(SampleRoster::GetWrestler("SS_diva"));
}

}  // namespace

SCREEN("frontEnd_health_info", HealthInfoGroup, FillSample);
// OpenHealthPopup gives up without the root, and the tweens are then never reached. With the root
// present they are used unchecked, so the three belong together in a template.
MAY_BE_LEFT_OUT(HealthInfoGroup, HealthPopupRoot, ShowPopupTween, HidePopupTween);

void HealthInfoGroup::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, isOpponent, healthRootObject, HealButtonGroup, toggleButtonGroup, HealthPopupRoot, healthBarScript);
    FIELDS(f, healButton, descriptionLabel, costLabel, showDescriptionTween, ShowPopupTween, HidePopupTween);
    FIELDS(f, healthBarFill, healthBarFull);
    ACTIONS(f, OnClickHeal, OnClickToggleHealButton, OpenHealthPopup);
}

void HealthInfoGroup::PopulateInSlot(WrestlerPtr newWrestler, WrestlerSlotMode mode, int newSlot) {
    slotMode = mode;
    slot = newSlot;
    // Populating again with the same wrestler keeps the chosen state, a running fill and an open
    // popup.
    if (newWrestler != wrestler) {
        wrestler = std::move(newWrestler);
        filling.Stop();
        // An answer still on its way for the previous wrestler finds this flag cleared and is
        // dropped in Heal.
        awaitsHeal = false;
        state = State::SINGLE_HEAL;
        CloseHealthPopup();
    }
    healthBarScript->isAlly = !isOpponent;
    healthBarScript->Init();
    Refresh();
}

void HealthInfoGroup::SetHealActive(bool active) {
    isHealActive = active;
    // A running fill would make Refresh return at once, so it has to end first.
    if (!active) filling.Stop();
    Refresh();
}

void HealthInfoGroup::OnFrame() {
    // A hidden widget is not redrawn from here; another caller of Refresh has to bring it back. If
    // Refresh is held off, shownAt keeps its old value and the next frame tries again.
    if (healthRootObject->IsActiveSelf() && shownAt != QZUtils::EpochTime()) Refresh();
}

// Before a match, the bar shows the health that the wrestler will have in it.
BuffedHealth HealthInfoGroup::GetHealth() const {
    const LineupHost* host = GetComponentInParents<LineupHost>();
    // The wrestler is dereferenced from here on, so callers must have made sure that there is one.
    if (!host || host->IsFightCardHub()) return GetWrestlerHealthWithTrainerBuffR15(*wrestler);
    const PlayerType side = isOpponent ? PlayerType::Opponent : PlayerType::User;
    return BoostController::Instance()->GetHealthInBattle(side, wrestler);
}

void HealthInfoGroup::Refresh() {
    if (IsAnimating() || awaitsHeal) return;
    shownAt = QZUtils::EpochTime();
    const BuffedHealth health = wrestler ? GetHealth() : BuffedHealth{};
    const bool isShown = isHealActive && slotMode != WrestlerSlotMode::DefensiveSS && health.current < health.max;
    healthRootObject->SetActive(isShown);
    healthShown.Raise();
    if (!isShown) return CloseHealthPopup();

    const bool isDown = health.current < 1;
    healthBarScript->SetHealth(health.current, health.max, isDown ? DescribeInjury() : "");
    // The state changes only when the wrestler crosses between injured and not injured. The
    // player's choice of MAX_HEAL or REQUEST_HELP therefore survives the regular redraws.
    if (isDown != IsInjuredState(state)) state = isDown ? State::INJURED : State::SINGLE_HEAL;
    // With fewer than two usable packs a full heal offers nothing beyond a single one.
    if (state == State::MAX_HEAL && CountUsablePacks() < 2) state = State::SINGLE_HEAL;
    ShowControls();
}

// An empty result makes SetHealth show the numbers instead. The recovery time is named only for
// the player's own wrestler who is in neither a fight card nor a feud.
std::string HealthInfoGroup::DescribeInjury() const {
    if (isOpponent || wrestler->InFightCard) return {};
    if (wrestler->InFactionFeud) return QelLocalization::Get("!!FC_INJURED_LABEL");
    return fmt::format("{} {}", QelLocalization::Get("!!INJURED_LABEL"),
                       CountdownTexts::BuildTimerString2(wrestler->GetTimeUntilRecoveryFromInjury()));
}

// Where this is false the bar may still be shown, but ShowControls takes the plate away and
// OnClickHeal ignores taps.
bool HealthInfoGroup::CanBeHealed() const {
    return wrestler && !isOpponent && !wrestler->InFightCard && !wrestler->InFactionFeud;
}

void HealthInfoGroup::SetState(HealthInfoState newState) {
    state = newState;
    Refresh();
}

int HealthInfoGroup::CountUsablePacks() const {
    return HealingManager::IsFree() ? wrestler->GetRequiredHealthPackCountToMaxHealth()
                                    : wrestler->GetMaxHealHealthPackCount();
}

// Any state but MAX_HEAL is priced as one heal, which includes INJURED.
int HealthInfoGroup::GetPackCost() const {
    if (state == State::MAX_HEAL) return CountUsablePacks();
    return wrestler->health.GetPacksForOneHeal(wrestler->GetHealthRules());
}

void HealthInfoGroup::ShowControls() {
    HealButtonGroup->SetActive(CanBeHealed());
    if (!CanBeHealed()) return;
    toggleButtonGroup->SetActive(IsInjuredState(state) ? HasHelpers() : CountUsablePacks() > 1);
    if (state == State::REQUEST_HELP) return ShowHelpRequest();

    const int cost = GetPackCost();
    const int held = HealingManager::GetPacksAtHand();
    // This undoes the lock that ShowHelpRequest may have left. The button stays active even when
    // packs are short, since the tap then leads to OfferPacks.
    healButton->SetInteractable(true);
    descriptionLabel->SetText(HealingManager::IsFree() ? QelLocalization::Get("!!HEAL")
                                                       : FillText("!!HEAL_COST", {cost}));
    // With a cost of 3 and 2 packs held, the short variant of the text is taken; with 3 held, the
    // normal one.
    costLabel->SetText(HealingManager::IsFree()
                           ? QelLocalization::Get("!!FREE")
                           : FillText(held < cost ? "!!HEARTS_HELD_SHORT" : "!!HEARTS_HELD", {held}));
}

void HealthInfoGroup::ShowHelpRequest() {
    const bool isPending = Neighbour<IFactions>().HasPendingHealRequest(wrestler->Form->ID);
    healButton->SetInteractable(!isPending);
    descriptionLabel->SetTemplateText(isPending ? "!!ALLIANCE_REQUESTED_LABEL" : "!!FACTION_JOIN_REQUEST");
    costLabel->SetText("");
}

Ref<SceneObject> HealthInfoGroup::GetHealButtonRoot() const {
    return healButton->GetObject();
}

void HealthInfoGroup::OnClickToggleHealButton() {
    SetState(GetPartner(state));
    // The bar may still be filling, but the plate must name the price that a tap now pays.
    if (IsAnimating()) ShowControls();
    showDescriptionTween->Play();
    if (state == State::REQUEST_HELP) Neighbour<IFactions>().UpdateHealRequestData();
}

void HealthInfoGroup::OnClickHeal() {
    if (!CanBeHealed() || awaitsHeal) return;
    if (state == State::REQUEST_HELP) return RequestHelp();
    // The plate shows the next heal from here on, also when the player taps again while the bar fills.
    filling.Stop();
    // Refresh may also turn MAX_HEAL back into SINGLE_HEAL, so the price must be worked out after
    // it.
    Refresh();
    if (wrestler->GetTimeUntilFullHealth() <= 0) return;

    // A price of 3 with 1 pack at hand leaves 2 to offer.
    const int missing = GetPackCost() - HealingManager::GetPacksAtHand();
    if (missing > 0) return OfferPacks(missing);
    // The health before the heal is read now, because the animation later starts from it.
    Heal(state == State::MAX_HEAL ? GetPackCost() : 1, GetHealth().current);
}

void HealthInfoGroup::RequestHelp() {
    // Refresh keeps REQUEST_HELP while the wrestler is down, so the state can outlast the
    // conditions under which the toggle was offered.
    if (!HasHelpers()) {
        SimplePopupController::Instance()->ShowMessage("!!ALLIANCE_JOIN_PROMPT_TITLE",
                                                       "!!ALLIANCE_JOIN_PROMPT_MESSAGE");
        return;
    }
    Neighbour<IFactions>().SendHealRequest(wrestler->Form->ID, Completion(this, [this](Outcome) { Refresh(); }));
}

void HealthInfoGroup::OfferPacks(int missing) {
    const Completion bought(this, [this, patient = wrestler](Outcome outcome) {
        // The tap is replayed from the start, so health, state and price are checked anew. If the
        // widget has moved on to another wrestler meanwhile, nothing is spent on him.
        if (outcome == Outcome::Done && wrestler == patient) OnClickHeal();
    });
    HealingManager::OfferPacks(missing, wrestler->Form->Name(), bought);
}

// The server heals by one pack or to the full, so packs that do not reach that far are used one after another.
void HealthInfoGroup::Heal(int packs, int startingHP) {
    // If 5 packs are needed, a call with 5 heals in one request. A call with 3 is not to the full:
    // it uses one pack and leaves 2, which makes three requests in a row.
    const bool isToFull = packs > 1 && packs >= wrestler->GetRequiredHealthPackCountToMaxHealth();
    const int packsLeft = isToFull ? 0 : packs - 1;
    const Completion healed(this, [=, this](Outcome outcome) {
        if (!std::exchange(awaitsHeal, false)) return;
        if (outcome == Outcome::Failed)
            QelDebug::LogCriticalError(isToFull ? "MaxHealWrestler Fail" : "HealWrestler Fail");
        // Any outcome but Done ends the chain. The flag is already cleared, so Refresh can draw
        // whatever earlier packs have achieved.
        if (outcome != Outcome::Done) return Refresh();
        // The same startingHP is handed down the chain, so one animation covers the whole rise.
        packsLeft > 0 ? Heal(packsLeft, startingHP) : AnimateHealthChange(startingHP);
    });
    // The flag is raised before the request, so that even an immediate answer would find it set.
    awaitsHeal = true;
    if (isToFull) return HealingManager::HealWrestlerWithHealthPacks(*wrestler, healed);
    HealingManager::HealWrestlerWithOnePack(*wrestler, healed);
}

void HealthInfoGroup::AnimateHealthChange(int startingHP) {
    filling.Stop();
    filling = StartRoutine(Fill(startingHP));
}

Routine HealthInfoGroup::Fill(int startingHP) {
    const BuffedHealth health = GetHealth();
    if (IsInjuredState(state) || CountUsablePacks() < 2) state = State::SINGLE_HEAL;
    // Refresh is held off during the fill, so the plate is updated here directly.
    health.current < health.max ? ShowControls() : HealButtonGroup->SetActive(false);
    if (health.current >= health.max) CloseHealthPopup();
    healthShown.Raise();
    PlaySoundEffect(healthBarFill);
    Effect::Spawn("heal", GetObject(), healthBarScript->GetTransform().GetPosition());

    const Callback<float> show(this, [=, this](float progress) {
        // The rise is fast at first and slows towards the end. Halfway through, eased is 0.75, so
        // a heal from 1000 to 3000 already shows 2500.
        const float eased = 1 - (1 - progress) * (1 - progress);
        healthBarScript->SetHealth(startingHP + (health.current - startingHP) * eased, health.max);
    });
    co_await Ramp(0, 1, fillSeconds, show);
    if (health.current >= health.max) PlaySoundEffect(healthBarFull);
    // The next frame draws the health anew, once this routine no longer holds the bar.
    shownAt = 0;
}

void HealthInfoGroup::CloseAllHealthPopups() {
    for (const Ref<HealthInfoGroup>& widget : FindAll<HealthInfoGroup>()) widget->CloseHealthPopup();
}

void HealthInfoGroup::OpenHealthPopup() {
    // This is read before all popups are closed, so a second tap on the same bar closes its popup
    // instead of opening it again.
    const bool wasOpen = isHealthPopupOpen;
    CloseAllHealthPopups();
    if (wasOpen || !HealthPopupRoot || !CanBeHealed()) return;
    const LineupHost* host = GetComponentInParents<LineupHost>();
    const int cards = host ? host->GetSlotCount() : 1;
    RectTransform& popup = HealthPopupRoot->GetRect();
    // Slots count from 0. With three cards the shifts are 47.5, 0 and -47.5, so the left popup
    // moves right and the right one left.
    const float shift = cards < 2 ? 0 : popupReach - 2 * popupReach * (slot + 1) / (cards + 1);
    // The popup is wider than its card, and must keep clear of the screen's sides.
    const float room = std::max((Display::GetUnitSize().x - popup.GetSize().x) / 2 - popupMargin, 0.0f);
    const float cardX = GetTransform().GetPosition().x;
    // The clamp works in screen coordinates around the middle, and subtracting cardX leads back to
    // an offset from the card. With a card at -300, a shift of 47.5 and a room of 200, -252.5
    // becomes -200 and x is 100.
    const float x = std::clamp(cardX + shift, -room, room) - cardX;
    popup.SetAnchoredPosition({x, popup.GetAnchoredPosition().y});
    isHealthPopupOpen = true;
    ShowPopupTween->Play();
    GetInputModule().pressed.Connect(this, &HealthInfoGroup::OnPress);
    BackButtonManager::SetTakesBackKey({this, &HealthInfoGroup::CloseHealthPopup}, true);
}

// A press elsewhere closes the popup. One on the bar or on its plate is for them to answer.
void HealthInfoGroup::OnPress(const PointerEvent& event) {
    // A press that hits nothing at all closes the popup too.
    if (!event.hit || !event.hit->IsInside(GetObject())) CloseHealthPopup();
}

void HealthInfoGroup::CloseHealthPopup() {
    // Callers need not know whether the popup is open: on a closed one, neither the tween nor the
    // back key is touched.
    if (!std::exchange(isHealthPopupOpen, false)) return;
    HidePopupTween->Play();
    BackButtonManager::SetTakesBackKey({this, &HealthInfoGroup::CloseHealthPopup}, false);
}
