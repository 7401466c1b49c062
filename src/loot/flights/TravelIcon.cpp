#include "loot/flights/TravelIcon.h"

#include "effects/ParticleCanvasController.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "loot/rules/RewardEntry.h"
#include "resources/audio/SoundEffect.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/tweens/Ramp.h"

COMPONENT(TravelIcon);

void TravelIcon::TravelIconCurves::Describe(Fields& f) {
    FIELDS(f, itemId, travelTime, travelCurve, scaleCurve, curveCurve, collectSound);
}

void TravelIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, icon, curveSets, endVFX);
}

Routine TravelIcon::Fly(RewardEntry reward, Vec3 from, Vec3 to, float scale, float bow) {
    const TravelIconCurves* curves = &FindCurves(reward.GetItemID());
    ShowPicture(reward.GetIconPath(), icon, {.fadeInTime = 0});
    const Vec3 sideways = Vec3(from.y - to.y, to.x - from.x, 0) * bow;
    const Callback<float> place(this, [=, this](float time) {
        const Vec3 onWay = glm::mix(from, to, curves->travelCurve.Evaluate(time));
        GetTransform().SetPosition(onWay + sideways * curves->curveCurve.Evaluate(time));
        GetTransform().SetLocalScale(Vec3(curves->scaleCurve.Evaluate(time) * scale));
    });
    place(0);
    co_await Ramp(0, 1, curves->travelTime, place);

    if (isAloud) PlaySoundEffect(curves->collectSound);
    if (const auto burst = endVFX.FindPrototype()) ParticleCanvasController::Instance()->SpawnVFX(*burst, to);
    Destroy(GetObject());
}

const TravelIcon::TravelIconCurves& TravelIcon::FindCurves(std::string_view itemId) const {
    const auto own = std::ranges::find(curveSets, itemId, &TravelIconCurves::itemId);
    if (own != curveSets.end()) return *own;
    static const TravelIconCurves unseen;  // a damaged template has none
    return curveSets.empty() ? unseen : curveSets.back();
}
