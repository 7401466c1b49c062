#include "modes/pve/tiles/MapExperienceController.h"

#include <numbers>

#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "frontend/navigation/CurrencyCounter.h"
#include "frontend/navigation/MenuButton.h"
#include "frontend/navigation/TabBar.h"
#include "frontend/navigation/TopMenuController.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(MapExperienceController);

namespace {

using RewardType = MapExperienceController::RewardType;

constexpr float flightSeconds = 0.5f;

Ref<SceneObject> FindTarget(RewardType type) {
    if (!TopMenuController::Instance()) return {};
    if (type == RewardType::HardCurrency) return TopMenuController::Instance()->hardCounter->icon;
    return TabBar::Instance()->FindTab(MenuType::Alliance)->GetObject();
}

/// The map hides the tabs, so they come up for as long as something flies to one of them.
Hold OpenMapExpMenuItem(RewardType type) {
    const Ref<TabBar> tabs = TabBar::Instance();
    if (type != RewardType::FactionXP || !tabs || tabs->IsShown()) return {};
    tabs->SetShown(true);
    return Hold([tabs] {
        if (tabs) tabs->SetShown(false);
    });
}

}  // namespace

void MapExperienceController::CreateMapExpPresentation(float wait, int amount, RewardType type) {
    const auto flight = Instantiate<MapExperienceController>("map/flying-reward");
    const bool isFactionXP = type == RewardType::FactionXP;
    flight->textAmount->SetText(std::to_string(amount));
    flight->textAmount->SetColor(isFactionXP ? flight->FactionXPTextColor : flight->HardCurrencyTextColor);
    flight->imageItem->SetSprite(isFactionXP ? flight->FactionXPSprite : flight->HardCurrencySprite);
    flight->StartRoutine(flight->Fly(wait, type));
}

void MapExperienceController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, reward, textAmount, imageItem, FactionXPSprite, HardCurrencySprite, FactionXPTextColor,
           HardCurrencyTextColor, showTween, hideTween, transitionWaitTime);
}

Routine MapExperienceController::Fly(float wait, RewardType type) {
    co_await Seconds(wait);
    co_await showTween->PlayAndWait();
    co_await Seconds(transitionWaitTime);
    const Hold openTabs = OpenMapExpMenuItem(type);
    co_await Seconds(flightSeconds / 2);

    const Ref<SceneObject> target = FindTarget(type);
    const Vec3 from = reward->GetTransform().GetPosition();
    const Vec3 to = target ? target->GetTransform().GetPosition() : from;
    const Callback<float> move(this, [=, this](float turn) {
        reward->GetTransform().SetPosition(glm::mix(from, to, std::sin(turn) * std::sin(turn)));
    });
    co_await Ramp(0, std::numbers::pi_v<float> / 2, flightSeconds, move);
    co_await hideTween->PlayAndWait();
    if (type == RewardType::HardCurrency && target) TopMenuController::Instance()->PulseHardCurrency();
    Destroy(GetObject());
}
