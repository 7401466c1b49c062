/*
 * Fetches and drops a weapon's two asset bundles. Load and Unload both derive the model's bundle
 * name from the weapon's package name, and the textures' name from the model's, so both must keep
 * to the same derivation to address the same pair. UnloadAll repeats Unload for each row of the
 * weapon table.
 */
#include "superstars/WeaponBundles.h"

#include "downloads/QelAssetBundleManager.h"
#include "resources/bundles/BundleNames.h"
#include "resources/bundles/ODBManager.h"
#include "resources/loading/QelResourceManager.h"
#include "superstars/tables/upgrades/WeaponData.h"

namespace {

std::string GetModelBundleName(const WeaponData& weapon) {
    return BundleNames::GetBundleNameByPackageType(ODBPackageType::WEAPON, weapon.WeaponPackageName);
}

}  // namespace

// The coroutine holds a bare pointer across both waits and reads the weapon again to report a
// failure, so the row must outlive it.
Routine WeaponBundles::Load(const WeaponData* weapon) {
    const bool usesPackages = HasNeighbour<IBundleSource>() && QelResourceManager::Instance()->LoadSSFromODB();
    if (!usesPackages || weapon->WeaponPackageName.empty()) co_return;
    const std::string model = GetModelBundleName(*weapon);
    const std::string textures = BundleNames::GetHiLoVariantAssetBundleName(model);
    co_await ODBManager::LoadBundle(textures);
    co_await ODBManager::LoadBundle(model);
    const Ref<QelAssetBundleManager> bundles = QelAssetBundleManager::Instance();
    // A missing manager counts as a failed load too. Only the model's bundle is checked.
    if (!bundles || !bundles->IsAssetBundleLoaded(model))
        QelAssetBundleManager::ODBLoadFailedCallback(ODBPackageType::WEAPON, *weapon, model);
}

void WeaponBundles::Unload(const WeaponData& weapon) {
    const Ref<QelAssetBundleManager> bundles = QelAssetBundleManager::Instance();
    if (!bundles) return;
    const std::string model = GetModelBundleName(weapon);
    bundles->UnloadAssetBundle(model);
    bundles->UnloadAssetBundle(BundleNames::GetHiLoVariantAssetBundleName(model));
}

void WeaponBundles::UnloadAll() {
    for (const WeaponData* weapon : WeaponDataManager::Instance().GetDatabase()) Unload(*weapon);
}
