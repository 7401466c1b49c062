/*
 * Keeps the top bar current by looking again in every late frame instead of waiting to be told. A
 * frame first finds the screen that the bars surround and puts their canvas above it, then stops
 * if the counters are held, and otherwise collects gains before it writes the amounts. Coins and
 * diamonds are read through the gains object, while rank and hearts come straight from the
 * profile. Holding the counters and hiding the bars are both counted, so several callers may
 * overlap and the last release ends the effect.
 */
#include "frontend/navigation/TopMenuController.h"

#include "app/session/SessionManager.h"
#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/CurrencyCounter.h"
#include "loot/flights/ItemTravelManager.h"
#include "modes/events/IEventCalendar.h"
#include "profile/PlayerInfoScript.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/tables/CurrencyData.h"
#include "social/factions/IFactions.h"
#include "store/IStoreEntrance.h"
#include "tutorial/rules/TipType.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(TopMenuController);

namespace {

// The order of the checks is the order of precedence: a running boost hides everything else, a
// full bank has nothing to count down to, and what remains is the wait for the next heart.
std::string DescribeHeartsTimer() {
    if (TopMenuController::IsInfiniteHeartsActive())
        return CountdownTexts::BuildBoostTimeLeftString(Neighbour<IEventCalendar>().GetInfiniteHeartsSecondsLeft());
    GRResourceData& inventory = GRResourceData::Current();
    if (inventory.IsHealthPackBankMax()) return QelLocalization::Get("!!MAX");
    return CountdownTexts::BuildTimerStringForHealthPack(inventory.Timers.GetTimeToRefillHealthPack());
}

}  // namespace

void TopMenuController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, gains, hardCounter, bars, rankCounter, lifeCounter, softCounter, tipConfig);
    ACTIONS(f, OnClickSettings, OnClickShowStore, OnClickXPBar, OnClickLivesBar, OnClickTotalSC, OnClickTotalHC);
}

void TopMenuController::OnFirstFrame() {
    // StayAboveScreen overwrites the canvas's order in each frame, so the original has to be read
    // here, before the first late frame. It serves as the floor from then on.
    ownSortingOrder = bars->GetSortingOrder();
    const Ref<ItemTravelManager> travel = ItemTravelManager::Instance();
    travel->TargetSoft = softCounter->icon;
    travel->TargetLife = lifeCounter->icon;
    // A separate ticket store shows the diamonds on its own button, on the home screen.
    hardCounter->GetObject().SetActive(!FeatureSwitches::SeparatedTicketStore());
    travel->TargetHard = hardCounter->icon;
    gains->landed.Connect(this, &TopMenuController::OnLanded);
    gains->levelPresented.Connect(rankCounter.Get(), &CurrencyCounter::Pop);
}

void TopMenuController::OnEnable() {
    // Without a ready session the request is dropped, not kept for later.
    if (SessionManager::IsReady()) SessionManager::Instance()->RequestCurrencyUpdate();
}

void TopMenuController::OnLateFrame() {
    const Ref<UIScreen> framed = FindFramedScreen();
    // Sorting comes before the early return, so the bars stay above a new screen even while the
    // counters are held or no profile exists yet.
    StayAboveScreen(framed);
    if (!PlayerInfoScript::HasInstance() || AreCountersHeld(framed)) return;
    // Gains are collected first, so that the amounts read below already take them into account.
    gains->Collect();
    UpdateCurrencies();
    if (SessionManager::IsReady()) UpdateHeartsTimer();
}

/// Returns null while the top screen covers the bars.
Ref<UIScreen> TopMenuController::FindFramedScreen() const {
    const Ref<UIScreen> ground = UIManager::Instance()->GetNonOverlayPopupTopScreen();
    return ground && !ground->hideTopBottomBar ? ground : nullptr;
}

// What a reveal has brought may lead on to a screen where the player pays.
bool TopMenuController::AreCountersHeld(const Ref<UIScreen>& framed) {
    // While nothing is held this follows the framed screen, so once a hold begins it still names
    // the screen of that moment. Take a hold on screen A: a screen that covers the bars gives null
    // and the hold goes on, screen B lets the counters run, and a return to A stops them again if
    // the hold is still there.
    if (counterHolds == 0 || !heldOn) heldOn = framed;
    return counterHolds > 0 && (!framed || framed == heldOn);
}

// A screen that opens over a popup is raised above that popup, and so above the bars' usual place.
void TopMenuController::StayAboveScreen(const Ref<UIScreen>& framed) {
    const Ref<Canvas> canvas = framed ? framed->GetComponent<Canvas>() : nullptr;
    // Orders compare only within one sorting layer, so a canvas on another layer has no say.
    const bool isRaised = canvas && canvas->GetSortingLayer() == bars->GetSortingLayer();
    // With an own order of 10, a screen at 25 lifts the bars to 26, and a screen at 5 leaves them
    // at 10. Once the raised screen is gone they drop back to 10.
    bars->SetSortingOrder(std::max(ownSortingOrder, isRaised ? canvas->GetSortingOrder() + 1 : 0));
}

void TopMenuController::UpdateCurrencies() {
    rankCounter->Show(GRPlayerData::Current().LastLevel());
    softCounter->Show(gains->GetShownAmount(CurrencyGains::Soft));
    hardCounter->Show(gains->GetShownAmount(CurrencyGains::Hard));
    lifeCounter->Show(GRResourceData::Current().HealthPack());
    lifeCounter->SetInfinite(IsInfiniteHeartsActive());
}

// Asking for the time also has the server asked for a heart that is due.
void TopMenuController::UpdateHeartsTimer() {
    const std::pair state(QZUtils::EpochTime(), GRResourceData::Current().HealthPack());
    // The exchange stores the new pair and compares the old one, so the text is built again only
    // when the second or the number of hearts changes, not in every frame. A boost that starts or
    // ends shows at the next such change.
    if (std::exchange(timerState, state) != state) lifeCounter->timer->SetText(DescribeHeartsTimer());
}

void TopMenuController::OnLanded(CurrencyGains::Kind kind, bool isOver) {
    // The counter pops for each landing except the call that reports the end.
    if (kind == CurrencyGains::Soft && !isOver) softCounter->Pop();
    if (kind == CurrencyGains::Hard && !isOver) hardCounter->Pop();
}

bool TopMenuController::IsInfiniteHeartsActive() {
    // An empty boost name settles the answer before the calendar is asked.
    return !MiscParams::InfiniteHeartsBoostID().empty() &&
           Neighbour<IEventCalendar>().GetInfiniteHeartsSecondsLeft() > 0;
}

bool TopMenuController::IsCurrencyUpdating() {
    return HasInstance() && Instance()->gains->IsPresenting();
}

Hold TopMenuController::HoldCounters() {
    ++counterHolds;
    // The bar may be gone before the hold is released, so the count is touched only if it still
    // exists.
    return Hold([self = Ref(this)] {
        if (self) --self->counterHolds;
    });
}

void TopMenuController::GetHeartTweenStart(Vec3 from) {
    // The counters are held before the heart sets off, so that the number does not rise while the
    // icon is still on its way. The callback shares ownership of the hold, which therefore lasts
    // until the callback lets go.
    const auto stillCounters = std::make_shared<Hold>(HoldCounters());
    const Callback<bool, int> onCollect(this, [this, stillCounters](bool isLast, int) {
        stillCounters->Release();
        if (!isLast) lifeCounter->Pop();
    });
    ItemTravelManager::Instance()->AddRewards(CurrencyIds::HealthPack, 1, from,
                                              lifeCounter->icon->GetTransform().GetPosition(), onCollect);
}

Hold TopMenuController::HideTopBar() {
    ++hiders;
    bars->GetObject().SetActive(false);
    return Hold([self = Ref(this)] {
        // With two hiders the first release brings the count from 2 to 1 and the bars stay hidden;
        // the second brings it to 0 and shows them.
        if (self && --self->hiders == 0) self->bars->GetObject().SetActive(true);
    });
}

void TopMenuController::OnClickHome() {
    BottomMenuController::Instance()->BackToHomeMenu();
}

void TopMenuController::OnClickSettings() {
    UIManager::Instance()->QueuePush("general_settings_popup");
}

bool TopMenuController::ShowStore(std::string storeTab) {
    // OnClickShowStore ignores this result, so a tap during a transition is simply lost.
    if (!UIManager::Instance()->IsScreenTransitionIdle()) return false;
    Neighbour<IStoreEntrance>().ShowStore(storeTab);
    return true;
}

void TopMenuController::ShowTip(CurrencyCounter& counter, std::string text) {
    UIToolTipController::Instance()->Show(*counter.icon, tipConfig, std::move(text));
}

void TopMenuController::OnClickXPBar() {
    if (PlayerInfoScript::HasInstance()) Neighbour<IFactions>().ShowPlayerProfile(GRPlayerData::Current().ID);
}

void TopMenuController::OnClickLivesBar() {
    if (PlayerInfoScript::HasInstance()) BottomMenuController::ProcessHeartUpsell();
}

void TopMenuController::OnClickTotalSC() {
    if (!PlayerInfoScript::HasInstance()) return;
    // The tip gives the amount in the profile, which need not be the one that the counter shows
    // while gains are held or in flight.
    ShowTip(*softCounter, FillText("!!TOTAL_SC", {GRResourceData::Current().SoftCurrency()}));
}

void TopMenuController::OnClickTotalHC() {
    UIManager::Instance()->QueuePush("frontend_currency_tip", ScreenInfo().Add("tipType", TipType::Hardcurrency));
}
