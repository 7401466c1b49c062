#include "battle/fight/hud/sides/TeamBarController.h"

#include "battle/fight/hud/sides/HealthGauge.h"
#include "battle/fight/hud/sides/ShownCombatant.h"
#include "core/params/MiscParams.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

COMPONENT(TeamBarController);

namespace {

constexpr int steps = 1000;

}  // namespace

void TeamBarController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, gauge, battleStarImages, emptyStar);
}

void TeamBarController::OnCreate() {
    for (int star = 0; star < std::ssize(battleStarImages); ++star) {
        const Vec2 place(std::min(static_cast<float>(MiscParams::GetStarHPReq(star)) / 100, 1.f), 0.5f);
        battleStarImages[star]->GetRect().SetAnchors(place, place);
    }
}

void TeamBarController::SetHealth(std::span<const ShownCombatant> members, bool earnsStars, bool animate) {
    int64_t sum = 0;
    for (const ShownCombatant& member : members) sum += int64_t{steps} * member.hp / std::max(member.maxHP, 1);
    gauge->SetHealth(static_cast<int>(sum), steps * static_cast<int>(members.size()), animate);

    const auto fallen = std::ranges::count(members, true, &ShownCombatant::isEliminated);
    const auto earned = std::max<ptrdiff_t>(std::ssize(battleStarImages) - fallen, 1);
    for (int star = 0; star < std::ssize(battleStarImages); ++star) {
        battleStarImages[star]->GetObject().SetActive(earnsStars);
        battleStarImages[star]->SetOverrideSprite(star < earned ? nullptr : emptyStar);
    }
}
