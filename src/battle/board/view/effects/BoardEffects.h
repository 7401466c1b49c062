#pragma once

#include "battle/board/rules/core/BoardChange.h"
#include "battle/board/view/effects/Flight.h"
#include "engine/templates/TemplateRef.h"

class BoardView;
class RisingNumber;

/// All that flies, bursts and shakes on a board besides the pieces themselves, as the `BoardView` beside it tells.
class BoardEffects : public Component {
public:
    /// What sweeps along a line that no power gem clears, such as the picture of a booster. Without it, a belt does.
    SpritePtr sweepSprite;
    /// A fight keeps no score, and the points would be taken for damage.
    bool showsPoints = true;

    void Describe(Fields& f) override;
    void OnCreate() override;

private:
    void OnShown(const BoardChange& change);
    void Burst(const BoardChange& change);
    void Chip(const BoardChange& change);
    void CountPoints(const BoardChange& change);
    void FirePower(const BoardChange& change);
    void ShootBelts(const BoardChange& change, Int2 direction, int margin);
    void ShootRay(const BoardChange& change);
    void PlayOwnEffect(const BoardChange& change);
    /// Where the change happens, in the world.
    Vec2 GetPoint(const BoardChange& change) const;
    Ref<Effect> Spawn(std::string_view effect, Vec2 point, float scale = 1);
    Color GetColor(const BoardLook& look) const;

    Ref<SceneObject> effectLayer;
    Ref<SceneObject> numberLayer;
    Color powerTint;
    TemplateRef<Flight> beltTemplate;
    TemplateRef<Flight> rayTemplate;
    TemplateRef<Flight> missileTemplate;
    TemplateRef<RisingNumber> numberTemplate;
    SpritePtr beltSprite;
    SpritePtr raySprite;

    Ref<BoardView> view;
    Ref<RisingNumber> number;
};
