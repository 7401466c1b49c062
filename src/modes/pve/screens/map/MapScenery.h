#pragma once

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "modes/pve/rules/CylinderView.h"
#include "modes/pve/rules/LeagueMap.h"

class Image;
class MapGround;
class MapPackage;

/// The place that a league's map shows: the sky, the ground, and all that stands upright on it. Things are sorted from
/// far to near once, and the ground takes its place among them where the horizon is.
class MapScenery : public Component {
public:
    Ref<MapGround> ground;

    void Describe(Fields& f) override;

    /// Paints the theme and puts the layout's buildings up. The map must live until `Clear`.
    void Build(const MapNodeTemplateData& layout, const LeagueMap& map, Ref<MapPackage> package);
    /// Stands an object on the ground with its pivot. It belongs to the scenery from then on.
    void Add(Ref<SceneObject> object, Vec2 point);
    void Clear();
    /// `travelled` is the fraction of the map that lies behind the player; the skyline slides by it.
    void Show(const CylinderView& view, float travelled, float seconds);

private:
    struct Standing {
        Ref<SceneObject> object;
        Vec2 point;
    };

    void AddBuilding(const SpritePtr& picture, Vec2 point);

    Ref<SceneObject> things;
    Ref<SceneObject> horizon;
    Ref<Image> sky;
    Ref<Image> rays;
    Ref<Image> sun;
    Ref<Image> skyline;
    TemplateRef<Image> buildingTemplate;
    /// The skyline slides from the first of these places to the second.
    std::array<Vec2, 2> SkyLineObjectBounds{};

    std::vector<Standing> farToNear;
};
