/*
 * Checks how files in the user folder relate to the program's assets, who may open the folder, and
 * that paths cannot lead out of it. The tests write real files and links there and then ask
 * Assets, UserFolder or Preferences about them.
 */
#include "engine/storage/UserFolder.h"

#include <fcntl.h>
#include <sys/file.h>

#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/storage/Preferences.h"
#include "support/SceneTest.h"

namespace {

using UserFolderTest = SceneTest;

TEST_F(UserFolderTest, ItsFilesHideNoneOfThePrograms) {
    ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("sounds/ui/knock.json"), "damaged"));
    EXPECT_NE(Assets::ReadText("sounds/ui/knock.json"), "damaged");
}

TEST_F(UserFolderTest, ARootThatIsAddedComesBeforeTheProgramsFiles) {
    const Hold root = Assets::AddRoot(UserFolder::GetPath());
    ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("sounds/ui/knock.json"), "mine"));
    EXPECT_EQ(Assets::ReadText("sounds/ui/knock.json"), "mine");
    // The file exists in both roots but is listed once.
    EXPECT_THAT(Assets::List("sounds/ui", ".json"), testing::Contains("sounds/ui/knock.json").Times(1));
}

TEST_F(UserFolderTest, OnlyOneProgramOpensItAndClearsAwayDrafts) {
    const TemporaryFolder profile;
    const std::filesystem::path draft = profile.GetPath() / "cache/save.json.draft-a1B2c3";
    ASSERT_TRUE(WriteFileAtomically(draft, "half") && WriteFileAtomically(draft.parent_path() / "save.json", "whole"));

    // A second descriptor of the folder has a lock of its own, which conflicts even within one
    // process and so stands for another program.
    const int otherProgram = open(profile.GetPath().c_str(), O_RDONLY);
    flock(otherProgram, LOCK_EX);
    EXPECT_THAT([&] { return UserFolder::Open(profile.GetPath()); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("already running")));
    // The refused opening must leave drafts alone, as the running program may still be writing
    // them.
    EXPECT_TRUE(exists(draft));
    close(otherProgram);

    const Hold folder = UserFolder::Open(profile.GetPath());
    EXPECT_FALSE(exists(draft));
    EXPECT_TRUE(exists(UserFolder::Locate("cache/save.json")));
}

TEST_F(UserFolderTest, PreferencesThatCannotBeReadAreNotOverwritten) {
    // Permissions do not stop the administrator, but a link that leads to itself does.
    const std::filesystem::path file = UserFolder::Locate("preferences.json");
    std::filesystem::create_symlink(file, file);
    Preferences::SetInt("volume", 3);
    EXPECT_FALSE(Preferences::Save());
    // Replacing the link would lose whatever could not be read behind it, so Save has to refuse.
    EXPECT_TRUE(is_symlink(file));
}

TEST_F(UserFolderTest, NoPathLeadsOut) {
    using namespace std::string_literals;
    // The suffix s keeps what follows the null character, at which the system's file calls would
    // stop and see just the .json path.
    for (const std::string& path :
         {"../CMakeLists.txt"s, "sounds/../../CMakeLists.txt"s, "/etc/passwd"s, "sounds/instruments.json\0.svg"s}) {
        EXPECT_FALSE(Assets::Find(path)) << path;
        EXPECT_ANY_THROW(UserFolder::Locate(path)) << path;
    }
    EXPECT_ANY_THROW(UserFolder::GetPathOfProfile("../other"));
}

}  // namespace
