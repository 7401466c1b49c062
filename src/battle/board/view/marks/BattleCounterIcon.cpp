#include "battle/board/view/marks/BattleCounterIcon.h"

#include "battle/board/view/effects/Flight.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(BattleCounterIcon);

namespace {

constexpr double leastBounceGap = 0.075;

}  // namespace

void BattleCounterIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, icon, scaleRoot, arrivalSound);
}

void BattleCounterIcon::OnFrame() {
    scaleRoot->SetLocalScale(Vec3(bounce.GetPose(World::GetClock().GetTime()).scale, 1));
}

void BattleCounterIcon::RemoveDelayedDestroyingObj(Ref<Flight> flight) {
    std::erase_if(delayedDestroyingObjs, [&](Ref<Flight> other) { return other == flight || !other; });
    Bounce();
}

int BattleCounterIcon::GetDelayCount() const {
    return static_cast<int>(
        std::ranges::count_if(delayedDestroyingObjs, [](Ref<Flight> flight) { return static_cast<bool>(flight); }));
}

Vec2 BattleCounterIcon::GetIconPosition() const {
    return icon->GetTransform().GetPosition();
}

void BattleCounterIcon::Bounce() {
    const double now = World::GetClock().GetTime();
    if (now < bounce.startTime + leastBounceGap) return;
    bounce = Gesture::Start(Gesture::Kind::Bump, now);
    PlaySoundEffect(arrivalSound);
}
