#pragma once

#include <deque>
#include <span>

#include "battle/fight/rules/combat/StatusLine.h"
#include "core/util/PlayerType.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class BattleBanner;
class Effect;

/// Says in a line at the wrestlers' feet what helps or hampers them, one notice after the other. Nothing waits for it.
class StatusDisplayController : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Presents the effects of a wrestler whose turn begins: boosts, then health, then lost turns. They replace the
    /// notices that are still waiting. A held wrestler loses no turn.
    void StartStatusStack(PlayerType side, std::string_view name, std::span<const StatusLine> effects, bool isHeld);
    /// These two come before all that waits.
    void ShowNewStatus(PlayerType side, std::string_view name, const StatusLine& effect);
    void ShowBattleWarning(PlayerType side, std::string text, SpritePtr icon = {});
    void SetRaised(bool isRaised);
    void Clear();

private:
    struct Notice {
        PlayerType side;
        std::string text;
        SpritePtr icon;
        StatusEffectType effect = StatusEffectType::Unknown;
        /// Of the gems that a boost is for.
        Color color{};
    };

    static Notice MakeNotice(PlayerType side, std::string_view name, const StatusLine& effect);
    void Open(const Notice& notice);
    void TriggerParticleFX(const Notice& notice);

    Ref<BattleBanner> banner;
    /// They play around the notice. Those of boosts take the gems' colour.
    TemplateRef<Effect> fxTemplateDamBoost, fxTemplateDamReduce, fxTemplateBleed, fxTemplateStun, fxTemplateHeal;
    float timeToShowStatus = 1.5f;
    float timeBetweenStatuses = 0.5f;
    /// How far the notices move up, in units.
    float raise = 0;
    AudioClip positiveSound, negativeSound;

    std::deque<Notice> waiting;
    double nextTime = 0;
};
