#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class CharacterLoader;
class SkinVisualData;
class UITweenController;

/// The figure on the home screen: `{"use": "wrestlers/preview"}`. It shows the player's current wrestler in his skin.
/// A player who has none sees the advertised wrestlers in turn.
class CharacterPreviewPanel : public Component {
public:
    /// Raised each time that a wrestler has appeared.
    Event<> shown;

    void Describe(Fields& f) override;
    void OnEnable() override { Refresh(); }

    /// Looks again whom to show. Switching the panel on does the same.
    void Refresh();
    CharacterLoader& GetFigure() const;

private:
    Routine LoadPreviewPanel();

    Ref<CharacterLoader> figure;
    Ref<UITweenController> showTween;
    Ref<UITweenController> hideTween;
    float previewInterval = 10;

    size_t currentIndex = 0;
    bool isHidden = false;
    RoutineHandle preview;
};
