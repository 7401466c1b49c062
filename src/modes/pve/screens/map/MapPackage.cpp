#include "modes/pve/screens/map/MapPackage.h"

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
    co_await ODBManager::LoadTemplate(GetPath(theme), ODBPackageType::MAP);
}

Ref<MapPackage> MapPackage::Find(std::string_view theme) {
    const Ref<MapPackage> found = ODBManager::FindTemplate<MapPackage>(GetPath(theme), GetPath(defaultTheme));
    return found ? *found : Templates::Need<MapPackage>(nullptr, GetPath(theme));
}

void MapPackage::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, Bld_8x8, Bld_8x4, venue, skyline, skyColor, rayColor, sunColor, groundColors, mark, markColor, roadColor,
           pathColors);
}
