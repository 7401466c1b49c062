#pragma once

#include <array>
#include <functional>
#include <memory>

#include "battle/board/rules/core/BoardChange.h"
#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/rules/abilities/MoveShows.h"
#include "engine/base/Completion.h"
#include "engine/sound/AudioClip.h"

class BoardView;
class FightDirector;
class Flight;
class MoveTray;
struct HaulRecord;

/// What a fight adds to the bursts of its board: how hard a gem hits, what its mark sets off, and the gems that fly to
/// the plates that they charge. It is the root of battle/board-effects. Flights land by the clock, so one that is lost
/// holds nothing up.
class BattleHudVFXController : public Singleton<BattleHudVFXController> {
public:
    /// Where the effect of a mark stands. On a line it is turned along it and stretched to its length.
    enum class PlacementType { OnGem, OnRow, OnColumn, Diagonal1, Diagonal2 };

    Ref<BoardView> view;
    Ref<MoveTray> tray;
    /// The HUD names the portrait of the combatant with this `allPlayersIndex`; it may have none.
    std::function<Ref<Transform>(int)> findPortrait;

    void Describe(Fields& f) override;

    void Begin(std::shared_ptr<FightDirector> director);
    /// The strength of the cleared gems flies to the portraits of the wrestlers who will strike with it.
    void ShowHaul(const HaulRecord& haul);
    void ShowMeterFlight(const MeterFlight& flight);

    /// Flies a gem of this colour. `landed` is told at once if nothing can fly.
    void GenericFlyFX(Vec2 from, Ref<Transform> target, GemType color, Completion landed = {});
    /// The small burst with which something takes a gem in.
    void LaunchAddFX(Vec2 point, GemType color = GemType::None) const;
    /// The plate of that move if it is on the strap, or else its owner's portrait, or else nothing.
    Ref<Transform> FindMeter(MeterPlace place) const;

private:
    struct GemModifierTriggerFXInfo {
        GemModifier modifier = GemModifier::None;
        TemplateRef<Effect> effect;
        PlacementType placement = PlacementType::OnGem;
        AudioClip sound;

        void Describe(Fields& f);
    };

    void OnShown(const BoardChange& change);
    void InstantiateGemMatchFX(const BoardChange& change);
    bool PlayTriggerFX(const BoardChange& change);
    void PlaceOnLine(Transform& effect, CellIndex cell, PlacementType placement) const;
    /// It is `None` for a mark that does not act on the side whose turn it is.
    GemModifier GetActingModifier(const BoardLook& gem) const;
    VFXManager::BoostLevel GetBoostLevel(const BoardLook& gem) const;
    void FlyToPlates(const BoardChange& change);
    void Fly(const TemplateRef<Flight>& flightTemplate, Vec2 from, Vec2 to, GemType color, float delay) const;
    Vec2 GetPoint(CellIndex cell) const;

    Ref<SceneObject> layer;
    TemplateRef<Flight> FlyFxTemplate, AttackFlyFXTemplate;
    TemplateRef<Effect> FlyAddTemplate;
    std::vector<GemModifierTriggerFXInfo> GemModifierTriggerFXList;
    AudioClip landSound;
    /// All are in seconds. The gems of one match leave one after the other.
    float FlyTime = 0.45f;
    float stagger = 0.04f;
    /// So many gems of a colour fly for one haul at most.
    int mostFlights = 8;
    /// An effect for a line is drawn for this length.
    float lineLength = 600;

    std::shared_ptr<FightDirector> fight;
    /// The cells of each colour that have been cleared since the last haul.
    std::array<CellSet, gemColors.size()> cleared{};
};

ENUM_NAMES(BattleHudVFXController::PlacementType, OnGem, OnRow, OnColumn, Diagonal1, Diagonal2);
