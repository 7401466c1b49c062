#include "modes/pve/tiles/MapExperienceController.h"

#include <numbers>

#include "engine/base/Hold.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "frontend/navigation/MenuButton.h"
#include "frontend/navigation/TabBar.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(MapExperienceController);

namespace {

constexpr float flightSeconds = 0.5f;

/// The map hides the tabs, so they come up for as long as something flies to one of them.
Hold OpenMapExpMenuItem() {
    const Ref<TabBar> tabs = TabBar::Instance();
    if (!tabs || tabs->IsShown()) return {};
    tabs->SetShown(true);
    return Hold([tabs] {
        if (tabs) tabs->SetShown(false);
    });
}

}  // namespace

void MapExperienceController::CreateMapExpPresentation(float wait, int amount) {
    const auto flight = Instantiate<MapExperienceController>("map/flying-reward");
    flight->textAmount->SetText(std::to_string(amount));
    flight->StartRoutine(flight->Fly(wait));
}

void MapExperienceController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, reward, textAmount, showTween, hideTween, transitionWaitTime);
}

Routine MapExperienceController::Fly(float wait) {
    co_await Seconds(wait);
    co_await showTween->PlayAndWait();
    co_await Seconds(transitionWaitTime);
    const Hold openTabs = OpenMapExpMenuItem();
    co_await Seconds(flightSeconds / 2);

    const Vec3 from = reward->GetTransform().GetPosition();
    const Vec3 to =
        TabBar::Instance() ? TabBar::Instance()->FindTab(MenuType::Alliance)->GetTransform().GetPosition() : from;
    const Callback<float> move(this, [=, this](float turn) {
        reward->GetTransform().SetPosition(glm::mix(from, to, std::sin(turn) * std::sin(turn)));
    });
    co_await Ramp(0, std::numbers::pi_v<float> / 2, flightSeconds, move);
    co_await hideTween->PlayAndWait();
    Destroy(GetObject());
}
