/*
 * Sends links to a socket in a profile folder and reads them back, with the sender and the
 * receiver in one process. Sending reports whether a program took the link, and receiving returns
 * at once when there is none.
 */
#include "engine/app/LinkSocket.h"

#include <gmock/gmock.h>

#include "engine/files/TemporaryFolder.h"
#include "support/LogCapture.h"

namespace fs = std::filesystem;
using testing::Optional;

namespace {

TEST(LinkSocketTest, ALinkReachesOnlyAProgramThatListens) {
    const TemporaryFolder profile;
    EXPECT_FALSE(LinkSocket::Send(profile.GetPath(), "early"));
    {
        LinkSocket running(profile.GetPath());
        // The link sent before the socket existed was not kept for it.
        EXPECT_EQ(running.Receive(), std::nullopt);
        EXPECT_TRUE(LinkSocket::Send(profile.GetPath(), "grindle://dat.action.store"));
        EXPECT_TRUE(LinkSocket::Send(profile.GetPath(), "second"));
        // A link of one mebibyte is refused as a whole: after the two short ones nothing more
        // arrives, not even a part of it.
        EXPECT_FALSE(LinkSocket::Send(profile.GetPath(), std::string(1 << 20, 'x')));
        EXPECT_THAT(running.Receive(), Optional(std::string("grindle://dat.action.store")));
        EXPECT_THAT(running.Receive(), Optional(std::string("second")));
        EXPECT_EQ(running.Receive(), std::nullopt);
    }
    EXPECT_FALSE(LinkSocket::Send(profile.GetPath(), "late"));
}

TEST(LinkSocketTest, TheNextProgramReplacesWhatAnEarlierOneHasLeftAndOnlyTheUserReachesIt) {
    const TemporaryFolder profile;
    { const LinkSocket killed(profile.GetPath()); }
    // Makes sure that a file is really left behind, or the next socket would have nothing to
    // replace.
    ASSERT_FALSE(fs::is_empty(profile.GetPath()));

    LinkSocket next(profile.GetPath());
    EXPECT_TRUE(LinkSocket::Send(profile.GetPath(), "link"));
    EXPECT_THAT(next.Receive(), Optional(std::string("link")));
    const fs::path file = *fs::directory_iterator(profile.GetPath());
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST(LinkSocketTest, AFolderWithATooLongPathOnlyDoesWithout) {
    const TemporaryFolder profile;
    // A folder name may have 150 characters, but the path of a Unix socket has room for only about
    // a hundred bytes.
    const fs::path folder = profile / std::string(150, 'a');
    fs::create_directory(folder);
    const LogCapture log;
    LinkSocket running(folder);
    EXPECT_FALSE(LinkSocket::Send(folder, "link"));
    EXPECT_EQ(running.Receive(), std::nullopt);
    // One warning in all, and both calls still answer as if nobody were there.
    EXPECT_EQ(log.warnings.size(), 1u);
}

}  // namespace
