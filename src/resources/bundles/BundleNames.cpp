#include "resources/bundles/BundleNames.h"

#include "core/util/Strings.h"
#include "engine/base/Log.h"
#include "resources/bundles/ODBPackageInfo.h"
#include "resources/bundles/protocol/BundleFormat.h"
#include "resources/quality/QelLODConfigManager.h"

namespace BundleNames {

namespace {

std::string_view GetFolder(ODBPackageType type) {
    switch (type) {
        using enum ODBPackageType;
    case CHARACTER: return "odb/characters/";
    case CHARACTER_ANIM:
    case DW_ANIM: return "odb/animpackages/";
    case MAP: return "odb/map/";
    case PROP: return "odb/props/";
    case ALLINONE: return "odb/allinone/";
    case WEAPON: return "odb/weapons/";
    case WEAPON_MODEL: return "odb/weaponmodels/";
    case CITY: return "odb/citypackage/";
    case FONT_ASSET: return "odb/fontassets/";
    case BATTLEBG: return "odb/battlebg/";
    default: return "";
    }
}

}  // namespace

std::string GetBundleNameByPackageType(ODBPackageType type, std::string_view assetName) {
    return std::string(GetFolder(type)) + ToLower(assetName);
}

std::string GetCharacterAssetBundleName(std::string_view wrestlerGroup, std::string_view templateName) {
    return GetBundleNameByPackageType(ODBPackageType::CHARACTER, fmt::format("{}_{}", wrestlerGroup, templateName));
}

std::string GetSSVariantAssetBundleName(std::string_view wrestlerGroup, std::string_view templateName,
                                        std::string_view variant) {
    return GetCharacterAssetBundleName(wrestlerGroup, templateName) + "_tex." + ToLower(variant);
}

std::string GetHiLowVariant() {
    return QelLODConfigManager::Instance()->GetCurrentLODConfig().assetBundleVariant;
}

std::string GetHiLoVariantAssetBundleName(std::string_view baseName) {
    return fmt::format("{}_tex.{}", baseName, GetHiLowVariant());
}

std::string GetOnDemandLooseAssetBundleName(std::string_view assetName) {
    return BundleFormat::GetOnDemandLooseAssetBundleName(assetName, GetHiLowVariant());
}

}  // namespace BundleNames
