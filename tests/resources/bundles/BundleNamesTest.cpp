#include "resources/bundles/BundleNames.h"

#include "resources/bundles/ODBPackageInfo.h"
#include "resources/quality/QelLODManager.h"
#include "support/SceneTest.h"

namespace {

using BundleNamesTest = SceneTest;

TEST_F(BundleNamesTest, AreThoseUnderWhichTheServerListsThem) {
    using namespace BundleNames;
    EXPECT_EQ(GetBundleNameByPackageType(ODBPackageType::DW_ANIM, "Brawler"), "odb/animpackages/brawler");
    EXPECT_EQ(GetBundleNameByPackageType(ODBPackageType::TEX_VARIANT, "Brawler"), "brawler");
    EXPECT_EQ(GetSSVariantAssetBundleName("Oma", "Ring", "Gala"), "odb/characters/oma_ring_tex.gala");
    EXPECT_EQ(GetHiLoVariantAssetBundleName("Base"), "Base_tex.high");
    QelLODManager::SetLowEndForced(true);
    EXPECT_EQ(GetOnDemandLooseAssetBundleName("BGM/Music_12"), "ondemandloose/bgm/music_12.low");
}

}  // namespace
