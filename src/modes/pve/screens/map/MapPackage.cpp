#include "modes/pve/screens/map/MapPackage.h"

#include "engine/base/Guard.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "resources/bundles/ODBManager.h"

COMPONENT(MapPackage);

namespace {

constexpr std::string_view defaultTheme = "backyard";

std::string GetPath(std::string_view theme) {
    return fmt::format("map/themes/{}", theme);
}

}  // namespace

Routine MapPackage::Load(std::string theme) {
    co_await EndOf(World::StartRoutine(ODBManager::LoadTemplate(GetPath(theme), ODBPackageType::MAP)));
}

Ref<MapPackage> MapPackage::Find(std::string_view theme) {
    Ref<MapPackage> package;
    Guarded(nullptr, "Reading a map's theme", [&] {
        if (const Ref<SceneObject> prototype = Templates::Find(GetPath(theme)))
            package = prototype->GetComponent<MapPackage>();
    });
    return package ? package : Templates::Get(GetPath(defaultTheme)).GetComponent<MapPackage>();
}

void MapPackage::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, Bld_8x8, Bld_8x4, venue, skyline, skyColor, rayColor, sunColor, groundColors, mark, markColor, roadColor,
           pathColors);
}
