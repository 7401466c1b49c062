/*
 * Turns a look and a kind of package into a bundle name, and loads, checks or unloads the bundle
 * of that name. Everything goes through `GetBundleName`, where an empty name means that there is
 * nothing to do. Nothing is remembered here: what is loaded is asked of the bundle manager. Most
 * kinds are a pair of bundles, the textures and the package itself, which are loaded and unloaded
 * together.
 */
#include "superstars/stage/SkinBundles.h"

#include "downloads/QelAssetBundleManager.h"
#include "resources/bundles/BundleNames.h"
#include "resources/bundles/ODBManager.h"
#include "resources/loading/QelResourceManager.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/looks/SkinVisualData.h"

namespace {

/// A skin's variant is nothing but textures; every other package has its own beside it.
bool HasTextureBundle(ODBPackageType type) {
    return type != ODBPackageType::SKIN_VARIANT;
}

std::string GetPackageName(ODBPackageType type, std::string_view assetName) {
    return assetName.empty() ? std::string() : BundleNames::GetBundleNameByPackageType(type, assetName);
}

}  // namespace

std::string SkinBundles::GetBundleName(const SkinVisualData& look, ODBPackageType type) {
    const SSGroupData* group = look.GetSSGroupData();
    switch (type) {
        using enum ODBPackageType;
    case CHARACTER: return BundleNames::GetCharacterAssetBundleName(look.SkinGroup, look.Template);
    case SKIN_VARIANT:
        // The group's default look has no variant package. The test compares addresses, so `look`
        // must be the row from the table and not a copy.
        if (!group || group->DefaultSkinData == &look) return {};
        return BundleNames::GetSSVariantAssetBundleName(group->WrestlerGroup, look.Template, look.SkinVariant);
    case ALLINONE: return group ? GetPackageName(type, group->AllInOnePackageName) : "";
    case DW_ANIM: {
        // The animations hang on the poster, which is found through the group, so all looks of one
        // group share them.
        const PosterData* poster = group ? PosterDataManager::Instance().GetPosterBySSGroupId(group->ID) : nullptr;
        return poster ? GetPackageName(type, poster->AnimPackageName) : "";
    }
    default: return {};
    }
}

bool SkinBundles::IsLoaded(const SkinVisualData& look, ODBPackageType type) {
    const std::string name = GetBundleName(look, type);
    const Ref<QelAssetBundleManager> bundles = QelAssetBundleManager::Instance();
    // Without a bundle manager, a package that has a name counts as not loaded.
    return name.empty() || (bundles && bundles->IsAssetBundleLoaded(name));
}

Routine SkinBundles::Load(const SkinVisualData* look, ODBPackageType type) {
    const bool usesPackages = HasNeighbour<IBundleSource>() && QelResourceManager::Instance()->LoadSSFromODB();
    // The look is read before the check that packages are in use, so it must not be null even
    // where nothing is loaded.
    const std::string name = GetBundleName(*look, type);
    if (!usesPackages || name.empty()) co_return;
    // The textures come before the package that goes with them. Their own outcome is not looked at
    // here.
    if (HasTextureBundle(type)) co_await ODBManager::LoadBundle(BundleNames::GetHiLoVariantAssetBundleName(name));
    Outcome outcome = Outcome::Failed;
    co_await ODBManager::LoadBundle(name, &outcome);
    // A model may come with the program and have no bundle, a package of animations always has one.
    const bool isModel = type == ODBPackageType::CHARACTER;
    // A character counts as missing only when its load reports `Failed`. Other kinds are missing
    // when they are still not loaded afterwards, except a skin variant, which is never reported
    // because it has no texture bundle beside it.
    const bool isMissing = isModel ? outcome == Outcome::Failed : HasTextureBundle(type) && !IsLoaded(*look, type);
    if (isMissing) QelAssetBundleManager::ODBLoadFailedCallback(type, *look, name);
}

Routine SkinBundles::LoadCharacter(const SkinVisualData* look) {
    // The three are loaded one after the other, and a failure of one does not stop the next.
    co_await Load(look, ODBPackageType::CHARACTER);
    co_await Load(look, ODBPackageType::SKIN_VARIANT);
    co_await Load(look, ODBPackageType::DW_ANIM);
}

void SkinBundles::Unload(const SkinVisualData& look, ODBPackageType type) {
    const Ref<QelAssetBundleManager> bundles = QelAssetBundleManager::Instance();
    const std::string name = GetBundleName(look, type);
    if (!bundles || name.empty()) return;
    bundles->UnloadAssetBundle(name);
    if (HasTextureBundle(type)) bundles->UnloadAssetBundle(BundleNames::GetHiLoVariantAssetBundleName(name));
}

void SkinBundles::UnloadAll(ODBPackageType type) {
    // Looks can share a package, so the same name may be unloaded several times in this loop.
    for (const SkinVisualData* look : SkinVisualDataManager::Instance().GetDatabase()) Unload(*look, type);
}
