#include "tutorial/rules/TutorialRunner.h"

#include "support/LogCapture.h"
#include "support/TextTables.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "tutorial/rules/TutorialProgress.h"
#include "tutorial/tables/TutorialDataManager.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// What the conditions and actions of these tests read and change.
struct LessonWorld {
    std::set<std::string, std::less<>> facts;
    std::vector<std::string> done;
    std::function<void()> onAct;
};
LessonWorld* lessonWorld = nullptr;

bool IsFact(const TutorialArguments& arguments) {
    return lessonWorld->facts.contains(arguments.GetString(0));
}

void Act(const TutorialArguments& arguments) {
    lessonWorld->done.push_back(arguments.GetText());
    if (const auto act = std::exchange(lessonWorld->onAct, nullptr)) act();
}

const TutorialConditions testConditions{{"TestFact", IsFact}};
const TutorialActions testActions{{"TestAct", Act}, {"TestSetUp", Act}};
const TutorialTriggers testTriggers{{"TestFact", IsFact}};

/// A scene in which `shown` names the step that the player sees.
class FakeStage : public TutorialRunner::Stage {
public:
    TutorialProgress progress;
    std::string location = "home";
    std::string quest;
    bool hasTargets = true;
    bool isReady = true;
    std::string shown;
    std::vector<std::string> completedBlocks;

    TutorialProgress& GetProgress() const override { return const_cast<TutorialProgress&>(progress); }
    std::string GetLocation() const override { return location; }
    std::string GetActiveQuest() const override { return quest; }
    bool IsReady() const override { return isReady; }
    bool FindTargets(const TutorialState& state) override { return state.Targets.empty() || hasTargets; }
    bool IsCovered(const TutorialState&) override { return false; }
    void Show(const TutorialState& state) override {
        EXPECT_EQ(shown, "") << "before " << state.ID;
        shown = state.ID;
    }
    void Hide(const TutorialState&) override { shown.clear(); }
    void OnStepDone(const TutorialState&) override {}
    void OnBlockComplete(std::string_view blockId) override { completedBlocks.emplace_back(blockId); }
    void OnLessonOver() override { EXPECT_EQ(shown, ""); }
};

class TutorialRunnerTest : public testing::Test {
protected:
    TutorialRunnerTest() { lessonWorld = &world; }

    void Load(std::string_view rows) { TutorialDataManager::Instance().LoadText(rows); }
    const TutorialState& Step(std::string_view id) { return *TutorialDataManager::Instance().GetData(id); }
    void Wait(float seconds) {
        for (float time = 0; time < seconds; time += 0.1f) runner.Update(0.1f);
    }

    TextTables emptiedAtTheEnd;
    LessonWorld world;
    FakeStage stage;
    TutorialRunner runner{stage};
};

constexpr std::string_view threeSteps = R"rows([
    {"State": "Greet", "Block": "Box", "Condition": "[TestFact:rich]", "playerLocation": "home", "PopupType": "dialog",
     "EntryFunctionCall": "TestAct(enter)", "ExitFunctionCall": "TestAct(exit)", "SkipFunctionCall": "TestAct(skip)"},
    {"State": "Tap", "PopupType": "Finger", "TargetObjectName": "FreeBox"},
    {"State": "Open", "PopupType": "Dialog", "ShouldEndFunctionCall": "TestFact(open)"}])rows";

TEST_F(TutorialRunnerTest, ALessonStartsWithItsConditionsAndCountsAfterItsLastStep) {
    Load(threeSteps);
    EXPECT_FALSE(runner.CheckTrigger("home"));
    world.facts = {"rich"};
    EXPECT_FALSE(runner.CheckTrigger("battle"));
    EXPECT_TRUE(runner.CheckTrigger("home"));
    runner.Update(0);
    EXPECT_EQ(stage.shown, "Greet");
    runner.AdvanceTutorialState();
    EXPECT_THAT(world.done, ElementsAre("enter", "exit"));

    stage.hasTargets = false;
    Wait(1);
    EXPECT_EQ(stage.shown, "");
    stage.hasTargets = true;
    runner.Update(0);
    EXPECT_EQ(stage.shown, "Tap");
    runner.AdvanceTutorialState();
    Wait(100);
    EXPECT_EQ(stage.shown, "Open") << "A step that is shown waits for the player";
    EXPECT_FALSE(stage.progress.IsDone("Box"));
    world.facts.insert("open");
    runner.Update(0);

    EXPECT_EQ(runner.GetCurrent(), nullptr);
    EXPECT_THAT(stage.completedBlocks, ElementsAre("Box"));
    EXPECT_FALSE(runner.CheckTrigger("home"));
    EXPECT_FALSE(runner.StartTutorialBlock("Box"));
}

// In each step, before and after it is shown.
TEST_F(TutorialRunnerTest, AnInterruptedLessonEitherComesAgainOrCounts) {
    const auto loseTargets = [this] {
        stage.hasTargets = false;
        Wait(TutorialRunner::longestSearch + 1);
        stage.hasTargets = true;
    };
    const std::pair<const char*, std::function<void()>> interruptions[]{
        {"stopped", [this] { runner.StopTutorial(); }},
        {"scene left", [this] { runner.StopAll(); }},
        {"target gone", loseTargets},
        {"back key", [this] { runner.FinishTutorial(); }},
    };
    for (const auto& [name, interrupt] : interruptions) {
        for (const char* step : {"Greet", "Tap", "Open"}) {
            for (const bool isShown : {false, true}) {
                SCOPED_TRACE(fmt::format("{} in {}, shown: {}", name, step, isShown));
                Load(threeSteps);
                stage.progress = {};
                stage.completedBlocks.clear();
                world = {.facts = {"rich"}, .done = {}, .onAct = {}};
                ASSERT_TRUE(runner.CheckTrigger("home"));
                while (runner.GetCurrent()->ID != step) runner.AdvanceTutorialState();
                if (isShown) runner.Update(0);
                interrupt();
                if (runner.GetCurrent()) {
                    EXPECT_TRUE(name == std::string_view("target gone") && runner.GetCurrent()->Targets.empty());
                    runner.StopTutorial();
                }
                EXPECT_EQ(stage.shown, "");
                const bool counts = stage.progress.IsDone("Box");
                EXPECT_EQ(counts, name == std::string_view("back key"));
                EXPECT_EQ(stage.completedBlocks.size(), counts);
                EXPECT_EQ(runner.CheckTrigger("home"), !counts);
                EXPECT_EQ(runner.GetCurrent() ? runner.GetCurrent()->ID : "", counts ? "" : "Greet");
                runner.StopTutorial();
            }
        }
    }
}

TEST_F(TutorialRunnerTest, ALessonMakesWayForAScreen) {
    Load(R"rows([{"State": "Tap", "Block": "A", "PopupType": "PlayMove", "EntryFunctionCall": "TestAct(force)",
                  "ShouldEndFunctionCall": "TestFact(tapped)"}])rows");
    stage.location = "battle";
    runner.StartTutorialBlock("A");
    runner.Update(0);
    stage.location = "pause";
    Wait(100);
    EXPECT_EQ(stage.shown, "");
    EXPECT_FALSE(runner.IsAboutToShow()) << "The pause menu must not be locked";
    stage.location = "battle";
    runner.Update(0);
    EXPECT_EQ(stage.shown, "Tap");
    EXPECT_THAT(world.done, ElementsAre("force", "force"));
    runner.StopTutorial();

    stage.location = "home";
    runner.StartTutorialBlock("A");
    runner.Update(0);
    stage.location = "shop";
    runner.Update(0.1f);
    EXPECT_EQ(stage.shown, "Tap") << "This may be the screen that it has asked for";
    Wait(1);
    EXPECT_EQ(runner.GetCurrent(), nullptr);
}

TEST_F(TutorialRunnerTest, AStepThatComesUpDuringAPauseWaitsForItsEnd) {
    Load(R"rows([{"State": "Tap", "Block": "A", "playerLocation": "battle", "PopupType": "Dialog"},
                 {"State": "Goals", "PopupType": "Dialog"}])rows");
    stage.location = "battle";
    runner.StartTutorialBlock("A");
    runner.Update(0);
    runner.AdvanceTutorialState();
    stage.location = "pause";
    Wait(100);
    EXPECT_EQ(stage.shown, "");
    EXPECT_FALSE(runner.IsAboutToShow());
    stage.location = "battle";
    runner.Update(0);
    EXPECT_EQ(stage.shown, "Goals");
    runner.StopTutorial();
}

TEST_F(TutorialRunnerTest, AStepThatNothingLeadsToEndsItsLesson) {
    Load(
        R"rows([{"State": "Never", "Block": "A", "ShouldStartFunctionCall": "TestFact(never)", "PopupType": "Dialog"}])rows");
    ASSERT_TRUE(runner.StartTutorialBlock("A"));
    Wait(TutorialRunner::longestWait - 1);
    EXPECT_NE(runner.GetCurrent(), nullptr);
    Wait(2);
    EXPECT_EQ(runner.GetCurrent(), nullptr);

    stage.location = "battle";
    ASSERT_TRUE(runner.StartTutorialBlock("A"));
    Wait(TutorialRunner::longestWait * 2);
    EXPECT_NE(runner.GetCurrent(), nullptr) << "The player may take his time for a good group";
}

TEST_F(TutorialRunnerTest, StepsThatShowNothingFollowEachOtherAtOnceAndNeverHang) {
    Load(R"rows([{"State": "One", "Block": "A", "EntryFunctionCall": "TestAct(1); ;TestAct(2)"},
        {"State": "Two", "ShouldSkipFunctionCall": "TestFact(skip)", "EntryFunctionCall": "TestAct(3)"},
        {"State": "Three", "PopupType": "Dialog", "ShouldSkipFunctionCall": "Unknown"}])rows");
    world.facts = {"skip"};
    runner.StartTutorialBlock("A");
    runner.Update(0);
    EXPECT_EQ(stage.shown, "Three");
    EXPECT_THAT(world.done, ElementsAre("1", "2"));
    runner.AdvanceTutorialState();

    Load(R"rows([{"State": "Round", "Block": "A", "EntryFunctionCall": "TestAct", "ContinueThrough": "True"}])rows");
    stage.progress = {};
    runner.StartTutorialBlock("A");
    world.onAct = [this] { runner.SetNextState(Step("Round")); };
    runner.Update(0);
    EXPECT_EQ(runner.GetCurrent(), nullptr);
}

TEST_F(TutorialRunnerTest, AStepThatStandsForASetUpRunsItOnce) {
    Load(R"([{"State": "TestSetUp", "Block": "A"}, {"State": "After", "PopupType": "Dialog"}])");
    for (const bool comesEarly : {false, true}) {
        world.done.clear();
        stage.progress = {};
        stage.isReady = !comesEarly;
        runner.StartTutorialBlock("A");
        if (comesEarly) runner.SetUp();
        runner.Update(0);
        EXPECT_THAT(world.done, ElementsAre("TestSetUp"));
        stage.isReady = true;
        runner.Update(0);
        EXPECT_EQ(stage.shown, "After");
        EXPECT_THAT(world.done, ElementsAre("TestSetUp"));
        runner.StopTutorial();
    }
}

TEST_F(TutorialRunnerTest, WhatFollowsAStep) {
    Load(R"rows([{"State": "Stop", "Block": "A", "PopupType": "Dialog", "ContinueThrough": "False"},
        {"State": "Through", "PopupType": "Dialog", "ContinueThrough": "True"},
        {"State": "Other", "Block": "B", "PopupType": "Dialog"},
        {"State": "OtherShop", "Block": "B", "playerLocation": "shop", "PopupType": "Dialog"}])rows");
    const std::pair<const char*, const char*> cases[]{{"Stop", ""}, {"Through", "Other"}, {"Other", ""}};
    for (const auto& [step, next] : cases) {
        stage.progress = {};
        // A step that is left takes along what it has chosen to follow it.
        runner.SetNextState(Step("OtherShop"));
        runner.StopTutorial();
        runner.AdvanceToState(Step(step));
        runner.AdvanceTutorialState();
        EXPECT_EQ(runner.GetCurrent() ? runner.GetCurrent()->ID : "", next) << "after " << step;
    }
}

TEST_F(TutorialRunnerTest, WhatKeepsALessonFromStarting) {
    Load(R"rows([{"State": "A1", "Block": "A", "QuestID": "Q", "PrerequisiteBlocks": "B, C", "PopupType": "Dialog"},
        {"State": "B1", "Block": "B", "PopupType": "Dialog"}, {"State": "C1", "Block": "C", "PopupType": "Dialog"},
        {"State": "C2", "PopupType": "Dialog"}])rows");
    EXPECT_FALSE(runner.StartTutorialBlock("A"));
    stage.quest = "Q";
    EXPECT_FALSE(runner.StartTutorialBlock("A"));
    stage.progress.TutorialsDone = {"B", "C", "Gone"};
    EXPECT_TRUE(runner.StartTutorialBlock("A"));
    stage.progress = {};
    EXPECT_FALSE(runner.StartTutorialBlock("B")) << "Another one runs";
    runner.StopTutorial();
    EXPECT_FALSE(runner.StartTutorialIfPrevStateComplete(Step("C2")));
    EXPECT_TRUE(runner.IsBlockComplete("Unknown"));
    EXPECT_FALSE(runner.StartTutorialBlock("Unknown"));
}

TEST_F(TutorialRunnerTest, ARepeatedLessonComesSoOften) {
    Load(R"rows([{"State": "1", "Block": "Once", "Condition": "[Menu:home]"},
        {"State": "2", "Block": "Twice", "Condition": "[Menu:home,shop][Repeat:1]"}])rows");
    std::vector<std::string> given;
    for (int visit = 0; visit < 4; ++visit) {
        runner.ResetBlockCompletionForRepeat();
        while (runner.CheckTrigger("home")) {
            given.push_back(runner.GetCurrent()->BlockId);
            runner.Update(0);
        }
        const JsonObject save = std::exchange(stage.progress, {}).ToDict();
        stage.progress.LoadFromDict(save);
    }
    EXPECT_THAT(given, ElementsAre("Once", "Twice", "Twice"));
}

TEST_F(TutorialRunnerTest, OneLessonCanMakeOthersObsolete) {
    Load(R"rows([{"State": "1", "Block": "Long", "Condition": "[Menu:home]", "Depend": "Short"},
        {"State": "2", "Block": "Short", "Condition": "[Menu:home]"},
        {"State": "3", "Block": "Late", "Condition": "[Menu:home]", "Depend": "[TestFact:knows]"}])rows");
    world.facts = {"knows"};
    EXPECT_TRUE(runner.CheckTrigger("home"));
    runner.Update(0);
    EXPECT_FALSE(runner.CheckTrigger("home"));
    EXPECT_THAT(stage.progress.TutorialsDone, ElementsAre("Long", "Short", "Late"));
}

TEST_F(TutorialRunnerTest, AStepMakesWayForAnotherLesson) {
    Load(R"rows([{"State": "Long", "Block": "A", "PopupType": "Dialog"},
        {"State": "Short", "Block": "B", "Condition": "[Menu:home][TestFact:due]", "PopupType": "Dialog"}])rows");
    runner.StartTutorialBlock("A");
    runner.Update(0);
    EXPECT_FALSE(runner.StartInBetween({"B"}));
    EXPECT_EQ(stage.shown, "Long");
    world.facts = {"due"};
    EXPECT_TRUE(runner.StartInBetween({"B"}));
    runner.Update(0);
    EXPECT_EQ(stage.shown, "Short");
    runner.AdvanceTutorialState();
    runner.Update(0);
    EXPECT_EQ(stage.shown, "Long");
}

TEST_F(TutorialRunnerTest, TheTableIsReadIntoLessons) {
    const LogCapture log;
    Load(R"rows([{"State": "Lost"},
        {"State": "A1", "Block": "A", "QuestID": "Q1", "playerLocation": "shop", "PopupType": "Fingers"},
        {"State": "A2", "Block": "A", "QuestID": "Q1", "playerLocation": "shop", "TargetObjectName": "Buy; list/SS_1"},
        {"State": "A3"}, {"State": "A4", "QuestID": "Q2"}, {"State": "A5"},
        {"State": "A6", "Block": "A", "isFTUE": true}, {"State": "A7", "Block": "A"}, {"State": "A8"}])rows");
    EXPECT_EQ(log.errors.size(), 3) << "A row before the first lesson, an unknown name, and a lesson told twice";
    const TutorialDataManager& lessons = TutorialDataManager::Instance();
    const auto blocks = lessons.GetBlocks("A");
    ASSERT_EQ(blocks.size(), 2);
    EXPECT_EQ(blocks[0]->states.size(), 4);
    EXPECT_EQ(blocks[1]->states.size(), 2);
    EXPECT_EQ(lessons.GetDefaultBlock("A"), blocks[1]);
    EXPECT_THAT(Step("A2").Targets, ElementsAre("Buy", "list/SS_1"));
    EXPECT_EQ(Step("A3").QuestID, "") << "The first row speaks for the lesson as a whole";
    EXPECT_EQ(Step("A5").QuestID, "Q2");
    EXPECT_TRUE(lessons.IsEndState(Step("A8")));
    EXPECT_THAT(lessons.GetFTUEBlockIds(), IsEmpty()) << "Only the first variant counts";
}

TEST_F(TutorialRunnerTest, CallsAndTheirArguments) {
    const std::tuple<const char*, const char*, std::optional<std::string>> cases[]{
        {"IsMenuReady(frontEnd_store)", "IsMenuReady", "frontEnd_store"},
        {"HideArrows", "HideArrows", std::nullopt},
        {"CheckTrigger( battle , 2 )", "CheckTrigger", "battle , 2"},
        {"Exit(", "Exit", std::nullopt},
        {"Exit()", "Exit", ""},
    };
    for (const auto& [text, name, parameter] : cases) {
        const TutorialCall call = TutorialCall::Parse(text);
        EXPECT_EQ(call.name, name);
        EXPECT_EQ(call.parameter, parameter);
    }
    const TutorialArguments arguments(" 3:x, yes ,True", true);
    EXPECT_EQ(arguments.GetInt(0, 7), 3);
    EXPECT_EQ(arguments.GetInt(1, 7), 0);
    EXPECT_EQ(arguments.GetInt(9, 7), 7);
    EXPECT_TRUE(arguments.GetBool(2, true));
    EXPECT_TRUE(arguments.GetBool(3));
}

TEST(TutorialQuestOverridesTest, ABrokenEntryCostsOnlyItself) {
    using enum TutorialQuestOverrides::Key;
    const auto overrides = TutorialQuestOverrides::Parse(
        "StartingScores: 10,x,30; GemValuePer:much; GemValuePer:2; gemValuePer:3; 2:1.5; SkipServer:TRUE;"
        "OppTeam:Team_A; UsrBattleCharacter:CH_oma, CH_comet; StartingTeam:1:2; DisableBanner; "
        "AbilityTargetCoords:1,2");
    EXPECT_EQ(overrides.values.size(), 6);
    EXPECT_THAT(overrides.Get(StartingScores, std::vector<int>()), ElementsAre(10, 0, 30));
    EXPECT_EQ(overrides.Get(GemValuePer, 0), 2);
    EXPECT_EQ(overrides.Get(GemMultiplier, 0.0f), 1.5f);
    EXPECT_TRUE(overrides.Get(SkipServer, false));
    EXPECT_EQ(overrides.Get<std::string>(OppTeam, ""), "Team_A");
    EXPECT_THAT(overrides.Get(UsrBattleCharacter, std::vector<std::string>()), ElementsAre("CH_oma", " CH_comet"));
    EXPECT_EQ(overrides.Get(StartingTeam, 7), 7);
    EXPECT_ANY_THROW(TutorialQuestOverrides::Parse("SkipServer:perhaps"));
}

TEST(TutorialProgressTest, ABrokenValueCostsOnlyItself) {
    TutorialProgress progress;
    progress.LoadFromDict({{"TutorialsDone", {"A", 3, "A", "B"}}, {"TutorialsRepeated", {{"A1", 2}, {"B1", "x"}}}});
    EXPECT_THAT(progress.TutorialsDone, ElementsAre("A", "B"));
    EXPECT_EQ(progress.TutorialsRepeated.size(), 1);
    progress = {};
    progress.LoadFromDict({{"TutorialsDone", 5}});
    EXPECT_THAT(progress.TutorialsDone, IsEmpty());
}

}  // namespace
