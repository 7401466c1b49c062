#include "engine/storage/UserFolder.h"

#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/storage/AssetRead.h"
#include "support/Eventually.h"
#include "support/SceneTest.h"

namespace {

using UserFolderTest = SceneTest;

TEST_F(UserFolderTest, ItsFilesComeBeforeThePrograms) {
    ASSERT_NE(Assets::ReadText("sounds/ui/knock.json"), "mine");
    ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("sounds/ui/knock.json"), "mine"));
    EXPECT_EQ(Assets::ReadText("sounds/ui/knock.json"), "mine");
    EXPECT_THAT(Assets::List("sounds/ui", ".json"), testing::Contains("sounds/ui/knock.json").Times(1));
}

TEST_F(UserFolderTest, NoPathLeadsOut) {
    using namespace std::string_literals;
    for (const std::string& path :
         {"../CMakeLists.txt"s, "sounds/../../CMakeLists.txt"s, "/etc/passwd"s, "sounds/instruments.json\0.svg"s}) {
        EXPECT_FALSE(Assets::Find(path)) << path;
        EXPECT_ANY_THROW(UserFolder::Locate(path)) << path;
    }
    EXPECT_ANY_THROW(UserFolder::GetPathOfProfile("../other"));
}

TEST_F(UserFolderTest, AReadEndsInALaterFrameEvenForAMissingFile) {
    ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("note.txt"), "hello"));
    const AssetRead present("note.txt");
    const AssetRead missing("nothing.txt");
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_FALSE(present.IsDone() || missing.IsDone());

    RunFrames();
    ASSERT_TRUE(Eventually([&] { return present.IsDone() && missing.IsDone(); }));
    EXPECT_EQ(present.GetBytes(), "hello");
    EXPECT_EQ(missing.GetBytes(), std::nullopt);
}

}  // namespace
