#pragma once

#include <string_view>

#include "battle/board/view/pieces/Gesture.h"
#include "engine/base/Color.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class Label;

/// The number of a blow or a healing, with a few words on why it is what it is. It grows with each hit, then rises and
/// fades. Its object is switched off in the end, so that it can be used again.
class DamageIndicator : public Component {
public:
    enum class Kind { Dealt, Suffered, Healed };

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// `place` is in its parent's space.
    void Setup(Kind kind, Vec2 place, float fontSize, std::string_view reason);
    void ShowAmount(int amount);
    /// It rises now, if it has not begun to.
    void MakeWay();

private:
    Ref<CanvasGroup> body;
    Ref<Label> damageLabel;
    Ref<Label> reasonLabel;
    Color dealtColor, sufferedColor, healedColor;

    std::string_view sign;
    Gesture gesture;
    double riseTime = 0;
};
