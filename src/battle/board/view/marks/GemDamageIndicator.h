#pragma once

#include <array>

#include "engine/base/Color.h"
#include "engine/scene/Component.h"

class Label;

/// A number over a cell: the damage that its gem dealt, or what it healed. The `RisingNumber` beside it moves it and
/// takes it away.
class GemDamageIndicator : public Component {
public:
    enum class Kind { Damage, Heal };
    enum class BoostLevel { Weakened, Usual, Boosted };

    static Kind GetKind(int damageOrHeal) { return damageOrHeal > 0 ? Kind::Heal : Kind::Damage; }

    void Describe(Fields& f) override;

    /// Damage is negative; the number shows no sign.
    void Show(int damageOrHeal);
    void SetTextBoostLevel(BoostLevel level);

private:
    Ref<Label> amount;
    Color damageColor;
    Color healColor;
    std::array<float, 3> boostLevelFontSizes{};
};
