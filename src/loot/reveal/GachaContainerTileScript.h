#pragma once

#include "engine/scene/Component.h"

class ItemTileScript;
class RewardEntry;
class UITweenController;

/// A small card of the tray below a reveal: covered until its turn has come.
class GachaContainerTileScript : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const RewardEntry& reward);
    /// Further calls change nothing.
    void RevealContent();

private:
    Ref<SceneObject> cover;
    Ref<ItemTileScript> itemTile;
    Ref<UITweenController> revealTween;
};
