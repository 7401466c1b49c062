#pragma once

#include <span>

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class Label;

/// A quest's opponents as a hand of small cards, with the sum of their talent. Cards overlap where they lack room.
class OpponentCards : public Component {
public:
    void Describe(Fields& f) override;

    void Show(std::span<const WrestlerPtr> opponents, Color portraitTint = Color::White());

private:
    /// The cards are spread over this object's width.
    Ref<RectTransform> PortraitBladeGroup;
    Ref<Label> TalentLabel;
    float cardScale = 1;
    /// Each card is turned by so many degrees against its neighbour.
    float fanAngle = 0;
};
