#include "battle/fight/hud/sides/HealthCountdownView.h"

#include "battle/board/view/effects/Flight.h"
#include "battle/fight/hud/sides/HealthGauge.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "resources/audio/SoundEffect.h"
#include "roster/tiles/cards/HealthBarScript.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using State = HealthBarNotchIcon::State;

constexpr float notchSeconds = 0.2f;
constexpr float gemSeconds = 0.1f;
constexpr float flySeconds = 0.45f;

Vec2 GetPoint(const Transform& transform) {
    return Vec2(transform.GetPosition());
}

void FillSample(HealthCountdownView& countdown) {
    countdown.StartRoutine(countdown.Play({0.75f, 10, 10, {{-180, -300}, {40, -380}, {200, -260}}}));
}

}  // namespace

SCREEN("battle_health_countdown", HealthCountdownView, FillSample);

void HealthCountdownView::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, gauge, notchRow, healthCountdownLootIconParent, flightLayer, healthBarNotchTemplate);
    FIELDS(f, healthCountdownFxTemplate, trunk, LootFlySound);
}

void HealthCountdownView::StartHealthCountdown(const Plan& plan) {
    const auto fill = [&](Ref<SceneObject> row, int count, HealthBarNotchIcon::Options options) {
        std::vector<Ref<HealthBarNotchIcon>> icons;
        row->DestroyChildren();
        for (int index = 0; index < count; ++index) {
            const Ref<HealthBarNotch> notch = healthBarNotchTemplate.Instantiate(row);
            notch->Init(index == count - 1);
            icons.push_back(notch->GetComponentInChildren<HealthBarNotchIcon>());
            icons.back()->Init(State::Hidden, PlayerType::User, options);
        }
        return icons;
    };
    notchIcons = fill(notchRow, plan.notchCount, {.launchFX = true});
    lootIcons = fill(healthCountdownLootIconParent, plan.maxLootGemCount, {.hideConnector = true});
    healthCountdownLootIconCount = 0;
}

Routine HealthCountdownView::Play(Plan plan) {
    StartHealthCountdown(plan);
    const int fullNotches = static_cast<int>(std::clamp(plan.health, 0.f, 1.f) * static_cast<float>(plan.notchCount));
    gauge->SetHealth(fullNotches, plan.notchCount, false);
    for (int notch = fullNotches - 1; notch >= 0; --notch) {
        co_await Seconds(notchSeconds);
        gauge->SetHealth(notch, plan.notchCount, true);
        notchIcons[notch]->Init(State::Shown, PlayerType::User, {.launchFX = true});
    }
    co_await Until([this] { return IsLaunchFXDone(); });

    for (size_t index = 0; index < healthCountdownLootIconCount; ++index) {
        co_await Seconds(gemSeconds);
        lootIcons[index]->Init(State::Hidden, PlayerType::User, {.hideConnector = true});
        if (index >= plan.cells.size()) continue;
        Fly(GetPoint(lootIcons[index]->GetLootGemTransform()), plan.cells[index],
            {this, [landed = plan.gemLanded, index] { landed(index); }});
    }
    co_await Until([this] { return IsLaunchFXDone(); });
}

void HealthCountdownView::LaunchFXForLootIcon(SceneObject& source, PlayerType owner) {
    if (healthCountdownLootIconCount == lootIcons.size()) return;
    const Ref<HealthBarNotchIcon> icon = lootIcons[healthCountdownLootIconCount++];
    Fly(GetPoint(source.GetTransform()), GetPoint(icon->GetLootGemTransform()),
        {icon.Get(), [icon, owner] { icon->Init(State::Shown, owner, {}); }});
}

void HealthCountdownView::Fly(Vec2 from, Vec2 to, Callback<> landed) {
    PlaySoundEffect(LootFlySound);
    flights.push_back(healthCountdownFxTemplate.Instantiate(flightLayer));
    flights.back()->Launch(trunk, {.from = from, .to = to, .bend = {0, 60}, .seconds = flySeconds, .size = Vec2(40)},
                           std::move(landed));
}

bool HealthCountdownView::IsLaunchFXDone() const {
    return std::ranges::none_of(flights, [](Ref<Flight> flight) { return static_cast<bool>(flight); });
}
