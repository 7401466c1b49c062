#pragma once

#include <optional>

#include "engine/scene/Component.h"

class Label;
class UITweenController;

/// One amount in the top bar. It writes its label only when the number changes.
class CurrencyCounter : public Component {
public:
    /// Flying icons land here.
    Ref<SceneObject> icon;
    /// It takes no room while it is empty.
    Ref<Label> timer;

    void Describe(Fields& f) override;

    /// Writes all digits for as long as they fit, and from there on three with a suffix.
    void Show(int amount);
    /// Puts the sign for "without limit" in the place of the number.
    void SetInfinite(bool isInfinite);
    void Pop();

private:
    Ref<Label> label;
    Ref<SceneObject> infiniteMark;
    Ref<UITweenController> popTween;

    std::optional<int> shown;
};
