#pragma once

#include <span>

#include "battle/fight/rules/combat/StatusLine.h"
#include "engine/base/Color.h"
#include "engine/templates/TemplateRef.h"

class Image;
class Label;
class UITweenController;

/// The icon of one status effect, with the turns that it has left. A tap explains it.
class StatusEffectTileScript : public Component {
public:
    void Describe(Fields& f) override;

    /// With `animate` an effect of another kind pops in.
    void Populate(const StatusLine& effect, bool animate);
    /// Shrinks away, and is then destroyed.
    void Hide();

private:
    void OnClickTile();

    Ref<Image> val_StatusEffectIcon;
    Ref<Image> rim;
    Ref<Label> turnsLeft;
    Ref<UITweenController> showTween, hideTween;
    Color positiveColor, negativeColor;

    StatusLine statusEffect;
};

/// A row of `StatusEffectTileScript`s, one for each of a combatant's newest effects.
class StatusEffectRow : public Component {
public:
    void Describe(Fields& f) override;
    void PopulateStatusEffects(std::span<const StatusLine> effects, bool animate);

private:
    TemplateRef<StatusEffectTileScript> statusEffectTemplate;
    int capacity = 5;

    std::vector<Ref<StatusEffectTileScript>> tiles;
};

/// One status effect in a list, with its name and what it does.
class StatusEffectListTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const StatusLine& effect, bool useAltColor);

private:
    Ref<StatusEffectTileScript> icon;
    Ref<Label> val_StatusEffectName, val_StatusEffectDesc;
    Ref<Image> background;
    Color background_Color, background_AltColor;
};
