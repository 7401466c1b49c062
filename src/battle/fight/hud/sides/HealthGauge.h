#pragma once

#include "engine/scene/Component.h"

class Image;
class Label;

/// A health bar of a fight: the template battle/hud/health-gauge. Its fill eases to a new value and its number counts
/// along. What was lost stays behind as a pale trail for a moment, and then drains.
class HealthGauge : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    void SetHealth(int currentHP, int maxHP, bool animate);
    /// Has it fill from the right.
    void Mirror();

private:
    float GetTarget() const { return full > 0 ? static_cast<float>(health) / static_cast<float>(full) : 0; }
    void ShowFill(float fraction);

    Ref<Transform> bars;
    Ref<Image> fill;
    Ref<Image> trail;
    /// A small gauge has none.
    Ref<Label> number;
    float HealthBarLerpSpeed = 9;
    /// In seconds, and in bars per second.
    float DamageBarDelay = 0.9f;
    float DamageBarSpeed = 0.7f;

    int health = 0;
    int full = 0;
    float shownFraction = 0;
    int shownNumber = -1;
    float trailDelayLeft = 0;
};
