#pragma once

#include "engine/scene/Component.h"

class HealthGauge;
class Image;
class Label;
class UITweenController;
struct HoldRecord;
struct PinRecord;

/// Shows how near the end of a pin or a hold is: the referee's count and the damage that a kick-out still needs, or the
/// marked gems that are left and what each turn costs.
class HoldDisplay : public Component {
public:
    void Describe(Fields& f) override;

    void ShowPin(const PinRecord& pin);
    /// A move or a consumable makes the gems of the pinned wrestler count for more.
    void AddBonus(int percent);
    void ShowSubmission(const HoldRecord& hold);
    /// The marked gems go one by one, between two records.
    void UpdatePinnedIcon(int gemsLeft);
    void Hide();
    /// Where the stamp of a move that helps to kick out lands.
    Transform& GetPinCount() const { return pinParts->GetTransform(); }

private:
    Ref<SceneObject> pinParts, submissionParts;
    /// Each lights up when the referee says its number.
    std::vector<Ref<SceneObject>> countLights;
    Ref<HealthGauge> breakoutGauge;
    Ref<Label> breakoutDamageText, pinnedDamageModifier;
    Ref<Image> submissionImage;
    Ref<Label> submissionCounter, submissionDamageText;
    Ref<UITweenController> pinPulse, submissionPulse;

    int bonusPercent = 0;
    int displayPinnedGemCount = -1;
};
