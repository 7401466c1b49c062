#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "modes/pve/rules/CylinderView.h"
#include "modes/pve/rules/LeagueMap.h"

class Image;
class MapNodeTile;
class MapPortraitTileScript;
class MapStarTileScript;

/// One quest on the map: a small ring that shows the quest's state. A poster of the first opponent stands in it, and
/// makes way for the cards of all opponents while the quest is open or selected.
class MapCylinderNodeScript : public Component {
public:
    /// It belongs to the map, which outlives this object.
    LeagueMap::Node* MapNodeData = nullptr;
    /// The node's place among the league's quests.
    int linearIndex = 0;
    Ref<MapStarTileScript> StarScript;

    void Describe(Fields& f) override;

    /// Effects on the node take `color`.
    void Populate(LeagueMap::Node& node, int index, Color color);
    /// Shows the node's state and stars.
    void RefreshOverlay();
    void SetSelected(bool selected);
    void UpdateVisibility(PortraitShowStatus status);
    /// Plays one of the templates in "effects/" in the ring.
    void PlayEffect(std::string_view name);

private:
    void RefreshPortraitTile();

    Ref<Image> ring;
    Ref<SceneObject> poster;
    Ref<Image> posterPortrait;
    Ref<Image> posterFrame;
    Ref<SceneObject> lockMark;
    Ref<SceneObject> clearedMark;
    Ref<SceneObject> cantPlayMark;
    Ref<MapNodeTile> spotlight;
    Ref<SceneObject> effects;
    Ref<MapPortraitTileScript> PortraitScript;
    /// A locked quest's ring and frame are grey, and multiplied with this.
    Color lockedTint;

    Color effectColor;
    bool isInView = false;
    bool isSelected = false;
    /// A fight card's beaten opponents stay in their ring.
    bool isCrossedOff = false;
};
