#pragma once

#include <array>

#include "engine/base/Color.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "modes/pve/tables/MapNodeTemplateData.h"

/// The look of one map theme: sky, ground, roads and buildings. It is read from the template "map/themes/THEME", which
/// never enters the scene.
class MapPackage : public Component {
public:
    /// The pictures of the large and of the small buildings.
    std::vector<SpritePtr> Bld_8x8;
    std::vector<SpritePtr> Bld_8x4;
    /// This building stands behind the boss.
    SpritePtr venue;
    SpritePtr skyline;
    Color skyColor;
    Color rayColor;
    Color sunColor;
    /// The ground is striped in these two, and strewn with marks.
    std::array<Color, 2> groundColors;
    SpritePtr mark;
    Color markColor;
    Color roadColor;

    /// Downloads a theme that the program lacks.
    static Routine Load(std::string theme);
    /// Gives the default theme for one that is unknown, faulty or not loaded.
    static Ref<MapPackage> Find(std::string_view theme);

    void Describe(Fields& f) override;

    /// The colour of the footlights on a road, and of the effects on the quest at its end.
    Color GetPathColor(MapPathType type) const { return pathColors[static_cast<size_t>(type)]; }

private:
    std::array<Color, 6> pathColors;
};
