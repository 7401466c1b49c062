/*
 * Plays the way from the league and points last shown to the current ones. Refresh puts the old
 * state on screen and starts CatchUp, which counts the points and hands a new league to
 * ChangeLeague. What was last shown lives in the hub controller, so it is shared by the places
 * that show a standing and does not start over with each of them. ShowLeague has to run before
 * ShowPoints, which measures the bar against the current league.
 */
#include "modes/pvp/tiles/LeagueStanding.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/ornaments/Bar.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/loading/SlideShowController.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(LeagueStanding);

namespace {

constexpr float leadInSeconds = 0.5f;
constexpr float countSeconds = 1.2f;
/// A shield leaves over one edge of the screen, and the next one comes from the other.
constexpr float shieldWay = 420;
constexpr float shieldSeconds = 0.25f;

}  // namespace

void LeagueStanding::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, crest, shield, ribbon, rays, leagueName, points, goal, aim, way, changeText, changeTween);
}

void LeagueStanding::OnEnable() {
    PVPHubController::Instance()->changed.Connect(this, &LeagueStanding::Refresh);
    Refresh();
}

void LeagueStanding::Refresh() {
    const Ref<PVPHubController> tournaments = PVPHubController::Instance();
    // A change during the catching up needs no second routine, because CatchUp reads the player's
    // points again in each round.
    if (!tournaments->Player || IsCatchingUp()) return;
    const PVPLeaderboardData* lastLeague = PVPHubController::GetLastShownLeague();
    // The first time there is nothing to catch up with, so the present league is stored and shown
    // without a promotion. The line below does the same for the points.
    if (!lastLeague) PVPHubController::SetLastShownLeague(tournaments->GetLeague());
    tournaments->shownRankPoints = tournaments->shownRankPoints.value_or(tournaments->Player->rankpoint);
    ShowLeague(lastLeague ? *lastLeague : tournaments->GetLeague());
    ShowPoints(static_cast<float>(*tournaments->shownRankPoints));
    // A change of league that was cut short may have left the crest beyond the edge.
    crest->SetAnchoredPosition({});
    catchingUp = StartRoutine(CatchUp());
}

/// Another match may change the points meanwhile.
Routine LeagueStanding::CatchUp() {
    while (!IsInView()) co_await NextFrame();
    co_await Seconds(leadInSeconds);
    const Ref<PVPHubController> tournaments = PVPHubController::Instance();
    while (tournaments->Player) {
        const int seen = *tournaments->shownRankPoints;
        const int goal = tournaments->Player->rankpoint;
        const PVPLeaderboardData* next = &tournaments->GetLeague();
        // Both have to agree. If the shown points were just set to the present ones while the
        // stored league is older, only the league has to change.
        if (goal == seen && next == league) break;
        co_await Ramp(static_cast<float>(seen), static_cast<float>(goal), countSeconds,
                      {this, &LeagueStanding::ShowPoints});
        // Stored after the count, so a count that is cut short begins again from the old points.
        // ChangeLeague reads the value, so it has to be stored before that call.
        tournaments->shownRankPoints = goal;
        if (next != league) co_await ChangeLeague(next);
    }
}

Routine LeagueStanding::ChangeLeague(const PVPLeaderboardData* next) {
    const bool isPromotion = league->RankPointRangeStart < next->RankPointRangeStart;
    // A promotion leaves to the left and brings the new shield in from the right, from 420 to 0. A
    // descent goes the other way round.
    const float exit = isPromotion ? -shieldWay : shieldWay;
    const Callback<float> move(this, [this](float x) { crest->SetAnchoredPosition({x, 0}); });
    co_await Ramp(0, exit, shieldSeconds, move);
    // The league counts as shown from the moment the old shield is gone. If the rest is cut short,
    // the change does not play again.
    PVPHubController::SetLastShownLeague(*next);
    ShowLeague(*next);
    ShowPoints(static_cast<float>(*PVPHubController::Instance()->shownRankPoints));
    changeText->SetTemplateText(isPromotion ? "!!PVP_LEAGUE_UP" : "!!PVP_LEAGUE_DOWN");
    co_await Ramp(-exit, 0, shieldSeconds, move);
    co_await changeTween->PlayAndWait();
}

void LeagueStanding::ShowLeague(const PVPLeaderboardData& shown) {
    // Only the address is kept, and CatchUp compares it with the controller's league. It has to be
    // the table's own object, not a copy.
    league = &shown;
    leagueName->SetText(QelLocalization::Get(shown.LeagueName));
    rays->SetColor(shown.GemColor);
    ShowPicture(shown.IconTexture, shield);
    ShowPicture(shown.GemTexture, ribbon);
}

void LeagueStanding::ShowPoints(float shown) {
    // The count passes through fractions. The text gets whole points, while the bar uses the exact
    // value and moves smoothly.
    const int count = static_cast<int>(std::lround(shown));
    points->SetText(FillText("{0}", {count}));
    const PVPLeaderboardData* next = PVPLeaderboardDataManager::Instance().GetLeagueAbove(*league);
    goal->GetObject().SetActive(next != nullptr);
    if (!next) {
        way->SetFillAmount(1);
        return aim->SetTemplateText("!!PVP_LEAGUE_TOP");
    }
    const auto start = static_cast<float>(league->RankPointRangeStart);
    const int end = next->RankPointRangeStart;
    // With leagues that start at 1000 and 1200, 1150 points fill 0.75 of the bar. GetLeagueAbove
    // returns only a higher start, so the divisor is above zero. The clamp holds the bar at full
    // when the count passes 1200 before the league changes.
    way->SetFillAmount(std::clamp((shown - start) / (static_cast<float>(end) - start), 0.0f, 1.0f));
    goal->SetText(FillText("/ {0}", {end}));
    // For the same reason the points still missing stop at 0: at 1150 they are 50, at 1230 they
    // would be -30.
    aim->SetText(FillText("!!PVP_LEAGUE_AHEAD", {std::max(end - count, 0), QelLocalization::Get(next->LeagueName)}));
}

bool LeagueStanding::IsInView() const {
    const Ref<SlideShowController> tips = SlideShowController::Instance();
    // Another screen on top or a running slide show would hide the animation, so CatchUp waits for
    // both to go.
    return UIManager::Instance()->TopScreen() == GetComponentInParents<UIScreen>() && !(tips && tips->IsNowShowing());
}
