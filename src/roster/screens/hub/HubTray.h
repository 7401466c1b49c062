#pragma once

#include "engine/scene/Component.h"

class CanvasGroup;
class RectTransform;

/// The paper above the hub's tabs, which keep their place. It slides up over the stage as far as the open page needs,
/// and what it would cover makes way for it.
class HubTray : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    /// Asks for so much more than the usual height; the screen's height limits it.
    void SetExtraHeight(float extra) { wantedExtra = extra; }
    /// Whether it has come to rest as high as it goes, where it hides the wrestler.
    bool CoversStage() const { return shownExtra >= GetMostExtra(); }

private:
    float GetMostExtra() const;
    void Place();

    /// The room above the tray that always stays free for the wrestler's name.
    float headroom = 0;
    /// The first fades as soon as the tray rises, the second when it nears the top; the third appears there.
    Ref<CanvasGroup> lowParts;
    Ref<CanvasGroup> highParts;
    Ref<CanvasGroup> topParts;
    /// The arrows are pushed up ahead of the tray.
    Ref<RectTransform> arrows;

    float usualHeight = 0;
    float usualArrowHeight = 0;
    float wantedExtra = 0;
    float shownExtra = 0;
};
