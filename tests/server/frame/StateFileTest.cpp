/*
 * Checks how Mend chooses between the state file, its copy and a fresh start. The tests write real
 * databases into a temporary folder, overwrite or remove them, and then compare the condition that
 * Mend reports with the owners that can still be read.
 */
#include "server/frame/StateFile.h"

#include <gtest/gtest.h>

#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "server/frame/Database.h"

namespace {

using Condition = StateFile::Condition;

class StateFileTest : public testing::Test {
protected:
    /// Writes a state, which the copy then holds if it is made.
    void Write(const char* owner, bool isCopied) {
        // The database is closed when this returns, so the tests damage and mend a file that Write
        // no longer holds open.
        Database db(file.GetPath());
        db.Run("REPLACE INTO states VALUES ('purse', ?, '{}')", {owner});
        if (isCopied) file.Copy(db);
    }
    std::vector<std::string> ReadOwners() {
        std::vector<std::string> owners;
        for (const Database::Row& row : Database(file.GetPath()).Run("SELECT owner FROM states"))
            owners.push_back(row[0]);
        return owners;
    }

    // Must stay above `file`, which is given this folder's path when it is made.
    TemporaryFolder folder;
    StateFile file{folder.GetPath()};
};

TEST_F(StateFileTest, TheCopyTakesTheFilesPlaceOnlyWhenThatIsDamaged) {
    Write("1001", true);
    Write("1002", false);
    EXPECT_EQ(file.Mend(), Condition::Sound);
    EXPECT_EQ(ReadOwners().size(), 2u);

    // An empty file counts as damaged just like one full of rubbish. The second round also shows
    // that the copy outlives its first use. Owner 1002 was written after the copy was made and is
    // lost.
    for (const std::string& damage : {std::string(), std::string(5000, 'x')}) {
        ASSERT_TRUE(WriteFileAtomically(file.GetPath(), damage));
        EXPECT_EQ(file.Mend(), Condition::Restored);
        EXPECT_EQ(ReadOwners(), std::vector<std::string>{"1001"});
    }
}

TEST_F(StateFileTest, WithoutASoundCopyADamagedFileIsSetAsideAndAMissingOneIsANewWorld) {
    EXPECT_EQ(file.Mend(), Condition::Sound);
    const std::string damage(5000, 'x');
    ASSERT_TRUE(WriteFileAtomically(file.GetPath(), damage));
    EXPECT_EQ(file.Mend(), Condition::Lost);
    EXPECT_TRUE(exists(folder / "state.sqlite.damaged"));

    ASSERT_TRUE(WriteFileAtomically(file.GetPath(), damage));
    ASSERT_TRUE(WriteFileAtomically(folder / "state.copy.sqlite", damage));
    EXPECT_EQ(file.Mend(), Condition::Lost);

    // A sound copy exists here, yet it is not used: only a damaged file is restored, while a
    // removed one means starting anew.
    Write("1001", true);
    std::filesystem::remove(file.GetPath());
    EXPECT_EQ(file.Mend(), Condition::Sound);
    EXPECT_TRUE(ReadOwners().empty());
}

// Otherwise the next start would take the missing file for the wish for a new world.
TEST_F(StateFileTest, AFileStaysUntilItsCopyIsReadyToReplaceIt) {
    ASSERT_TRUE(WriteFileAtomically(file.GetPath(), std::string(5000, 'x')));
    // A folder under the copy's name makes the mending fail midway, and the damaged file must
    // still be in its place afterwards.
    std::filesystem::create_directory(folder / "state.copy.sqlite");
    EXPECT_THROW(file.Mend(), std::filesystem::filesystem_error);
    EXPECT_TRUE(exists(file.GetPath()));
}

}  // namespace
