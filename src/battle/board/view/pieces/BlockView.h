#pragma once

#include "battle/board/view/pieces/BlockMotion.h"
#include "battle/board/view/pieces/LookView.h"
#include "engine/canvas/Sprite.h"
#include "engine/templates/TemplateRef.h"

class PZGameGemModifierIcon;

/// Shows one piece: it falls, glides, lands and bursts as the record says, and wears the sign of the power gem that
/// its group would make. Views are pooled; `Begin` makes one show another piece.
class BlockView : public LookView {
public:
    void Describe(Fields& f) override;

    /// From the entry with which the piece came onto the board. An `itemPicture` stands in for its template's.
    void Begin(const BoardChange& change, SpritePtr itemPicture);
    void SetLook(const BoardLook& value) override;
    BlockSerial GetSerial() const { return serial; }
    BlockMotion& GetMotion() { return motion; }

    /// It swells under the finger.
    void SetHeld(bool value) { isHeld = value; }
    /// A piece on a tile may be smaller.
    void SetRestingScale(float value) { restingScale = value; }
    /// The power gem that its group would make, or null. Its picture wears that gem's sign from `time` on.
    void SetPreview(const BoardTemplate* powerGem, double time);
    /// Rays turn behind a power gem that touches another, and behind a piece that a goal needs next.
    void SetShining(bool isShining);

    /// While it falls, it stays above `lowestRow`. True at the moment of its landing.
    bool Animate(const BoardGeometry& geometry, double time, float lowestRow);
    /// Where it was last shown.
    Vec2 GetPlace() const { return place; }

private:
    std::string GetPicture() const override;
    float GetBreath(double time) const;
    void ShowSign(double time);
    void AnimateHalo(double time, float alpha);

    Ref<Image> halo;
    TemplateRef<PZGameGemModifierIcon> modifierTemplate;

    /// Only while it shows one.
    Ref<PZGameGemModifierIcon> modifierIcon;
    BlockSerial serial = 0;
    BlockMotion motion;
    Vec2 place{0};
    bool isHeld = false;
    float restingScale = 1;
    float shownScale = 1;
    double shownTime = 0;
    const BoardTemplate* previewedGem = nullptr;
    double previewTime = 0;
    /// The one whose sign its picture wears by now.
    const BoardTemplate* signedGem = nullptr;
};
