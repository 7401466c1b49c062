#pragma once

#include "battle/level/rules/WrestlerPower.h"
#include "core/Singleton.h"
#include "effects/TrailVFXSet.h"
#include "engine/canvas/Sprite.h"
#include "engine/sound/AudioClip.h"

class BoardView;
struct Booster;

/// Shows how powers, boosters and the gifts of a win streak get onto the board. The rules say when each will land, and
/// all that is thrown arrives just then. What happens on the board from there on is shown by `BoardEffects`.
class BattleVFXController : public Singleton<BattleVFXController> {
public:
    /// The place of the booster button that was pressed last, in the world.
    Vec2 currentPowerUpItemPos{0};

    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Throws the power that is winding up from the start of `set` at its targets, or at the middle of each area
    /// or cross that they form. With `spawnOneAtCenter` one large trail flies to their middle. A wrestler with several
    /// trail sets throws set number `only` at the target of that number; -1 stands for all targets.
    void PlayAbilityTrailVFXs(TrailVFXSet set, bool spawnOneAtCenter, int only = -1);
    /// Flies a picture of that size as the set says, whose `TrailVFX` is a `Flight`. Without one, nothing flies.
    void PlaySingleTrail(const TrailVFXSet& set, SpritePtr picture, float size);
    /// An image in the effect that has no picture shows that of the wrestler's power. An empty template gives nothing.
    Ref<SceneObject> SpawnVFX(const TemplateRef<>& effect, Vec2 position);

private:
    void OnGameChanged();
    void FetchPowerIcon(const PowerData* power);
    void OnPowerFired(const PowerShot& fired);
    void OnBoosterUsed(const Booster& booster, CellIndex target, float seconds);
    void PlayWinStreakVFXSeq(const PowerShot& gift);
    /// Darkens all of the board but these cells, until a time on the board's clock.
    Routine Spotlight(CellSet cells, double endTime);
    Routine ShowImpact(CellSet targets);
    std::vector<Vec2> GetTrailTargets(bool spawnOneAtCenter) const;
    Vec2 GetPoint(CellIndex cell) const;

    Ref<BoardView> view;
    Ref<Transform> moveCounter;
    TrailVFXSet boosterTrailSet;
    TrailVFXSet shuffleTrailSet;
    TrailVFXSet winStreakTrailSet;
    AudioClip throwSound;

    SpritePtr powerIcon;
    PowerShot shot;
    /// When the shot lands, on the board's clock.
    double impactTime = 0;
};
