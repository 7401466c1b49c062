#include "battle/board/view/effects/BoardEffects.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/effects/RisingNumber.h"
#include "core/json/FieldReaders.h"
#include "engine/effects/Effect.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolderDW.h"

COMPONENT(BoardEffects);

namespace {

constexpr float lightShake = 4;
constexpr float heavyShake = 9;
// In cells.
constexpr float beltSize = 1.45f;
constexpr float rayHeadSize = 0.8f;
constexpr float missileClimb = 4;
constexpr float rocketRange = 14;
/// Keeps a number on the board, also when it has risen.
constexpr float numberMargin = 0.6f;
/// From a power gem that is being born to its points. Below it, they need room to rise.
constexpr float rowsAboveBirth = 1.1f;
constexpr float rowsBelowBirth = 1.6f;

Vec2 GetNumberPlace(const BoardChange& change, const BoardGeometry& geometry) {
    const Vec2 first = geometry.GetFirstPlace() + numberMargin;
    const Vec2 last = geometry.GetLastPlace() - numberMargin;
    Vec2 place = BoardGeometry::GetPlace(change.from) - Vec2(0, numberMargin);
    if (change.to != noCell) {
        place = BoardGeometry::GetPlace(change.to);
        place.y += place.y - rowsAboveBirth >= first.y ? -rowsAboveBirth : rowsBelowBirth;
    }
    return glm::min(glm::max(place, first), last);
}

float GetSeconds(const BoardChange& change) {
    return static_cast<float>(change.endTime - change.time);
}

}  // namespace

void BoardEffects::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, effectLayer, numberLayer, powerTint, beltSprite, raySprite);
    FIELDS(f, beltTemplate, rayTemplate, missileTemplate, numberTemplate);
}

void BoardEffects::OnCreate() {
    view = GetComponent<BoardView>();
    view->shown.Connect(this, &BoardEffects::OnShown);
    view->gameChanged.Connect(this, [this] {
        effectLayer->DestroyChildren();
        numberLayer->DestroyChildren();
    });
}

void BoardEffects::OnShown(const BoardChange& change) {
    using enum BoardChange::Kind;
    switch (change.kind) {
    case Matched: number = {}; break;
    case Appeared:
        if (IsPowerGem(change.look.gemType))
            Spawn("power-born", view->GetWorldPoint(BoardGeometry::GetPlace(change.to)));
        break;
    case Destroyed:
    case TileDestroyed:
        Burst(change);
        CountPoints(change);
        break;
    case Damaged:
    case TileDamaged: Chip(change); break;
    case PowerCharging:
        if (change.effect != PowerEffectType::ClearBoard) break;
        // The points for the two balls would lie on the one that they become.
        numberLayer->DestroyChildren();
        Spawn("mirror-show", GetPoint(change));
        break;
    case PowerFired: FirePower(change); break;
    case Trail:
        if (change.from != noCell) ShootRay(change);
        break;
    case Effect: PlayOwnEffect(change); break;
    default: break;
    }
}

Vec2 BoardEffects::GetPoint(const BoardChange& change) const {
    return view->GetWorldPoint(BoardGeometry::GetPlace(change.from), change.look.boardTemplate);
}

Ref<Effect> BoardEffects::Spawn(std::string_view effect, Vec2 point, float scale) {
    const Ref<Effect> spawned = Effect::Spawn(effect, effectLayer, Vec3(point, 0));
    spawned->GetTransform().SetLocalScale(Vec3(scale));
    return spawned;
}

Color BoardEffects::GetColor(const BoardLook& look) const {
    if (const auto debris = Color::FromHex(QZUtils::LoadString(look.boardTemplate->keys, "debris", ""))) return *debris;
    const BoardContent& content = view->GetGame().GetBoard().GetContent();
    const GemType color = IsColorClearGem(look.gemType) ? content.GetClearedColor(look.gemType) : look.gemType;
    return IsColoredGem(color) ? SharedSpritesHolderDW::Instance()->GetGemColor(color) : powerTint;
}

void BoardEffects::Burst(const BoardChange& change) {
    const bool gathers = change.to != noCell;
    if (gathers) return;
    Spawn("pop", GetPoint(change), static_cast<float>(change.look.boardTemplate->width))
        ->SetColor(GetColor(change.look));
    Chip(change);
}

void BoardEffects::Chip(const BoardChange& change) {
    if (change.cause == DestroyType::None || !change.look.boardTemplate->keys.contains("debris")) return;
    Spawn("chips", GetPoint(change))->SetColor(GetColor(change.look));
}

void BoardEffects::CountPoints(const BoardChange& change) {
    if (!showsPoints || change.value <= 0) return;
    const bool isNew = !number || !number->TakesMore();
    if (isNew) number = numberTemplate.Instantiate(numberLayer);
    if (isNew || change.to != noCell) {
        number->GetTransform().SetPosition(Vec3(view->GetWorldPoint(GetNumberPlace(change, view->GetGeometry())), 0));
    }
    number->Add(change.value);
}

void BoardEffects::FirePower(const BoardChange& change) {
    using enum PowerEffectType;
    const Vec2 point = GetPoint(change);
    const bool isHeavy = change.effect == ClearArea7x7 || change.effect == ClearCross3x3 || change.effect == ClearBoard;
    view->Shake(isHeavy ? heavyShake : lightShake);
    switch (change.effect) {
    case ClearHorizontal: ShootBelts(change, {1, 0}, 0); break;
    case ClearVertical: ShootBelts(change, {0, 1}, 0); break;
    case ClearCross:
    case ClearCross3x3:
        ShootBelts(change, {1, 0}, isHeavy ? 1 : 0);
        ShootBelts(change, {0, 1}, isHeavy ? 1 : 0);
        break;
    case ClearArea3x3: Spawn("shock-wave", point); break;
    case ClearArea7x7: Spawn("shock-wave", point, 2.2f); break;
    case ClearBoard: Spawn("board-wave", point); break;
    default: Spawn("hit", point); break;
    }
}

void BoardEffects::ShootBelts(const BoardChange& change, Int2 direction, int margin) {
    const BoardGeometry& geometry = view->GetGeometry();
    const bool isSweep = !change.look.boardTemplate && sweepSprite;
    for (int lane = -margin; lane <= margin; ++lane) {
        const Vec2 start = BoardGeometry::GetPlace(change.from) + Vec2(direction.y * lane, direction.x * lane);
        if (lane != 0 && glm::clamp(start, geometry.GetFirstPlace(), geometry.GetLastPlace()) != start) continue;
        for (const Vec2 edge : {geometry.GetFirstPlace() - 1.f, geometry.GetLastPlace() + 1.f}) {
            const Vec2 end = glm::mix(start, edge, Vec2(direction));
            if (isSweep && glm::distance(start, end) <= 1) continue;
            beltTemplate.Instantiate(effectLayer)
                ->Launch(isSweep ? sweepSprite : beltSprite,
                         {.from = view->GetWorldPoint(start),
                          .to = view->GetWorldPoint(end),
                          .seconds = glm::distance(start, end) * change.stepTime,
                          .size = Vec2(beltSize * geometry.GetCellSize()),
                          .degrees = isSweep ? 0 : 90.f * static_cast<float>(direction.y)});
        }
    }
}

void BoardEffects::ShootRay(const BoardChange& change) {
    const Ref<Flight> ray = rayTemplate.Instantiate(effectLayer);
    ray->SetTrailColor(GetColor(change.look));
    ray->Launch(raySprite, {.from = GetPoint(change),
                            .to = view->GetWorldPoint(BoardGeometry::GetPlace(change.to)),
                            .seconds = GetSeconds(change),
                            .size = Vec2(rayHeadSize * view->GetGeometry().GetCellSize())});
}

void BoardEffects::PlayOwnEffect(const BoardChange& change) {
    const JsonObject* keys = change.look.boardTemplate->FindEffect(change.look.pose);
    if (!keys || !keys->contains("picture") || change.to == noCell) return;
    const SpritePtr sprite =
        Sprite::Load(change.look.boardTemplate->GetPicture(change.look, QZUtils::LoadString(*keys, "picture")));
    if (!sprite) return;

    const float cellSize = view->GetGeometry().GetCellSize();
    Flight::Course course{.from = GetPoint(change),
                          .to = view->GetWorldPoint(BoardGeometry::GetPlace(change.to)),
                          .seconds = GetSeconds(change),
                          .size = sprite->GetSize() * cellSize / BoardGeometry::drawnCellSize};
    if (QZUtils::LoadString(*keys, "motion", "arc") == "arc") {
        course.bend = {0, missileClimb * cellSize};
        course.acceleration = 1.4f;
        course.noseFirst = true;
    } else {
        // It passes `to` on time, and flies on.
        const float factor = rocketRange * cellSize / std::max(glm::distance(course.from, course.to), cellSize);
        course.to = course.from + (course.to - course.from) * factor;
        course.seconds *= std::sqrt(factor);
        course.acceleration = 2;
        course.degrees = change.look.degrees;
    }
    missileTemplate.Instantiate(effectLayer)->Launch(sprite, course);
}
