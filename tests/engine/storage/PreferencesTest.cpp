/*
 * Checks that preferences survive a restart, reach the disk by themselves and cope with files that
 * cannot be read or written. Replacing the World plays the restart, so a value that is still there
 * afterwards has come through the file in the temporary folder.
 */
#include "engine/storage/Preferences.h"

#include <gmock/gmock.h>

#include "engine/app/Frame.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/scene/World.h"
#include "engine/storage/UserFolder.h"
#include "support/LogCapture.h"

namespace {

class PreferencesTest : public testing::Test {
protected:
    void Restart() { world.emplace(); }

    const TemporaryFolder folder;
    const std::filesystem::path file = folder / "preferences.json";
    const Hold opened = UserFolder::Open(folder.GetPath());
    // Declared last, so that it is destroyed first, while the user folder is still open and the
    // temporary folder exists.
    std::optional<World> world{std::in_place};
};

TEST_F(PreferencesTest, KeepValueAndKindAcrossARestart) {
    const std::string text = "\"Ünï\"\n\xff";
    Preferences::SetString("text", text);
    Preferences::SetInt("count", -3);
    Preferences::SetFloat("whole", 1);
    Preferences::SetFloat("volume", 0.3f);
    Preferences::SetInt("gone", 1);
    Preferences::DeleteKey("gone");
    Restart();

    EXPECT_EQ(Preferences::GetString("text"), text);
    EXPECT_EQ(Preferences::GetInt("count"), -3);
    EXPECT_EQ(Preferences::GetFloat("whole"), 1);
    EXPECT_EQ(Preferences::GetFloat("volume"), 0.3f);
    // A whole float stays a float, so asking for an int gives the fallback.
    EXPECT_EQ(Preferences::GetInt("whole", 7), 7);
    EXPECT_FALSE(Preferences::HasKey("gone"));

    Preferences::DeleteAll();
    Restart();
    EXPECT_FALSE(Preferences::HasKey("count"));
}

TEST_F(PreferencesTest, ReachTheDiskSoonWithoutBeingSaved) {
    for (const int value : {41, 42}) {
        Preferences::SetInt("count", value);
        EXPECT_THAT(ReadWholeFile(file).value_or(""), testing::Not(testing::HasSubstr(std::to_string(value))));
        // Lets more than one second pass, after which the change is on disk without Save; the
        // second round shows the same for a later change.
        RunFrame(1.1, nullptr);
        EXPECT_THAT(ReadWholeFile(file).value_or(""), testing::HasSubstr(std::to_string(value)));
    }
}

TEST_F(PreferencesTest, ADamagedFileIsSetAside) {
    ASSERT_TRUE(WriteFileAtomically(file, "{\"count\": 4"));
    const LogCapture log;
    EXPECT_EQ(Preferences::GetInt("count", 7), 7);
    EXPECT_EQ(log.warnings.size(), 1u);
    EXPECT_EQ(ReadWholeFile(folder / "preferences.json.damaged"), "{\"count\": 4");
}

TEST_F(PreferencesTest, AFailedSaveIsToldLeavesNoDraftAndCanBeRepeated) {
    Preferences::SetInt("count", 1);
    // A folder in the file's place makes the save fail. Once it is removed, an empty parent proves
    // that no draft was left, and the value can still be saved.
    std::filesystem::create_directory(file);
    EXPECT_FALSE(Preferences::Save());
    std::filesystem::remove(file);
    EXPECT_TRUE(std::filesystem::is_empty(folder.GetPath()));
    EXPECT_TRUE(Preferences::Save());
    EXPECT_TRUE(ReadWholeFile(file));
}

}  // namespace
