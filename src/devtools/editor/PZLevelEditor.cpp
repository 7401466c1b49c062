/*
 * Opens a level as text, applies edits to it, keeps unsaved work in a draft, saves it and plays it
 * as a test. Show turns text into `checked` and `level`, the history holds the text of each step,
 * and `savedText` is the file as last opened or saved. A stroke is one or more calls of Change and
 * then EndStroke, which makes the undo step and the draft. Enter just notes the level and loads
 * the scene, and OnSceneLoaded opens it. The editor stays through a test's battle scene, so its
 * level is still there afterwards, and destroys itself in other scenes.
 */
#include "devtools/editor/PZLevelEditor.h"

#include <fmt/ranges.h>

#include <cstring>

#include "battle/board/tables/LevelData.h"
#include "battle/level/LevelBoards.h"
#include "battle/level/PracticeBoard.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/rules/BuyMoveBonusEntry.h"
#include "battle/level/rules/TurnCycle.h"
#include "core/json/FieldReaders.h"
#include "core/tables/ContentFolder.h"
#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "devtools/screens/TempPopup.h"
#include "engine/app/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/robot/Robot.h"
#include "engine/storage/UserFolder.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "frontend/loading/SlideShowController.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(PZLevelEditor);

namespace fs = std::filesystem;

namespace {

using Scene = SceneFlowManager::Scene;

// Both the word that asks for a new level and the name of the draft of a level without a file.
constexpr std::string_view newLevelName = "new";
constexpr int movesToContinue = 5;

// Keeps the word after --edit until StartIfChosen takes it. Empty means that nobody asked for the
// editor.
std::string askedLevel;

/// That of "12-ducks" is 12. A name without a number has 0.
int ReadNumber(std::string_view levelFile) {
    // Without a dash, find gives npos and substr keeps the whole name, so "12" is 12 too.
    return QZUtils::TryParseInvariant<int>(levelFile.substr(0, levelFile.find('-'))).value_or(0);
}

std::vector<std::string> ListLevelFiles(const fs::path& contentFolder) {
    std::vector<std::string> names;
    std::error_code absent;
    // Thanks to the error code, a missing folder gives an empty list and not an exception.
    for (const fs::path& file : fs::directory_iterator(contentFolder / "levels", absent)) {
        if (file.extension() == ".json") names.push_back(file.stem());
    }
    // Level 100 comes after 99, not after 10.
    std::ranges::sort(names, [](const auto& a, const auto& b) { return strverscmp(a.c_str(), b.c_str()) < 0; });
    return names;
}

/// Empty for a new level.
std::string FindLevelFile(const std::vector<std::string>& levels, std::string_view asked) {
    if (asked == newLevelName) return "";
    for (const std::string& file : levels) {
        const size_t dash = file.find('-');
        // "12-ducks", "ducks" and "12" all find 12-ducks, and the first match in the list wins. In
        // a name without a dash, npos + 1 is 0, so the second test compares the whole name. The
        // number has no leading zeros here: 02-ducks is asked for as "2".
        if (asked == file || asked == file.substr(dash + 1) || asked == std::to_string(ReadNumber(file))) return file;
    }
    Throw("There is no level \"{}\". The levels are:\n  {}", asked, fmt::join(levels, "\n  "));
}

/// "51-dust-storm" for the first free number and "Dust storm!".
std::string MakeFileName(const std::vector<std::string>& taken, std::string_view title) {
    int number = 0;
    for (const std::string& other : taken) number = std::max(number, ReadNumber(other));
    // One more than the highest number, so gaps stay open: after 1, 2 and 5 comes 06.
    std::string name = fmt::format("{:02}", number + 1);
    bool isNewWord = true;
    for (const char letter : ToLower(title)) {
        const bool isPlain = (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9');
        // The dash is written only with the first plain character of a word. In "Dust storm!" the
        // space just sets the flag, "s" then adds "-s", and the "!" leaves no dash at the end.
        if (isPlain) name += isNewWord ? std::string{'-', letter} : std::string{letter};
        isNewWord = !isPlain;
    }
    return name;
}

/// The row of the level's file. A level that the game does not have yet takes the scores of the first one.
const LevelData& FindLevelRow(std::string_view levelName) {
    const auto& rows = LevelDataManager::Instance().GetDatabase();
    const auto found =
        std::ranges::find_if(rows, [&](const LevelData* row) { return fs::path(row->LevelFile).stem() == levelName; });
    // Needs a table with at least one row. The reference leads to the table's own row, whose
    // address TestLevel passes on.
    return found == rows.end() ? *rows.front() : **found;
}

void ShowNotice(std::string text) {
    if (const Ref<ToastController> toasts = ToastController::Instance()) toasts->ShowSimpleText(std::move(text));
}

/// A play edits copies, which go with its world.
void EditCopy(Robot& robot, ScriptLine& line) {
    const std::string levelName = line.TakeWord("the level");
    const fs::path copies = UserFolder::GetPath() / "edited-content";
    // The copy below makes the "levels" folder itself, but not the folders above it.
    fs::create_directories(copies);
    fs::copy(ContentFolder::Demo().GetRoot() / "levels", copies / "levels",
             fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    // This has to come before Enter, which looks the level up in the editor's content folder.
    PZLevelEditor::Instance()->SetContentFolder(copies);
    PZLevelEditor::Enter(levelName);
    robot.RunFrame();
}
ROBOT_COMMAND("edit", EditCopy);

}  // namespace

void PZLevelEditor::AddOption(CommandLine& commandLine) {
    commandLine.Add("--edit", "LEVEL", "open this board of content/levels/ in the level editor; \"new\" makes one",
                    [](std::string_view levelName) {
                        // Called only for its exception, so that a misspelt level is reported
                        // while the command line is read. Enter looks the word up again later.
                        FindLevelFile(ListLevelFiles(ContentFolder::Demo().GetRoot()), levelName);
                        askedLevel = levelName;
                    });
}

bool PZLevelEditor::StartIfChosen() {
    if (askedLevel.empty()) return false;
    // The exchange empties the word, so a second call returns false.
    Enter(std::exchange(askedLevel, {}));
    return true;
}

void PZLevelEditor::Enter(std::string_view levelName) {
    const Ref<PZLevelEditor> editor = Instance();
    // A new level is noted as an empty string, which differs from no value: without a value,
    // OnSceneLoaded opens nothing. An unknown name throws here, before any scene is loaded.
    editor->enteredLevel = FindLevelFile(editor->ListLevels(), levelName);
    SceneFlowManager::Instance()->LoadScene(Scene::LevelEditor, true, false);
}

void PZLevelEditor::Describe(Fields& f) {
    QelSingleton::Describe(f);
    ACTIONS(f, StopTest);
}

void PZLevelEditor::OnCreate() {
    QelSingleton::OnCreate();
    contentFolder = ContentFolder::Demo().GetRoot();
}

void PZLevelEditor::OnSceneLoaded() {
    const Scene scene = SceneFlowManager::GetCurrentScene();
    if (scene == Scene::LevelEditor) {
        PracticeBoard::End();
        if (testBar) Destroy(*testBar);
        SlideShowController::Stop();
        // Coming back from a test there is no entered level, so the level, its history and its
        // unsaved edits stay as they were.
        if (enteredLevel) Open(*std::exchange(enteredLevel, {}));
        UIManager::Instance()->QueuePush("level_editor");
    } else if (Testing() && scene == Scene::Battle) {
        // A replay loads the battle scene again, and the bar from the first time is kept.
        if (!testBar) testBar = Instantiate("devtools/test-bar", GetObject());
    } else {
        if (Testing()) PracticeBoard::End();
        Destroy(GetObject());
    }
}

const BoardContent& PZLevelEditor::GetContent() const {
    return LevelBoards::GetContent();
}

void PZLevelEditor::Show(const std::string& text) {
    // The checked reading comes first: if it throws, `level` and `checked` both keep their old
    // values. The history is left to the callers.
    checked = CheckedLevel::Read(text, GetContent());
    level = EditedLevel::Read(text);
    changed.Raise();
}

// The change works on a copy, which is then written as text and read back, so `level` takes it
// only if Show accepts it. False means that the change declined or that the text was refused. No
// undo step is made here, so that a stroke of many changes can be undone at once.
bool PZLevelEditor::Change(const std::function<bool(EditedLevel&)>& change) {
    EditedLevel next = level;
    if (!change(next)) return false;
    try {
        Show(next.Write());
        return true;
    } catch (const std::exception& error) {
        ShowNotice(error.what());
        return false;
    }
}

void PZLevelEditor::EndStroke() {
    // Must come before KeepDraft, which writes the history's text and not `level`.
    history.Record(level.Write());
    KeepDraft();
    changed.Raise();
}

void PZLevelEditor::Undo() {
    // The history moves first, and GetText then gives the text of the step it has reached.
    history.Undo();
    Show(history.GetText());
    KeepDraft();
}

void PZLevelEditor::Redo() {
    history.Redo();
    Show(history.GetText());
    KeepDraft();
}

fs::path PZLevelEditor::GetPath(std::string_view levelName) const {
    return contentFolder / "levels" / fmt::format("{}.json", levelName);
}

fs::path PZLevelEditor::GetDraftPath() const {
    // The path follows `name`, so whoever changes `name` has to deal with the old draft before
    // that and look for the new one after it.
    return UserFolder::Locate(fmt::format("edited-levels/{}.json", name.empty() ? newLevelName : name));
}

void PZLevelEditor::KeepDraft() const {
    std::error_code absent;
    if (!IsModified()) {
        // Once nothing differs from the saved level, for instance after an undo, the draft goes.
        // That there was none is no error.
        fs::remove(GetDraftPath(), absent);
    } else if (!WriteFileAtomically(GetDraftPath(), history.GetText())) {
        ShowNotice("Your changes cannot be kept safe. Is the disk full?");
    }
}

std::vector<std::string> PZLevelEditor::ListLevels() const {
    return ListLevelFiles(contentFolder);
}

void PZLevelEditor::Open(const std::string& levelName) {
    try {
        const std::optional<std::string> file = levelName.empty() ? std::nullopt : ReadWholeFile(GetPath(levelName));
        if (!file && !levelName.empty()) Throw("{} cannot be opened", GetPath(levelName).string());
        const std::string text = file ? *file : EditedLevel::MakeNew().Write();
        // Show checks the text against this content, so it is read first.
        LevelBoards::ReadContent();
        Show(text);
        // These fields change only after Show has accepted the text. After a failure they still
        // belong to the level that was open before.
        name = levelName;
        savedText = text;
        history = EditHistory(text);
    } catch (const std::exception& error) {
        TempPopup::Instance()->ShowPopup(fmt::format("The level cannot be read.\n{}", error.what()), {"OK"});
        // With a level already shown, the editor stays on it. Otherwise, as at the first opening,
        // it falls back to a new one.
        if (checked.def) return;
        return Open("");
    }
    changed.Raise();
    FindDraft();
}

void PZLevelEditor::FindDraft() {
    const std::optional<std::string> draft = ReadWholeFile(GetDraftPath());
    if (!draft || *draft == savedText) return;
    std::error_code absent;
    const bool isOutdated = fs::last_write_time(GetDraftPath(), absent) < fs::last_write_time(GetPath(name), absent);
    // A draft at least as recent as the file comes back without a question, and so does that of a
    // new level, which has no file to compare with.
    if (name.empty() || !isOutdated) return RestoreDraft(*draft);
    // "No" runs KeepDraft, which goes by the history of the opened level and not by the draft that
    // was read.
    TempPopup::Instance()->ShowPopup(
        "The level has been changed by somebody else since your unsaved changes. Do you want yours back?",
        {"Yes", "No"}, {this, [this, draft](int answer) { answer == 0 ? RestoreDraft(*draft) : KeepDraft(); }});
}

// The step back leads to the saved level.
void PZLevelEditor::RestoreDraft(const std::string& draft) {
    try {
        Show(draft);
        // Recorded on top of the text from Open, and only after Show could read it. A draft that
        // cannot be read leaves the opened level in place.
        history.Record(draft);
        ShowNotice("Your unsaved changes are back");
    } catch (const std::exception& error) {
        Log::Warning("The draft of {} cannot be read: {}", name, error.what());
    }
    changed.Raise();
}

void PZLevelEditor::AskToDropChanges(const std::string& question, std::function<void()> go) {
    if (!IsModified()) return go();
    TempPopup::Instance()->ShowPopup(question, {"Yes", "No"}, {this, [this, go = std::move(go)](int answer) {
                                                                   if (answer != 0) return;
                                                                   // The history goes back to the saved text first, so
                                                                   // KeepDraft cannot write the dropped edits again.
                                                                   // `go` runs last, since it may open another level or
                                                                   // leave the scene.
                                                                   history = EditHistory(savedText);
                                                                   KeepDraft();
                                                                   go();
                                                               }});
}

void PZLevelEditor::NewLevel() {
    AskToDropChanges("Do you want to create a new level? All changes will be lost.", [this] { Open(""); });
}

void PZLevelEditor::LoadLevel(const std::string& levelName) {
    AskToDropChanges("Do you want to load a level? All changes will be lost.", [this, levelName] { Open(levelName); });
}

void PZLevelEditor::SaveLevel() {
    if (name.empty()) return SaveLevelAs();
    const std::optional<std::string> onDisk = ReadWholeFile(GetPath(name));
    // `savedText` is what the editor last read or wrote, so a file with other text was changed
    // from outside. A file that has vanished is written again without a question.
    if (!onDisk || *onDisk == savedText) return DoSave(name);
    TempPopup::Instance()->ShowPopup("The file has been changed by somebody else meanwhile. Do you want to replace it?",
                                     {"Yes", "No"}, {this, [this](int answer) {
                                                         if (answer == 0) DoSave(name);
                                                     }});
}

void PZLevelEditor::SaveLevelAs() {
    const auto save = [this](int answer) {
        const std::string title(Trim(TempPopup::Instance()->GetInputString()));
        if (answer != 0 || title.empty()) return;
        // The title goes into the level before saving, and EndStroke brings it into the history,
        // whose text DoSave writes.
        Change([&](EditedLevel& edited) {
            edited.common["name"] = title;
            return true;
        });
        EndStroke();
        // The number is always a new one, so this makes another file even when the title is
        // already in use.
        DoSave(MakeFileName(ListLevels(), title));
    };
    const std::string title = QZUtils::LoadString(level.common, "name", "");
    TempPopup::Instance()->ShowPopup(
        "What is the new level called?", {"Save", "Cancel"}, {this, save},
        DeveloperPrompt::Input{.defaultText = QelLocalization::Get(title), .characterLimit = 30});
}

void PZLevelEditor::DoSave(const std::string& levelName) {
    const fs::path path = GetPath(levelName);
    std::error_code absent;
    // Asked before the write, while the old file is still there. `absent` has to keep this result
    // until the rights are set below.
    const fs::perms rights = fs::status(path, absent).permissions();
    if (!WriteFileAtomically(path, history.GetText())) {
        TempPopup::Instance()->ShowPopup(fmt::format("Error Saving\n{}", path.string()), {"OK"});
        // The draft, `name` and `savedText` are untouched here, so the work still counts as
        // unsaved.
        return;
    }
    // Unlike a player's save, a level is for everybody.
    constexpr fs::perms everybody = fs::perms::group_read | fs::perms::others_read;
    // An existing file gets its former rights added to those it has after the write. A new one
    // becomes readable for the group and all others.
    fs::permissions(path, absent ? everybody : rights, fs::perm_options::add, absent);
    // Before `name` changes, because the draft lies under the old one: saving a new level removes
    // the draft called "new".
    fs::remove(GetDraftPath(), absent);
    name = levelName;
    savedText = history.GetText();
    ShowNotice(fmt::format("Saved as {}. The game reads it at its next start", name));
    changed.Raise();
}

bool PZLevelEditor::Testing() {
    // The trial itself is the state, so ending it is enough to end the test.
    return PracticeBoard::GetTrial() != nullptr;
}

bool PZLevelEditor::ValidateGoals(bool showErrors) const {
    const std::vector<std::string> reports = checked.ValidateGoals();
    // Only the first report is shown. Without `showErrors` the answer comes silently.
    if (!reports.empty() && showErrors) TempPopup::Instance()->ShowPopup(reports.front(), {"OK"});
    return reports.empty();
}

void PZLevelEditor::TestLevel() {
    if (!ValidateGoals(true)) return;
    // The board is the history's text, so unsaved edits are played as well. The trial has to exist
    // before the battle scene loads, or OnSceneLoaded would take it for an ordinary fight and
    // destroy the editor.
    PracticeBoard::Try({.level = &FindLevelRow(name),
                        .board = history.GetText(),
                        .ended = {this, &PZLevelEditor::OnTestEnded},
                        .left = {this, &PZLevelEditor::StopTest}});
    RestartTest();
}

void PZLevelEditor::RestartTest() {
    SceneFlowManager::Instance()->LoadBattleScene(true, false);
}

void PZLevelEditor::StopTest() {
    // The test can be left in several ways, such as the popup's answer or the trial's `left`.
    // After the first one the trial is gone, and another call does nothing.
    if (!Testing()) return;
    PracticeBoard::End();
    // The question from OnTestEnded may still be open when the test is stopped in another way.
    TempPopup::Instance()->HidePopup();
    SceneFlowManager::Instance()->LoadScene(Scene::LevelEditor, true, false);
}

void PZLevelEditor::OnTestEnded(LevelPhase phase) {
    std::string message = phase == LevelPhase::Finished ? "You Win" : "Game Over";
    std::vector<std::string> answers{"Replay", "Stop Test"};
    // More moves cannot help a stuck board. As "Continue" is added last, the other answers keep
    // the numbers 0 and 1 in either case.
    if (phase != LevelPhase::Stuck) answers.push_back("Continue");
    if (phase == LevelPhase::Stuck) message += "\nNothing matches any more, however it is shuffled.";
    TempPopup::Instance()->ShowPopup(std::move(message), answers, {this, [this](int answer) {
                                                                       if (answer == 0) return RestartTest();
                                                                       if (answer == 1) return StopTest();
                                                                       GRGame::Instance()->ContinueGame(
                                                                           movesToContinue, BuyMoveBonusEntry());
                                                                   }});
}

void PZLevelEditor::Exit() {
    AskToDropChanges("Do you want to leave the editor? All changes will be lost.",
                     [] { SceneFlowManager::Instance()->LoadFrontEndScene(); });
}
