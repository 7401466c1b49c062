/*
 * Turns the difference between what the player holds and the recorded baselines into flights of
 * icons. `Collect` moves each gain into its lane's `waiting` and starts `Present` unless that is
 * running. `Present` gives each waiting lane its own `Fly`, which shifts the amount to `flying`
 * and takes it off as icons land. `GetShownAmount` subtracts whatever is still under way from the
 * holdings, so a counter catches up as the icons arrive.
 */
#include "frontend/navigation/CurrencyGains.h"

#include "core/text/FillText.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/loading/LoadingScreenController.h"
#include "loot/flights/ItemTravelManager.h"
#include "profile/PlayerInfoScript.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(CurrencyGains);

namespace {

using Kind = CurrencyGains::Kind;

constexpr std::array kinds{Kind::Soft, Kind::Stars, Kind::Hard};
// Indexed by `Kind`, so the order must follow the enum.
constexpr std::array<const char*, Kind::KindCount> itemIds{CurrencyIds::SoftCurrency, "PresentationStarCurrency",
                                                           CurrencyIds::HardCurrency};
constexpr float leadInSeconds = 0.2f;
constexpr float beatSeconds = 0.75f;
/// A flight that has not reported its end by then is over all the same.
constexpr double longestFlightSeconds = 10;

int GetHeld(Kind kind) {
    // Stars are held in the player data, though their baseline lies beside the other two in the
    // resource data.
    if (kind == Kind::Stars) return GRPlayerData::Current().RankXP;
    return GRResourceData::Current().GetCurrencyAmount(itemIds[kind]);
}

/// Returns what has come since the baselines were recorded. A baseline below 0 has never been.
int GetGain(Kind kind) {
    const GRResourceData& inventory = GRResourceData::Current();
    const int last =
        std::array{inventory.LastSoftCurrency, inventory.LastStarCurrency, inventory.LastHardCurrency}[kind];
    // Spending is no gain: with a baseline of 100 and 80 held, the result is 0 and not -20.
    return last < 0 ? 0 : std::max(GetHeld(kind) - last, 0);
}

bool HasNewLevel() {
    return GRPlayerData::Current().LastLevel() != GRPlayerData::Current().currentLevel;
}

}  // namespace

void CurrencyGains::Lane::Describe(Fields& f) {
    FIELDS(f, row);
}

void CurrencyGains::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, lanes, panelTween);
}

// The flights end with their routines. What was still waiting is counted at once too.
void CurrencyGains::OnDisable() {
    for (Lane& lane : lanes) {
        // Only `waiting` is reset here; `flying` and `flights` are given back by the `Hold` in
        // each `Fly`.
        lane.waiting = 0;
        if (lane.row) lane.row->SetActive(false);
    }
}

void CurrencyGains::Collect() {
    const bool isTournament = GameStateData::Current().CurrentPuzzleMode == PuzzleMode::ToC;
    for (const Kind kind : kinds) {
        if (kind != Stars || !isTournament) lanes[kind].waiting += GetGain(kind);
    }
    // The gains above are measured against the baselines, so they have to be read before these
    // move on.
    GRResourceData::Current().UpdateLastCurrencies(true);
    // A gain that comes during a presentation stays in `waiting`. If its lane has already had its
    // turn, a later call starts another run.
    if (!presentation.IsActive() && (IsAnyWaiting() || HasNewLevel())) presentation = StartRoutine(Present());
}

int CurrencyGains::GetShownAmount(Kind kind) const {
    // Holding 150 against a baseline of 100 shows 100, and still does while the 50 are waiting or
    // flying. Once 20 have landed it shows 120. Spending during a flight can push the difference
    // below 0, hence the limit.
    return std::max(GetHeld(kind) - GetGain(kind) - lanes[kind].waiting - lanes[kind].flying, 0);
}

bool CurrencyGains::IsPresenting() const {
    // Flights go on after the routine that launched them has finished, so both are checked.
    return presentation.IsActive() || std::ranges::any_of(lanes, &Lane::flights);
}

bool CurrencyGains::IsAnyWaiting() const {
    return std::ranges::any_of(lanes, &Lane::waiting);
}

Routine CurrencyGains::Present() {
    while (LoadingScreenController::HasInstance()) co_await NextFrame();
    co_await Seconds(leadInSeconds);
    // Read once, so that the panel, the turn and the closing event agree even if the level changes
    // during the waits.
    const bool isLevelClear = HasNewLevel();
    // Whatever home announces would lie over the panel and the flights, so these take a turn of their own.
    Hold turn;
    if (isLevelClear)
        co_await Answer([&](Completion begun) { turn = ItemTravelManager::TakeNoticeTurn(panelTween, begun); });
    if (isLevelClear && IsAnyWaiting()) {
        ShowPanel();
        co_await Seconds(beatSeconds);
    }
    for (const Kind kind : kinds) {
        const Lane& lane = lanes[kind];
        if (lane.waiting == 0) continue;
        StartRoutine(Fly(kind, startOverride.value_or(lane.row->GetTransform().GetPosition())));
        lane.row->SetActive(false);
        // The next flight starts after a beat, without waiting for the previous one to land.
        co_await Seconds(beatSeconds);
    }
    startOverride.reset();
    if (!isLevelClear) co_return;
    // Without this, `HasNewLevel` would stay true and `Collect` would present the same level
    // again.
    GRPlayerData::Current().CacheLastLevel();
    levelPresented.Raise();
}

void CurrencyGains::ShowPanel() {
    panelTween->Play();
    for (const Lane& lane : lanes) {
        if (lane.waiting == 0) continue;
        lane.row->GetComponentInChildren<Label>()->SetText(FillText("+{0}", {lane.waiting}));
        lane.row->SetActive(true);
    }
}

Routine CurrencyGains::Fly(Kind kind, Vec3 start) {
    struct Flight {
        int left;
        bool isOver = false;
    };
    Lane& lane = lanes[kind];
    // Shared with the callback, which may still be called after this routine has given up waiting.
    const auto flight = std::make_shared<Flight>(std::exchange(lane.waiting, 0));
    lane.flying += flight->left;
    ++lane.flights;
    // Takes back only what has not landed: 30 of 50 after 20 have arrived. It also sets `left` to
    // 0, so a late callback cannot subtract anything twice.
    Hold inTheAir([&lane, flight] {
        lane.flying -= std::exchange(flight->left, 0);
        --lane.flights;
    });

    const Callback<bool, int> onCollect(this, [this, kind, flight](bool isLast, int count) {
        const int arrived = std::min(count, flight->left);
        flight->left -= arrived;
        lanes[kind].flying -= arrived;
        flight->isOver |= isLast;
        // The end is announced once, at the bottom of the routine, which also covers a flight that
        // timed out.
        if (!isLast) landed.Raise(kind, false);
    });
    const Ref<ItemTravelManager> travel = ItemTravelManager::Instance();
    const Vec3 end = travel->GetDesTransform(itemIds[kind])->GetTransform().GetPosition();
    travel->AddRewards(itemIds[kind], flight->left, start, end, onCollect);

    const double deadline = World::GetClock().GetRealTime() + longestFlightSeconds;
    while (!flight->isOver && World::GetClock().GetRealTime() < deadline) co_await NextFrame();
    // Released before the event, so that listeners already get the full amount from
    // `GetShownAmount`.
    inTheAir.Release();
    landed.Raise(kind, true);
}
