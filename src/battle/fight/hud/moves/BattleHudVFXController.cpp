#include "battle/fight/hud/moves/BattleHudVFXController.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/GemModifiers.h"
#include "battle/board/tables/GemModifierData.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/effects/BoardEffects.h"
#include "battle/board/view/effects/Flight.h"
#include "battle/fight/hud/moves/MoveTray.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(BattleHudVFXController);

namespace {

constexpr float flyingGemSize = 44;
/// A flight keeps near its start's column at first, by this fraction of its way across.
constexpr float flightBend = 0.7f;

const PZGameBlock* FindPlainGem(const PZGameBoard& board, GemType color) {
    for (const CellIndex cell : board.GetInsideCells()) {
        const PZGameBlock* gem = board.GetBlock(cell);
        if (gem && gem->GetGemType() == color && !gem->GetModifier()) return gem;
    }
    return nullptr;
}

/// In columns and rows.
Vec2 GetStep(BattleHudVFXController::PlacementType placement) {
    using enum BattleHudVFXController::PlacementType;
    if (placement == OnRow) return {1, 0};
    if (placement == OnColumn) return {0, 1};
    return {1, placement == Diagonal1 ? -1 : 1};
}

}  // namespace

void BattleHudVFXController::GemModifierTriggerFXInfo::Describe(Fields& f) {
    FIELDS(f, modifier, effect, placement, sound);
}

void BattleHudVFXController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, view, tray, layer, FlyFxTemplate, AttackFlyFXTemplate, FlyAddTemplate);
    FIELDS(f, GemModifierTriggerFXList, landSound, FlyTime, stagger, mostFlights, lineLength);
}

void BattleHudVFXController::Begin(std::shared_ptr<FightDirector> director) {
    fight = std::move(director);
    cleared = {};
    view->GetComponent<BoardEffects>()->showsPoints = false;
    view->shown.Connect(this, &BattleHudVFXController::OnShown);
}

Vec2 BattleHudVFXController::GetPoint(CellIndex cell) const {
    return view->GetWorldPoint(BoardGeometry::GetPlace(cell));
}

// Gems.

void BattleHudVFXController::OnShown(const BoardChange& change) {
    if (change.kind == BoardChange::Kind::Matched) cleared = {};
    if (change.kind != BoardChange::Kind::Destroyed) return;
    if (!PlayTriggerFX(change)) InstantiateGemMatchFX(change);
    if (!IsColoredGem(change.look.gemType)) return;
    FlyToPlates(change);
    cleared[GetGemSlot(change.look.gemType)] |= CellSet::Of(change.from);
}

void BattleHudVFXController::InstantiateGemMatchFX(const BoardChange& change) {
    const Ref<VFXManager> effects = VFXManager::Instance();
    if (!effects || !IsColoredGem(change.look.gemType)) return;
    const bool isMatched = change.cause == DestroyType::ColorMatch;
    const VFXManager::BoostLevel level = isMatched ? GetBoostLevel(change.look) : VFXManager::BoostLevel::Usual;
    effects->BoostLevelGemMatch(level, change.look.gemType, layer, Vec3(GetPoint(change.from), 0));
    if (const float shake = effects->GetShakeAmount(level); shake > 0) view->Shake(shake);
}

bool BattleHudVFXController::PlayTriggerFX(const BoardChange& change) {
    if (GetActingModifier(change.look) == GemModifier::None) return false;
    bool hasPlayed = false;
    for (const GemModifierTriggerFXInfo& info : GemModifierTriggerFXList) {
        if (info.modifier != change.look.modifier) continue;
        const Ref<Effect> effect = VFXManager::PlayVFX(info.effect, layer, Vec3(GetPoint(change.from), 0));
        if (!effect) continue;
        effect->SetColor(SharedSpritesHolderDW::Instance()->GetGemColor(change.look.gemType));
        if (info.placement != PlacementType::OnGem) PlaceOnLine(effect->GetTransform(), change.from, info.placement);
        PlaySoundEffect(info.sound);
        hasPlayed = true;
    }
    return hasPlayed;
}

void BattleHudVFXController::PlaceOnLine(Transform& effect, CellIndex cell, PlacementType placement) const {
    const BoardGeometry& geometry = view->GetGeometry();
    const auto findEnd = [&](Vec2 step) {
        Vec2 place = BoardGeometry::GetPlace(cell);
        while (glm::clamp(place + step, geometry.GetFirstPlace(), geometry.GetLastPlace()) == place + step)
            place += step;
        return view->GetWorldPoint(place + step / 2.f);
    };
    const Vec2 from = findEnd(-GetStep(placement));
    const Vec2 way = findEnd(GetStep(placement)) - from;
    effect.SetPosition(Vec3(from + way / 2.f, 0));
    effect.SetLocalEulerAngles({0, 0, glm::degrees(std::atan2(way.y, way.x))});
    effect.SetLocalScale({glm::length(way) / lineLength, 1, 1});
}

GemModifier BattleHudVFXController::GetActingModifier(const BoardLook& gem) const {
    const GemModifierData* row = GemModifierDataManager::GetDataByModifier(gem.modifier);
    const bool acts = row && row->AffectsPlayer(view->GetGame().GetBoard().currentPlayerIndex, gem.modifierOwner);
    return acts ? gem.modifier : GemModifier::None;
}

VFXManager::BoostLevel BattleHudVFXController::GetBoostLevel(const BoardLook& gem) const {
    const PlayerState* player = tray->GetShownPlayer();
    if (!player) return VFXManager::BoostLevel::Usual;
    const int base = player->GetStatForGemType(gem.gemType);
    // The gem has left the board, so a plain one of its colour tells what statuses make of its damage.
    const PZGameBlock* twin = FindPlainGem(view->GetGame().GetBoard(), gem.gemType);
    const int damage = twin ? fight->GetGemDamage(*player, *twin) : base;
    return VFXManager::GetBoostLevel(base, damage * GemModifiers::GetYield(GetActingModifier(gem), gem.counter).damage);
}

// Flights.

void BattleHudVFXController::FlyToPlates(const BoardChange& change) {
    const GemType color = change.look.gemType;
    const int flown = cleared[GetGemSlot(color)].GetCount();
    const bool charges = GemModifiers::GetYield(GetActingModifier(change.look), change.look.counter).charge > 0;
    if (flown >= mostFlights || !charges) return;
    for (const Ref<AbilityFillTileScript> tile : tray->GetTiles()) {
        if (tile->GetColor() != color || tile->IsFull()) continue;
        const float delay = stagger * static_cast<float>(flown);
        if (flown == 0) tile->HoldFill(FlyTime);
        Fly(FlyFxTemplate, GetPoint(change.from), tile->GetTransform().GetPosition(), color, delay);
        CallLater(delay + FlyTime, [this, tile, flown] {
            if (!tile) return;
            tile->PlayArrival();
            PlaySoundEffect(landSound, 1 + static_cast<float>(flown) / static_cast<float>(mostFlights));
        });
    }
}

void BattleHudVFXController::ShowHaul(const HaulRecord& haul) {
    const auto strongest = std::ranges::max_element(haul.gemsByColor) - haul.gemsByColor.begin();
    const CellSet cells = std::exchange(cleared, {})[strongest];
    if (cells.IsEmpty() || !findPortrait || fight->GetActive(haul.side).IsHeld()) return;
    for (const std::unique_ptr<PlayerState>& player : fight->GetState().teams.Get(haul.side).players) {
        const Ref<Transform> portrait = player->Eliminated() ? nullptr : findPortrait(player->allPlayersIndex);
        if (!portrait) continue;
        const Vec2 to = portrait->GetPosition();
        const GemType color = gemColors[strongest];
        Fly(AttackFlyFXTemplate, view->GetWorldPoint(BoardGeometry::GetMiddle(cells)), to, color, 0);
        CallLater(FlyTime, [this, to, color] { LaunchAddFX(to, color); });
    }
}

void BattleHudVFXController::ShowMeterFlight(const MeterFlight& flight) {
    const Ref<Transform> from = FindMeter(flight.from);
    if (!from) return;
    if (const Ref<AbilityFillTileScript> tile = tray->GetAbilityTile(flight.to)) tile->HoldFill(FlyTime);
    GenericFlyFX(from->GetPosition(), FindMeter(flight.to), flight.color);
}

void BattleHudVFXController::GenericFlyFX(Vec2 from, Ref<Transform> target, GemType color, Completion landed) {
    if (!target || !FlyFxTemplate.FindPrototype()) return landed.Done();
    const Vec2 to = target->GetPosition();
    Fly(FlyFxTemplate, from, to, color, 0);
    CallLater(FlyTime, [this, to, color, landed] {
        LaunchAddFX(to, color);
        landed.Done();
    });
}

void BattleHudVFXController::Fly(const TemplateRef<Flight>& flightTemplate, Vec2 from, Vec2 to, GemType color,
                                 float delay) const {
    if (!flightTemplate.FindPrototype()) return;
    const Ref<Flight> flight = flightTemplate.Instantiate(layer);
    const SharedSpritesHolderDW& gems = *SharedSpritesHolderDW::Instance();
    flight->SetTrailColor(gems.GetGemColor(color));
    flight->Launch(gems.GetGemSprite(color), {.from = from,
                                              .to = to,
                                              .bend = {(from.x - to.x) * flightBend, 0},
                                              .delay = delay,
                                              .seconds = FlyTime,
                                              .acceleration = 1.6f,
                                              .size = Vec2(flyingGemSize),
                                              .scales = {1, 0.7f}});
}

void BattleHudVFXController::LaunchAddFX(Vec2 point, GemType color) const {
    const Ref<Effect> burst = VFXManager::PlayVFX(FlyAddTemplate, layer, Vec3(point, 0));
    if (burst) burst->SetColor(SharedSpritesHolderDW::Instance()->GetGemColor(color));
}

Ref<Transform> BattleHudVFXController::FindMeter(MeterPlace place) const {
    if (const Ref<AbilityFillTileScript> tile = tray->GetAbilityTile(place)) return tile->GetTransform();
    return findPortrait ? findPortrait(place.allPlayersIndex) : nullptr;
}
