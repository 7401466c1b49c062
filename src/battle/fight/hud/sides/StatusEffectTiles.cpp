#include "battle/fight/hud/sides/StatusEffectTiles.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(StatusEffectTileScript);
COMPONENT(StatusEffectRow);
COMPONENT(StatusEffectListTileScript);

namespace {

std::string DescribeWithTurns(const StatusLine& effect) {
    // The name of a boost says all that it does.
    if (effect.GetName() == effect.GetDescription()) return effect.GetTurnsLeftText();
    return FillText("!!BATTLE_STATUS_DESC_FORMAT", {{"desc", effect.GetDescription()}, {"turns", effect.turnsLeft}});
}

}  // namespace

void StatusEffectTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, val_StatusEffectIcon, rim, turnsLeft, showTween, hideTween, positiveColor, negativeColor);
    ACTIONS(f, OnClickTile);
}

void StatusEffectTileScript::Populate(const StatusLine& effect, bool animate) {
    const StatusLine before = std::exchange(statusEffect, effect);
    turnsLeft->SetText(effect.turnsLeft > 0 ? std::to_string(effect.turnsLeft) : "");
    if (before.type == effect.type && effect.type != StatusEffectType::Unknown) return;

    const SpritePtr icon = Sprite::Find(effect.GetIconPath());
    val_StatusEffectIcon->SetOverrideSprite(icon);
    rim->SetColor(effect.IsPositive() ? positiveColor : negativeColor);
    if (animate) showTween->Play();
}

void StatusEffectTileScript::Hide() {
    hideTween->Play(Completion(this, [this](Outcome) { Destroy(GetObject()); }));
}

void StatusEffectTileScript::OnClickTile() {
    ToolTip::Show(GetObject(),
                  fmt::format("<size=120%>{}</size>\n{}", statusEffect.GetName(), DescribeWithTurns(statusEffect)));
}

void StatusEffectRow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, statusEffectTemplate, capacity);
}

void StatusEffectRow::PopulateStatusEffects(std::span<const StatusLine> effects, bool animate) {
    effects = effects.last(std::min<size_t>(effects.size(), capacity));
    while (tiles.size() < effects.size()) tiles.push_back(statusEffectTemplate.Instantiate(GetObject()));
    for (size_t index = 0; index < effects.size(); ++index) tiles[index]->Populate(effects[index], animate);
    for (; tiles.size() > effects.size(); tiles.pop_back())
        animate ? tiles.back()->Hide() : Destroy(tiles.back()->GetObject());
}

void StatusEffectListTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, icon, val_StatusEffectName, val_StatusEffectDesc, background, background_Color, background_AltColor);
}

void StatusEffectListTileScript::Populate(const StatusLine& effect, bool useAltColor) {
    icon->Populate(effect, false);
    val_StatusEffectName->SetText(effect.GetName());
    val_StatusEffectDesc->SetText(DescribeWithTurns(effect));
    background->SetColor(useAltColor ? background_AltColor : background_Color);
}
