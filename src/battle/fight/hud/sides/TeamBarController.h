#pragma once

#include <span>

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class HealthGauge;
class Image;
struct ShownCombatant;

/// The health of the player's whole side as one bar, with the stars that a win would still earn.
class TeamBarController : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    /// The bar shows the mean of the members' fractions of health. Each who is out costs a star, down to the last.
    void SetHealth(std::span<const ShownCombatant> members, bool earnsStars, bool animate);

private:
    Ref<HealthGauge> gauge;
    std::vector<Ref<Image>> battleStarImages;
    SpritePtr emptyStar;
};
