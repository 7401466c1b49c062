#include "battle/fight/hud/moves/ConsumableCase.h"

#include "battle/board/view/effects/Flight.h"
#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"
#include "roster/tiles/Portraits.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(ConsumableCase);

bool ConsumableCase::AllowsConsumables(const FightDirector& fight) {
    return fight.GetState().terms.allowsConsumables && Neighbour<ITutorial>().IsFTUEComplete();
}

void ConsumableCase::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, icon, portrait, badge, count, flightLayer, burstPoint, hopTween, refusalTween, caseIcon, plainIcon);
    FIELDS(f, flightTemplate, flightSound, DestroySound, totalRotation, totalTime);
}

void ConsumableCase::ShowCase(const FightDirector& fight) {
    int left = 0;
    for (const TeamInfo::ConsumableInfo& slot : fight.GetState().teams.Get(PlayerType::User).Consumables) {
        left += slot.count;
    }
    const bool isAllowed = AllowsConsumables(fight);
    portrait->GetObject().SetActive(false);
    icon->GetObject().SetActive(true);
    icon->SetSprite(isAllowed ? caseIcon : plainIcon);
    icon->SetAlpha(isAllowed && left == 0 ? 0.45f : 1);
    badge->SetActive(isAllowed && left > 0);
    count->SetText(std::to_string(left));
}

void ConsumableCase::ShowPortrait(const PlayerState& opponent) {
    ::ShowPortrait(portrait, *opponent.Wrestler);
    portrait->GetObject().SetActive(true);
    icon->GetObject().SetActive(false);
    badge->SetActive(false);
}

void ConsumableCase::PlayRefusal() {
    refusalTween->Play();
}

Routine ConsumableCase::PlayUseConsumableAnimation(SpritePtr picture) {
    hopTween->Play();
    if (!picture || !flightTemplate.FindPrototype()) co_return;
    PlaySoundEffect(flightSound);
    const Flight::Course course{.from = GetTransform().GetPosition(),
                                .to = burstPoint->GetPosition(),
                                .bend = {150, 90},
                                .seconds = totalTime,
                                .acceleration = 0.6f,
                                .size = Vec2(120),
                                .scales = {1, 1.2f},
                                .turn = totalRotation};
    flightTemplate.Instantiate(flightLayer)->Launch(std::move(picture), course);
    co_await Seconds(totalTime);
    VFXManager::PlayVFX("power-born", flightLayer, burstPoint->GetPosition());
    PlaySoundEffect(DestroySound);
}
