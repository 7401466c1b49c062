#include "battle/fight/hud/messages/StatusDisplayController.h"

#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/hud/messages/BattleBanner.h"
#include "core/text/FillText.h"
#include "core/text/TextFormat.h"
#include "engine/effects/Effect.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(StatusDisplayController);

namespace {

using enum StatusEffectType;

/// The darker gem colours could not be read on the banner.
constexpr float colorWhiteness = 0.4f;

constexpr std::array<std::array<StatusEffectType, 2>, 3> stackOrder{
    {{GemDamageBoost, GemDamageReduce}, {Heal, Bleed}, {SkipNumberOfTurns, SkipNumberOfTurns}}};

}  // namespace

void StatusDisplayController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, banner, timeToShowStatus, timeBetweenStatuses, raise, positiveSound, negativeSound);
    FIELDS(f, fxTemplateDamBoost, fxTemplateDamReduce, fxTemplateBleed, fxTemplateStun, fxTemplateHeal);
}

StatusDisplayController::Notice StatusDisplayController::MakeNotice(PlayerType side, std::string_view name,
                                                                    const StatusLine& effect) {
    const Color color = Mix(VFXManager::Instance()->GetGemFXColor(effect.color), Color::White(), colorWhiteness);
    return {side, FillText("!!FIGHT_NOTICE", {name, effect.GetDisplayText(EngineUtils::ToHexString(color))}),
            Sprite::Find(effect.GetIconPath()), effect.type, color};
}

void StatusDisplayController::StartStatusStack(PlayerType side, std::string_view name,
                                               std::span<const StatusLine> effects, bool isHeld) {
    waiting.clear();
    for (const auto& kinds : stackOrder) {
        for (const StatusLine& effect : effects) {
            if (std::ranges::count(kinds, effect.type) == 0 || (isHeld && effect.type == SkipNumberOfTurns)) continue;
            waiting.push_back(MakeNotice(side, name, effect));
        }
    }
}

void StatusDisplayController::ShowNewStatus(PlayerType side, std::string_view name, const StatusLine& effect) {
    Open(MakeNotice(side, name, effect));
    PlaySoundEffect(effect.IsPositive() ? positiveSound : negativeSound);
}

void StatusDisplayController::ShowBattleWarning(PlayerType side, std::string text, SpritePtr icon) {
    Open({side, std::move(text), std::move(icon)});
}

void StatusDisplayController::OnFrame() {
    if (waiting.empty() || World::GetClock().GetTime() < nextTime) return;
    Open(waiting.front());
    waiting.pop_front();
}

void StatusDisplayController::Open(const Notice& notice) {
    banner->Show({.title = notice.text, .picture = notice.icon}, notice.side == PlayerType::User, timeToShowStatus);
    nextTime = World::GetClock().GetTime() + timeToShowStatus + timeBetweenStatuses;
    TriggerParticleFX(notice);
}

void StatusDisplayController::TriggerParticleFX(const Notice& notice) {
    const auto play = [&](const TemplateRef<Effect>& particles) {
        const Ref<Effect> effect = particles.Instantiate(banner->GetObject());
        effect->GetObject().SetAsFirstSibling();
        effect->SetColor(notice.color);
    };
    switch (notice.effect) {
    case GemDamageBoost: return play(fxTemplateDamBoost);
    case GemDamageReduce: return play(fxTemplateDamReduce);
    case Bleed: return play(fxTemplateBleed);
    case Heal: return play(fxTemplateHeal);
    case SkipNumberOfTurns: return play(fxTemplateStun);
    default: return;
    }
}

void StatusDisplayController::SetRaised(bool isRaised) {
    banner->GetRect().SetAnchoredPosition({0, isRaised ? raise : 0});
}

void StatusDisplayController::Clear() {
    waiting.clear();
    banner->Hide();
}
