#pragma once

#include "engine/animation/Curve.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class Image;
class RewardEntry;

/// One icon that flies in an arc from a reward to its counter, and then destroys itself. `ItemTravelManager` sends
/// them.
class TravelIcon : public Component {
public:
    /// How one kind of item flies. The curves run over the flight's time from 0 to 1.
    struct TravelIconCurves {
        /// Empty in the last set, which serves all other items.
        std::string itemId;
        float travelTime = 0.45f;
        /// The fraction of the straight way that lies behind the icon.
        Curve travelCurve;
        Curve scaleCurve;
        /// The distance from the straight way, as a fraction of its length.
        Curve curveCurve;
        AudioClip collectSound;

        void Describe(Fields& f);
    };

    void Describe(Fields& f) override;

    /// Whether its landing is heard.
    bool isAloud = true;

    /// Both points are in the world. `bow` multiplies the arc, from -1 to 1. The routine ends with the landing.
    Routine Fly(RewardEntry reward, Vec3 from, Vec3 to, float scale, float bow);

private:
    const TravelIconCurves& FindCurves(std::string_view itemId) const;

    Ref<Image> icon;
    std::vector<TravelIconCurves> curveSets;
    TemplateRef<> endVFX;
};
