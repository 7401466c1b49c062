#pragma once

#include <filesystem>
#include <functional>

#include "core/QelSingleton.h"
#include "devtools/editor/rules/CheckedLevel.h"
#include "devtools/editor/rules/EditHistory.h"
#include "devtools/editor/rules/EditedLevel.h"
#include "engine/base/Event.h"

class CommandLine;
enum class LevelPhase;

/// The level editor's work: the level that is being edited with its past, its file and its test play. It lives from
/// `Enter` to `Exit`, also while the level is being played. What the designer sees of it is the screen
/// "level_editor". docs/level-editor.md tells how to use it.
class PZLevelEditor : public QelSingleton<PZLevelEditor> {
public:
    /// The level, its file or its past has changed.
    Event<> changed;
    /// The place of the screen's page among its pages, which is the same after a test.
    size_t page = 0;

    /// Adds the option `--edit LEVEL`, after which the start-up leads here.
    static void AddOption(CommandLine& commandLine);
    /// Enters the editor if the command line has asked for it, once. Returns whether it has.
    static bool StartIfChosen();
    /// Leaves the present scene for the editor's. "12-ducks" answers to "ducks" and "12" too, and "new" stands for a
    /// new level. Throws, listing all levels, for a name that none answers to.
    static void Enter(std::string_view levelName);

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnSceneLoaded() override;

    // The level.

    const BoardContent& GetContent() const;
    const EditedLevel& GetLevel() const { return level; }
    const CheckedLevel& GetCheckedLevel() const { return checked; }
    /// Changes the level for all to see, and answers whether `change` did anything. A level that the game could not
    /// read any more is refused.
    bool Change(const std::function<bool(EditedLevel&)>& change);
    /// Makes all changes since the last call one step to undo, and keeps them in case the program dies.
    void EndStroke();
    bool CanUndo() const { return history.CanUndo(); }
    bool CanRedo() const { return history.CanRedo(); }
    void Undo();
    void Redo();

    // Its file.

    /// The levels are read and written in "levels/" below it. It is the demo's, unless a play works on a copy.
    void SetContentFolder(std::filesystem::path folder) { contentFolder = std::move(folder); }
    /// The file's name without ".json"; empty for a level that has never been saved.
    const std::string& GetName() const { return name; }
    bool IsModified() const { return history.GetText() != savedText; }
    std::vector<std::string> ListLevels() const;
    /// An empty name stands for a new level. Unsaved changes are kept as its draft, and come back.
    void Open(const std::string& levelName);
    /// These two ask first if unsaved changes would be lost.
    void NewLevel();
    void LoadLevel(const std::string& levelName);
    /// Asks a new level for its name.
    void SaveLevel();
    void SaveLevelAs();

    // Test play.

    static bool Testing();
    /// Shows the first goal that cannot be met, if asked to.
    bool ValidateGoals(bool showErrors) const;
    void TestLevel();
    void RestartTest();
    void StopTest();

    /// Asks first if unsaved changes would be lost, and goes to the front end.
    void Exit();

private:
    std::filesystem::path GetPath(std::string_view levelName) const;
    /// Where the unsaved changes are kept.
    std::filesystem::path GetDraftPath() const;
    void KeepDraft() const;
    void FindDraft();
    void RestoreDraft(const std::string& draft);
    void Show(const std::string& text);
    /// Calls `go` at once, or once the designer has given his changes up.
    void AskToDropChanges(const std::string& question, std::function<void()> go);
    void DoSave(const std::string& levelName);
    void OnTestEnded(LevelPhase phase);

    std::filesystem::path contentFolder;
    /// Opened once the editor's scene is there, which can tell of a draft.
    std::optional<std::string> enteredLevel;
    std::string name;
    std::string savedText;
    EditedLevel level;
    CheckedLevel checked;
    EditHistory history;
    /// Lies over the battle and leads back.
    Ref<SceneObject> testBar;
};
