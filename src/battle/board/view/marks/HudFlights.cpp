#include "battle/board/view/marks/HudFlights.h"

#include "battle/board/rules/level/BoardTemplate.h"
#include "battle/board/view/BoardView.h"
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
constexpr float scaleAtHud = 0.75f;

}  // namespace

void HudFlights::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, hudFlightLayer, flightTemplate, trailColor);
}

void HudFlights::OnCreate() {
    view = GetComponent<BoardView>();
    view->gameChanged.Connect(this, &HudFlights::OnGameChanged);
    view->shown.Connect(this, &HudFlights::OnShown);
}

void HudFlights::OnGameChanged() {
    hudFlightLayer->DestroyChildren();
    itemsInFlight = 0;
    items = {MiscParams::CollectibleFlyDelay(), MiscParams::CollectibleFlyTime(),
             MiscParams::CollectibleSpriteStaggerDelay()};
    charges = {MiscParams::PowerChargeFlyDelay(), MiscParams::PowerChargeFlyTime(),
               MiscParams::PowerChargeSpriteStaggerDelay()};
}

void HudFlights::OnShown(const BoardChange& change) {
    using enum BoardChange::Kind;
    if (change.kind == Collected && change.value < 0 && itemCounter) CollectItem(change);
    if (change.kind == Trail && change.from == noCell && moveCounter) FlyBonusTrail(change);
    if (change.kind == Destroyed && change.look.gemType == chargeGemType && powerChargeMeter) {
        FlyToHud(change, charges, *powerChargeMeter, {this, [this] { chargeArrived.Raise(); }});
    }
}

void HudFlights::CollectItem(const BoardChange& change) {
    ++itemsInFlight;
    const Callback<> arrived(this, [this, index = change.look.spawnItemIndex] {
        --itemsInFlight;
        itemArrived.Raise(index);
    });
    FlyToHud(change, items, *itemCounter, arrived);
}

void HudFlights::FlyToHud(const BoardChange& change, Lane& lane, const Transform& target, Callback<> arrived) {
    const double now = World::GetClock().GetTime();
    const double start = std::max(lane.nextStart, now);
    lane.nextStart = start + lane.stagger;
    Launch(change.look,
           {.from = view->GetWorldPoint(BoardGeometry::GetPlace(change.from)),
            .to = target.GetPosition(),
            .delay = lane.delay + static_cast<float>(start - now),
            .seconds = lane.flyTime,
            .endScale = scaleAtHud},
           std::move(arrived));
}

void HudFlights::FlyBonusTrail(const BoardChange& change) {
    Launch(change.look,
           {.from = moveCounter->GetPosition(),
            .to = view->GetWorldPoint(BoardGeometry::GetPlace(change.to)),
            .seconds = static_cast<float>(change.endTime - change.time)},
           {});
}

void HudFlights::Launch(const BoardLook& look, Flight::Course course, Callback<> arrived) {
    const Vec2 way = course.to - course.from;
    const Vec2 sideways = Vec2(-way.y, way.x) * curve;
    // It bows towards the middle of the board, so it never leaves the screen.
    const float toMiddle = GetTransform().GetPosition().x - (course.from.x + course.to.x) / 2;
    course.bend = sideways.x * toMiddle < 0 ? -sideways : sideways;
    course.acceleration = acceleration;
    course.size = Vec2(view->GetGeometry().GetCellSize());

    const SpritePtr item = view->FindItemPicture(look);
    const Ref<Flight> flight = flightTemplate.Instantiate(hudFlightLayer);
    flight->SetTrailColor(IsColoredGem(look.gemType) ? SharedSpritesHolderDW::Instance()->GetGemColor(look.gemType)
                                                     : trailColor);
    flight->Launch(item ? item : Sprite::Load(look.form->GetPicture(look)), course, std::move(arrived));
}
