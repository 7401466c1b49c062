#include "resources/bundles/BundleCache.h"

#include <gmock/gmock.h>

#include "core/codecs/Md5.h"
#include "core/codecs/ZipArchive.h"
#include "engine/files/ReadFile.h"
#include "engine/files/TemporaryFolder.h"
#include "resources/bundles/protocol/BundleFormat.h"

namespace fs = std::filesystem;

namespace {

class BundleCacheTest : public testing::Test {
protected:
    std::string Store(const BundleFormat::AssetFiles& assets) {
        const std::string bundle = BundleFormat::Pack(assets);
        cache.Store(Md5Sum(bundle), bundle);
        return Md5Sum(bundle);
    }

    TemporaryFolder folder;
    BundleCache cache{folder / "bundles"};
};

TEST_F(BundleCacheTest, ABundleIsFoundOnlyWhileItIsWhole) {
    const BundleFormat::AssetFiles assets = {{"art/a.svg", "A"}, {"sounds/b.json", "B"}};
    const std::string digest = Store(assets);
    EXPECT_EQ(ReadWholeFile(cache.Find(digest).value().root / "art/a.svg"), "A");

    for (const char* lost : {"index.json", "files/sounds/b.json"}) {
        Store(assets);
        ASSERT_TRUE(fs::remove(folder / "bundles" / digest / lost));
        EXPECT_FALSE(cache.Find(digest)) << lost;
    }
}

TEST_F(BundleCacheTest, ABadBundleLeavesNothingOnTheDisk) {
    const std::string good = BundleFormat::Pack({{"art/a.svg", "A"}});
    const std::pair<const char*, std::string> cases[] = {
        {"half a file", good.substr(0, good.size() / 2)},
        {"no index", ZipArchive::Pack({{"files/a", "A"}})},
        {"a listed file is absent", ZipArchive::Pack({{"index.json", R"({"assets": ["a", "b"]})"}, {"files/a", "A"}})},
        {"a path climbs out", BundleFormat::Pack({{"../../../escaped", "A"}})},
        {"an absolute path", BundleFormat::Pack({{(folder / "escaped").string(), "A"}})},
    };
    for (const auto& [what, bytes] : cases) EXPECT_ANY_THROW(cache.Store(Md5Sum(bytes), bytes)) << what;
    EXPECT_ANY_THROW(cache.Store(Md5Sum("another bundle"), good));
    EXPECT_TRUE(fs::is_empty(folder.GetPath()));
}

TEST_F(BundleCacheTest, AManifestCannotNameAFolderOutsideTheCache) {
    const std::string digest = Md5Sum("b");
    const BundleFormat::Manifest manifest = BundleFormat::UnpackManifest(
        BundleFormat::PackManifest({{"a", "../../../../../../../../../../.."}, {"b", digest}}));
    EXPECT_EQ(manifest, (BundleFormat::Manifest{{"b", digest}}));
}

TEST_F(BundleCacheTest, TrimmingDropsWhatWasUsedLongestAgo) {
    const std::string first = Store({{"art/a", std::string(1000, 'a')}});
    const std::string second = Store({{"art/b", std::string(1000, 'b')}});
    cache.Find(first);
    cache.Trim(1500);
    EXPECT_TRUE(cache.Find(first));
    EXPECT_FALSE(cache.Find(second));
}

}  // namespace
