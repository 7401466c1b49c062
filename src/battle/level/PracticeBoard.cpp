#include "battle/level/PracticeBoard.h"

#include <fmt/ranges.h>

#include <filesystem>

#include "battle/board/tables/LevelData.h"
#include "engine/app/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/robot/Robot.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

std::string chosenName;
std::optional<PracticeBoard::Trial> chosenTrial;

void Practise(Robot& robot, ScriptLine& line) {
    PracticeBoard::Start(line.TakeWord("the board"));
    robot.RunFrame();
}
ROBOT_COMMAND("practise", Practise);

}  // namespace

void PracticeBoard::AddOption(CommandLine& commandLine) {
    commandLine.Add("--board", "LEVEL", "practise this board of content/levels/, by name or number",
                    [](std::string_view name) { chosenName = name; });
}

void PracticeBoard::Start(std::string name) {
    End();
    chosenName = std::move(name);
    const bool isInEditor = SceneFlowManager::GetCurrentScene() == SceneFlowManager::Scene::LevelEditor;
    if (!SceneFlowManager::InFrontEnd() && !SceneFlowManager::InBattleScene() && !isInEditor) return;
    SceneFlowManager::Instance()->LoadBattleScene(true, false);
}

bool PracticeBoard::IsChosen() {
    return chosenTrial || !chosenName.empty();
}

const LevelData& PracticeBoard::FindLevel(std::string_view name) {
    std::vector<std::string> names;
    for (const LevelData* level : LevelDataManager::Instance().GetDatabase()) {
        const std::string& file = names.emplace_back(std::filesystem::path(level->LevelFile).stem());
        if (name == file || name == level->LevelName || name == file.substr(file.find('-') + 1)) return *level;
    }
    Throw("There is no board \"{}\". The boards are:\n  {}", name, fmt::join(names, "\n  "));
}

const LevelData& PracticeBoard::GetLevel() {
    return chosenTrial ? *chosenTrial->level : FindLevel(chosenName);
}

void PracticeBoard::End() {
    chosenName.clear();
    chosenTrial.reset();
}

void PracticeBoard::Try(Trial trial) {
    chosenTrial = std::move(trial);
}

const PracticeBoard::Trial* PracticeBoard::GetTrial() {
    return chosenTrial ? &*chosenTrial : nullptr;
}
