/*
 * Checks how content folders become bundles: the test writes four small files, then reads each
 * family back through its manifest and compares names and contents.
 */
#include <gmock/gmock.h>

#include "core/codecs/Md5.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "resources/bundles/protocol/BundleFormat.h"
#include "server/content/Files.h"

namespace {

using Bundles = std::map<std::string, BundleFormat::AssetFiles>;

/// Fetches every bundle that a family's manifest lists, as a client would.
Bundles FetchFamily(Files& files, const std::string& family) {
    const std::string folder = "bundles/" + family + "/1/Android/";
    Bundles bundles;
    for (const auto& [name, digest] : BundleFormat::UnpackManifest(files.Find(folder + "Android")->bytes)) {
        const std::string& bytes = files.Find(folder + name)->bytes;
        // The digest covers the packed bundle as it is sent, not the files inside it.
        EXPECT_EQ(Md5Sum(bytes), digest) << name;
        bundles[name] = BundleFormat::Unpack(bytes);
    }
    return bundles;
}

TEST(BundlesTest, LooseFilesAndPackageFoldersBecomeBundles) {
    const TemporaryFolder content;
    for (const char* file : {"loose/art/UI/Belt.svg", "loose/art/UI/low_Belt.svg", "odb/map/Harbour/art/a.svg",
                             "odb/map/Harbour/templates/b.json"})
        ASSERT_TRUE(WriteFileAtomically(content / "bundles" / file, "x"));
    Files files(content.GetPath());

    // The plain drawing goes into both bundles, the one with the low_ prefix only into belt.low.
    // Bundle names are lower-cased, while the asset paths inside keep their case.
    EXPECT_EQ(FetchFamily(files, "odl"),
              (Bundles{{"ondemandloose/ui/belt.high", {{"art/UI/Belt.svg", "x"}}},
                       {"ondemandloose/ui/belt.low", {{"art/UI/Belt.svg", "x"}, {"art/UI/low_Belt.svg", "x"}}}}));
    EXPECT_EQ(FetchFamily(files, "odb"),
              (Bundles{{"odb/map/harbour", {{"art/a.svg", "x"}, {"templates/b.json", "x"}}}}));
    // An unknown bundle gives null, not an empty file.
    EXPECT_EQ(files.Find("bundles/odb/1/Android/odb/map/nowhere"), nullptr);
}

}  // namespace
