#include "devtools/editor/PZLevelEditor.h"

#include <fstream>

#include "core/json/FieldReaders.h"
#include "engine/files/ReadFile.h"
#include "engine/files/TemporaryFolder.h"
#include "support/ProfileTest.h"

namespace fs = std::filesystem;

namespace {

/// Edits copies of the game's levels.
class PZLevelEditorTest : public ProfileTest {
protected:
    PZLevelEditorTest() {
        fs::create_directories(folder.GetPath() / "levels");
        fs::copy_file(ContentFolder::Demo().GetRoot() / "levels/10-crates.json", file);
        Build(R"({"use": "ui/services"})");
        Open();
    }

    void Open() {
        editor = PZLevelEditor::Instance();
        editor->SetContentFolder(folder.GetPath());
        editor->Open("10-crates");
    }
    void SetMoves(int moves) {
        editor->Change([&](EditedLevel& level) {
            level.common["maxMoves"] = moves;
            return true;
        });
        editor->EndStroke();
    }
    int GetMoves() const { return editor->GetCheckedLevel().def->maxMoves; }

    TemporaryFolder folder;
    fs::path file = folder.GetPath() / "levels/10-crates.json";
    Ref<PZLevelEditor> editor;
};

TEST_F(PZLevelEditorTest, UnsavedChangesSurviveTheProgram) {
    const int savedMoves = GetMoves();
    SetMoves(77);
    Destroy(editor->GetObject());
    RunFrames();

    Open();
    EXPECT_EQ(GetMoves(), 77);
    EXPECT_TRUE(editor->IsModified());
    editor->Undo();
    EXPECT_EQ(GetMoves(), savedMoves);
    EXPECT_FALSE(editor->IsModified());

    Destroy(editor->GetObject());
    RunFrames();
    Open();
    EXPECT_FALSE(editor->CanUndo());
}

TEST_F(PZLevelEditorTest, SomebodyElsesChangesAreNotOverwrittenUnasked) {
    SetMoves(77);
    std::ofstream(file) << "{}";
    editor->SaveLevel();
    Play("tap text:No");
    EXPECT_EQ(ReadWholeFile(file), "{}");
    EXPECT_TRUE(editor->IsModified());
    editor->SaveLevel();
    Play("tap text:Yes");
    EXPECT_EQ(ReadWholeFile(file), editor->GetLevel().Write());
    EXPECT_FALSE(editor->IsModified());
}

TEST_F(PZLevelEditorTest, UnsavedChangesToAnOlderFileComeBackOnlyOnRequest) {
    SetMoves(77);
    Destroy(editor->GetObject());
    RunFrames();
    fs::last_write_time(file, fs::file_time_type::clock::now() + std::chrono::hours(1));
    Open();
    EXPECT_NE(GetMoves(), 77);
    Play("tap text:Yes");
    EXPECT_EQ(GetMoves(), 77);
}

TEST_F(PZLevelEditorTest, AFailedSaveIsToldAndLosesNothing) {
    SetMoves(77);
    fs::remove_all(folder.GetPath());
    std::ofstream(folder.GetPath()) << "in the way";
    editor->SaveLevel();
    EXPECT_TRUE(editor->IsModified());
    Play("expect exists text:OK");
}

TEST_F(PZLevelEditorTest, ALevelThatTheGameCannotReadStaysClosed) {
    std::ofstream(folder.GetPath() / "levels/11-broken.json") << R"({"gridWidth": "wide"})";
    SetMoves(77);
    editor->Open("11-broken");
    EXPECT_EQ(editor->GetName(), "10-crates");
    EXPECT_EQ(GetMoves(), 77);
}

}  // namespace
