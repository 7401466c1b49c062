#include "battle/fight/hud/sides/HUDTeamController.h"

#include "battle/fight/hud/sides/HeroPortraitScript.h"
#include "battle/fight/rules/combat/BattleTeams.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(HUDTeamController);

namespace {

constexpr float portraitFadeSeconds = 0.2f;

}  // namespace

void HUDTeamController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, group, portraits, teamButton, CooldownDisplayObj, CooldownText);
    ACTIONS(f, OnClickInactiveTeam);
}

void HUDTeamController::OnFrame() {
    const float step = World::GetClock().GetFrameTime() / portraitFadeSeconds;
    group->SetAlpha(std::clamp(group->GetAlpha() + (isSteppingBack ? -step : step), 0.f, 1.f));
}

Hold HUDTeamController::StepBack() {
    isSteppingBack = true;
    return Hold([self = Ref(this)] {
        if (self) self->isSteppingBack = false;
    });
}

void HUDTeamController::Populate(const TeamInfo& team) {
    members.clear();
    for (const std::unique_ptr<PlayerState>& player : team.players) members.emplace_back(*player);
    active = &team.GetActive();
    SetupPortraits();
}

void HUDTeamController::Release() {
    members.clear();
    active = nullptr;
    for (const Ref<HeroPortraitScript> portrait : portraits) portrait->Unbind();
}

ShownCombatant* HUDTeamController::Find(const PlayerState& player) {
    const auto found = std::ranges::find(members, &player, &ShownCombatant::player);
    return found == members.end() ? nullptr : &*found;
}

int HUDTeamController::GetPlace(const PlayerState& player) const {
    const auto shows = [&](Ref<HeroPortraitScript> portrait) { return portrait->GetPlayer() == &player; };
    return static_cast<int>(std::ranges::find_if(portraits, shows) - portraits.begin());
}

Ref<HeroPortraitScript> HUDTeamController::GetHeroPortrait(const PlayerState& player) const {
    const int place = GetPlace(player);
    return place < std::ssize(portraits) ? portraits[place] : nullptr;
}

void HUDTeamController::SetActive(const PlayerState& player) {
    active = &player;
    SetupPortraits();
}

void HUDTeamController::SetupPortraits() {
    std::vector<const ShownCombatant*> order;
    for (const ShownCombatant& member : members) order.push_back(&member);
    std::ranges::stable_sort(order, {}, [&](const ShownCombatant* member) {
        return std::pair(member->player != active, member->isEliminated);
    });

    for (size_t place = 0; place < portraits.size(); ++place) {
        portraits[place]->GetObject().SetActive(place < order.size());
        place < order.size() ? portraits[place]->Populate(*order[place]) : portraits[place]->Unbind();
    }
    teamButton->SetActive(order.size() > 1 && !order[1]->isEliminated);
}

void HUDTeamController::ShowCooldown(int turns) {
    CooldownDisplayObj->SetActive(turns > 0);
    CooldownText->SetText(std::to_string(turns));
}
