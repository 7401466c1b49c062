#pragma once

#include "engine/scene/Component.h"

class Bar;
class Image;
class Label;
class Stars;
class UITweenController;
struct GachaRevealItem;

/// The superstar whose cards a reveal is showing: his portrait, his stars, and the bar that his shards fill.
class GachaShardDisplay : public Component {
public:
    void Describe(Fields& f) override;

    /// Brings it in for the superstar of this card, as he was before the card.
    void Show(const GachaRevealItem& item);
    void Hide();
    /// The bar fills up from before the card to after it.
    Routine Fill(GachaRevealItem item);
    void ShowEnd(const GachaRevealItem& item);
    /// One more star appears, if a promotion is due, and the display lights up.
    void ShowReady(const GachaRevealItem& item);

    /// The place at which shards arrive.
    SceneObject& GetShardSlot() const;

private:
    void ShowCount(const GachaRevealItem& item, float share);

    Ref<Image> portrait;
    Ref<Image> shardSlot;
    Ref<Label> wrestlerName;
    Ref<Stars> stars;
    Ref<Bar> bar;
    Ref<Label> count;
    Ref<SceneObject> readyMark;
    Ref<UITweenController> showTween;
    Ref<UITweenController> arriveTween;
    Ref<UITweenController> readyTween;
};
