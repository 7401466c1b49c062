#include "battle/board/view/marks/HudFlights.h"

#include "battle/board/view/BoardView.h"
#include "battle/board/view/GoalPictures.h"
#include "battle/board/view/marks/BattleCounterIcon.h"
#include "core/params/MiscParams.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolderDW.h"

COMPONENT(HudFlights);

namespace {

/// How far a flight bows to the side, as a share of its length.
constexpr float curve = 0.3f;
constexpr float acceleration = 1.5f;
constexpr float scaleAtHud = 0.7f;
/// However many pieces a move collects, none waits longer than this for its turn.
constexpr double longestQueue = 0.45;

}  // namespace

void HudFlights::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, hudFlightLayer, goalFlightTemplate, flightTemplate, trailColor);
}

void HudFlights::OnCreate() {
    view = GetComponent<BoardView>();
    view->gameChanged.Connect(this, &HudFlights::OnGameChanged);
    view->shown.Connect(this, &HudFlights::OnShown);
}

void HudFlights::OnGameChanged() {
    hudFlightLayer->DestroyChildren();
    goals = {MiscParams::ObjectiveFlyDelay(), MiscParams::ObjectiveFlyTime(), MiscParams::ObjectiveSpriteStaggerDelay(),
             goalFlightTemplate};
    items = {MiscParams::CollectibleFlyDelay(), MiscParams::CollectibleFlyTime(),
             MiscParams::CollectibleSpriteStaggerDelay(), flightTemplate};
    charges = {MiscParams::PowerChargeFlyDelay(), MiscParams::PowerChargeFlyTime(),
               MiscParams::PowerChargeSpriteStaggerDelay(), flightTemplate};
}

void HudFlights::OnShown(const BoardChange& change) {
    using enum BoardChange::Kind;
    if (change.kind == Collected && change.value < 0) {
        FlyToHud(change, items, itemCounter);
    } else if (change.kind == Collected && change.value < std::ssize(goalIcons)) {
        FlyToHud(change, goals, goalIcons[change.value]);
    } else if (change.kind == Destroyed && change.look.gemType == chargeGemType) {
        FlyToHud(change, charges, powerChargeMeter);
    } else if (change.kind == Trail && change.from == noCell && moveCounter) {
        FlyBonusTrail(change);
    }
}

void HudFlights::FlyToHud(const BoardChange& change, Lane& lane, Ref<BattleCounterIcon> target) {
    if (!target) return;
    const double now = World::GetClock().GetTime();
    const double start = std::clamp(lane.nextStart, now, now + longestQueue);
    lane.nextStart = start + lane.stagger;

    const Ref<Flight> flight = lane.flightTemplate.Instantiate(hudFlightLayer);
    target->AddDelayedDestroyingObj(flight);
    Launch(*flight, change.look,
           {.from = view->GetWorldPoint(BoardGeometry::GetPlace(change.from), change.look.boardTemplate),
            .to = target->GetIconPosition(),
            .delay = lane.delay,
            .seconds = lane.flyTime + static_cast<float>(start - now),
            .scales = {1, scaleAtHud}},
           {target.Get(), [target, flight] { target->RemoveDelayedDestroyingObj(flight); }});
}

void HudFlights::FlyBonusTrail(const BoardChange& change) {
    Launch(*flightTemplate.Instantiate(hudFlightLayer), change.look,
           {.from = moveCounter->GetPosition(),
            .to = view->GetWorldPoint(BoardGeometry::GetPlace(change.to)),
            .seconds = static_cast<float>(change.endTime - change.time)},
           {});
}

void HudFlights::Launch(Flight& flight, const BoardLook& look, Flight::Course course, Callback<> arrived) {
    const Vec2 way = course.to - course.from;
    const Vec2 sideways = Vec2(-way.y, way.x) * curve;
    // It bows towards the middle of the board, so it never leaves the screen.
    const float toMiddle = GetTransform().GetPosition().x - (course.from.x + course.to.x) / 2;
    course.bend = sideways.x * toMiddle < 0 ? -sideways : sideways;
    course.acceleration = acceleration;
    course.size = Vec2(view->GetGeometry().GetCellSize());

    const SpritePtr item = view->FindItemPicture(look);
    flight.SetTrailColor(IsColoredGem(look.gemType) ? SharedSpritesHolderDW::Instance()->GetGemColor(look.gemType)
                                                    : trailColor);
    flight.Launch(item ? item : GoalPictures::Get(look), course, std::move(arrived));
}
