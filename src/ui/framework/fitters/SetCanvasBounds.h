#pragma once

#include "core/Neighbour.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

/// The platform layer of a device whose screen has notches or round corners.
class ISafeAreaSource {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// In pixels, from the window's lower left corner; none where the whole window is safe.
    virtual std::optional<Rect> GetSafeArea() const { return {}; }
};

/// Stands on a canvas and keeps one of its children within the safe area. Fitting the picture into the window is the
/// `Display`'s work, so a notch that lies beside the picture takes nothing away.
class SetCanvasBounds : public Component {
public:
    void Describe(Fields& f) override;
    void OnEnable() override { ApplySafeArea(GetSafeArea()); }
    void OnFrame() override { ApplySafeArea(GetSafeArea()); }

    /// The whole window where the platform says nothing.
    static Rect GetSafeArea();
    /// An empty area is ignored.
    void ApplySafeArea(Rect area);

private:
    Ref<RectTransform> safeAreaRect;
};
