/*
 * Runs a fight on the stage from a short text that names the teams and a seed. The text is cut at
 * slashes into line-ups; the first becomes the player's team and the others the waves. Starting a
 * fight replaces the show and the director together and wires the show's taps to the new director.
 * From then on the director is updated once a frame, until the component is disabled and both are
 * let go. The robot command needs the sample screen to be open already.
 */
#include "battle/fight/hud/FightSample.h"

#include "battle/board/rules/level/BoardContent.h"
#include "battle/fight/hud/FightShow.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/level/LevelBoards.h"
#include "core/util/Strings.h"
#include "engine/robot/Robot.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "roster/SampleRoster.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr int rarity = 5;
constexpr int level = 15;
constexpr int computerLevel = 3;

FightSetup::LineUp MakeLineUp(std::string_view keys) {
    FightSetup::LineUp lineUp;
    for (const std::string& member : Split(keys, ',')) {
        // Without a colon find gives npos, so the whole member is the key.
        const std::string key = member.substr(0, member.find(':'));
        const WrestlerData* form = WrestlerDataManager::Instance().GetForm(fmt::format("SS_{}", key), rarity);
        if (!form) Throw("The cast has no \"{}\"", key);
        const WrestlerPtr wrestler = lineUp.emplace_back(std::make_shared<WrestlerItem>(*form, computerLevel));
        wrestler->SetLevel(level);
        wrestler->moves.Populate(*form, level);
        std::vector<std::string> loadout;
        // Starts just past the colon. For "lobster:145" the key has 7 characters, so digit runs
        // from 8 and gives Move_lobster_1, Move_lobster_4 and Move_lobster_5. Without a colon it
        // starts beyond the end, and the loadout stays empty.
        for (size_t digit = key.size() + 1; digit < member.size(); ++digit)
            loadout.push_back(fmt::format("Move_{}_{}", key, member[digit]));
        // An empty loadout leaves the moves as Populate set them.
        if (!loadout.empty()) wrestler->moves.Equip(*form, loadout);
        wrestler->RestoreFullHealth();
    }
    return lineUp;
}

void FillSample(FightSample& sample) {
    SampleRoster::Ensure();
    sample.Start(FightSample::MakeSetup("mothwing,oma,comet/lobster,yeti,phantom/chef,owl", 1));
}

void StartSampleFight(Robot& robot, ScriptLine& line) {
    const Ref<FightSample> sample = FindFirst<FightSample>();
    if (!sample) Throw("The screen battle_fight_sample is not open");
    const std::string teams = line.TakeWord("the teams");
    sample->Start(FightSample::MakeSetup(teams, static_cast<uint64_t>(line.TakeNumber("a seed"))));
    robot.RunFrame();
}
ROBOT_COMMAND("sample-fight", StartSampleFight);

}  // namespace

SCREEN("battle_fight_sample", FightSample, FillSample);

FightSetup FightSample::MakeSetup(std::string_view teams, uint64_t seed) {
    WorldService<BoardContent>().ReadTables();
    FightSetup setup{.board = FightSetup::LoadBoard(LevelBoards::GetContent()), .seed = seed, .users = {}, .waves = {}};
    for (const auto& team : Split(teams, '/')) setup.waves.push_back(MakeLineUp(team));
    // From "a/b/c" the waves are first a, b and c; a is copied to the users and then erased, which
    // leaves b and c. The copy shares its wrestlers through their pointers.
    setup.users = setup.waves.at(0);
    setup.waves.erase(setup.waves.begin());
    return setup;
}

void FightSample::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, stageTemplate);
    ACTIONS(f, SetComputerPlaying);
}

void FightSample::OnCreate() {
    hiddenBars = Neighbour<ITopBar>().HideTopBar();
}

FightDirector& FightSample::Start(FightSetup setup) {
    // The old show has to go before its reference is overwritten, or it would stay on the stage.
    if (show) Destroy(show->GetObject());
    show = stageTemplate.Instantiate();
    fight = std::make_shared<FightDirector>(std::move(setup));
    show->pauseTapped.Connect(this, [this] { SetComputerPlaying(!isComputerPlaying); });
    show->teamTapped.Connect(this, [this](PlayerType side) {
        const int partner = fight->GetBestTeammateIndex(side);
        side == PlayerType::User ? fight->Tag(partner) : fight->ChooseTarget(partner);
    });
    show->revivalOffered.Connect(
        this, [this] { fight->GetState().Continues == 0 ? fight->Revive() : fight->DeclineRevival(); });
    // The new director has not been told to play the user's side, so the flag starts over and the
    // next tap on the pause plate turns that on.
    isComputerPlaying = false;
    show->Begin(fight, {.entrance = FightShow::Options::Entrance::None});
    return *fight;
}

void FightSample::OnDisable() {
    if (show) Destroy(show->GetObject());
    // Without a director OnFrame does nothing.
    fight.reset();
}

void FightSample::OnFrame() {
    if (fight) fight->Update();
}

void FightSample::SetComputerPlaying(bool isPlaying) {
    isComputerPlaying = isPlaying;
    fight->SetAIvsAI(isPlaying);
}
