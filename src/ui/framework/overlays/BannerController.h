#pragma once

#include "engine/base/Completion.h"
#include "engine/scene/Component.h"

class Label;
class UITweenController;

/// A strap with a few big words that sweeps across the screen. It locks input until it has gone, and then destroys
/// itself.
class BannerController : public Component {
public:
    /// For a banner that locks nothing and stays until its owner destroys it.
    static constexpr float forever = -1;

    /// Done while input is still locked; dropped if the banner is destroyed before.
    Completion onBannerHideComplete;

    static Ref<BannerController> CreateAndShowBanner(SceneObject& parent, std::string_view text, float autoHideTime);

    void Describe(Fields& f) override;
    void ShowBanner(std::string_view text, float autoHideTime);

private:
    Routine HideAfter(float seconds);

    Ref<Label> bannerText;
    Ref<UITweenController> showBannerTween;
    Ref<UITweenController> hideBannerTween;

    RoutineHandle hiding;
};
