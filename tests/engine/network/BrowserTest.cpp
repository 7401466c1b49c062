#include "engine/network/Browser.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "support/Eventually.h"

namespace {

/// Puts an opener that only writes down its arguments in the place of the system's.
class BrowserTest : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(WriteFileAtomically(folder / "xdg-open", "#!/bin/sh\necho \"$# $1\" > \"$0.seen\"\n"));
        std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
        setenv("PATH", folder.GetPath().c_str(), true);
    }
    void TearDown() override { setenv("PATH", searchPath.c_str(), true); }

    const TemporaryFolder folder;
    const std::string searchPath = getenv("PATH");
};

TEST_F(BrowserTest, HandsTheAddressOverUntouched) {
    const std::string url = "https://example.org/?a=$(id)&b=1;c";
    ASSERT_TRUE(OpenInBrowser(url));
    std::string seen;
    EXPECT_TRUE(Eventually([&] { return std::getline(std::ifstream(folder / "xdg-open.seen"), seen).good(); }));
    EXPECT_EQ(seen, "1 " + url);
}

TEST_F(BrowserTest, StartsNothingWhileItIsKeptClosed) {
    std::filesystem::remove(folder / "xdg-open");
    {
        const Hold closed = KeepBrowserClosed();
        EXPECT_TRUE(OpenInBrowser("https://example.org/"));
    }
    EXPECT_FALSE(OpenInBrowser("https://example.org/"));
}

TEST_F(BrowserTest, OpensOnlyWebPages) {
    for (const char* url :
         {"file:///etc/passwd", "javascript:alert(1)", "--help", "/bin/sh", "ftp://example.org", ""}) {
        EXPECT_FALSE(OpenInBrowser(url)) << url;
    }
}

}  // namespace
