#pragma once

#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "loot/rules/RewardEntry.h"

class Label;

/// A prize with its name below it.
class NamedPrize : public Component {
public:
    void Describe(Fields& f) override;

    void Show(const RewardEntry& prize);
    /// Leaves the prize alone in its tile.
    void HideName();

private:
    Ref<SceneObject> item;
    Ref<Label> label;
};

/// Shows all that the player has won, each prize as big as the room allows. Names go where they could not be read.
/// `{"use": "loot/prize-grid", "room": [456, 360]}`
class PrizeGrid : public Component {
public:
    void Describe(Fields& f) override;

    /// Replaces what was shown, and takes only the height that it needs.
    void Show(const std::vector<RewardEntry>& prizes);

private:
    Vec2 room{0};
    TemplateRef<NamedPrize> tileTemplate;
};
