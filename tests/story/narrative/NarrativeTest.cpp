#include <fstream>

#include "core/text/CurrentTexts.h"
#include "engine/files/Assets.h"
#include "engine/robot/Robot.h"
#include "engine/templates/Templates.h"
#include "story/narrative/NarrativeEngine.h"
#include "story/narrative/NarrativeQueue.h"
#include "story/narrative/rules/NarrativeUtil.h"
#include "story/narrative/tables/NarrativeData.h"
#include "superstars/tables/SSGroupData.h"
#include "support/DemoTables.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"
#include "support/TextTables.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// Writes down what the engine says and asks for.
class StoryWitness : public Component, public IStoryTags {
public:
    std::vector<std::string> events;
    std::string mood = "calm";
    float speed = 0;

    void AddTags(StoryTagDictionary& tags) override {
        tags.Add("Note(text, number)", "", this, &StoryWitness::Note);
        tags.Add("Rest(seconds)", "", this, &StoryWitness::Rest);
        tags.Add("Fail", "", this, &StoryWitness::Fail);
        tags.AddFunction("Knows(name, count)", "", this, &StoryWitness::Knows);
        tags.AddField("mood", "", this, &StoryWitness::mood);
        tags.AddField("speed", "", this, &StoryWitness::speed);
    }

    void Note(std::string text, int number) { events.push_back(fmt::format("{} {}", text, number)); }
    bool Knows(std::string name, int count) const { return name == "Bob" && count == 2; }
    Routine Rest(int seconds) { co_await Seconds(seconds); }
    void Fail() { Throw("broken"); }
    void OnDialog(const std::string& speaker, const std::string& text) { events.push_back(speaker + " says " + text); }
    void OnPreComplete() { events.emplace_back("last line"); }
    void OnComplete() { events.emplace_back("over"); }
};
COMPONENT(StoryWitness);

class NarrativeEngineTest : public SceneTest {
protected:
    NarrativeEngineTest() {
        engine->onDialog.Connect(witness.Get(), &StoryWitness::OnDialog);
        engine->onStoryPreComplete.Connect(witness.Get(), &StoryWitness::OnPreComplete);
        engine->onStoryComplete.Connect(witness.Get(), &StoryWitness::OnComplete);
    }

    void Begin(std::string_view lines) {
        engine->BeginStory(ParseJsonOrThrow(fmt::format(R"({{"lines": [{}]}})", lines)).as_object());
    }

    Ref<SceneObject> object = Build(R"({"components": ["NarrativeEngine", "StoryWitness"]})");
    Ref<NarrativeEngine> engine = object->GetComponent<NarrativeEngine>();
    Ref<StoryWitness> witness = object->GetComponent<StoryWitness>();
};

TEST_F(NarrativeEngineTest, LetsTheTagsOfALineWorkBeforeItsWords) {
    const LogCapture log;
    Begin(R"json({"tags": ["Note(first, 1)", "Unknown", "Fail"]
}, {"text": "Ann: \"Hi\"", "tags": ["Note(second)"]},
             {"text": "Bye"})json");
    EXPECT_THAT(witness->events, ElementsAre("first 1", "second 0", "Ann says Hi"));
    RunFrames(2);
    engine->ContinueStory();
    RunFrames(2);
    engine->ContinueStory();
    EXPECT_THAT(std::vector(witness->events.begin() + 3, witness->events.end()),
                ElementsAre(" says Bye", "last line", "over"));
}

TEST_F(NarrativeEngineTest, HurriesATagAndNothingElse) {
    Begin(
        R"json({"text": "Ann: \"At last\"", "tags": ["Rest(4)"]}, {"text": "Bob: \"And now?\"", "tags": ["Rest(4)"]})json");
    RunSeconds(0.5);
    engine->ContinueStory();
    RunSeconds(1.1);
    EXPECT_THAT(witness->events, ElementsAre("Ann says At last"));
    EXPECT_EQ(World::GetClock().GetTimeScale(), 1);

    engine->ContinueStory();
    engine->ContinueStory();
    EXPECT_GT(World::GetClock().GetTimeScale(), 1);
    Destroy(object);
    RunFrames();
    EXPECT_EQ(World::GetClock().GetTimeScale(), 1);
}

TEST_F(NarrativeEngineTest, AStoryAsksAndSetsWhatItDeclares) {
    engine->BeginStory(
        ParseJsonOrThrow(R"json({"vars": {"mood": "merry", "speed": 2}, "functions": {"Knows": false}, "lines": [
        {"if": "Knows(Ann, 2)", "text": "no"}, {"if": "Knows(Bob, 2)", "text": "yes"}]})json")
            .as_object());
    EXPECT_THAT(witness->events, ElementsAre(" says yes"));
    EXPECT_EQ(witness->mood, "merry");
    EXPECT_EQ(witness->speed, 2);
}

class NarrativeQueueTest : public SceneTest {
protected:
    NarrativeQueueTest() {
        Tables::Load(NarrativeDataManager::Instance(), tables);
        Tables::Load(NarrativeScriptDataManager::Instance(), tables);
        Instantiate("ui/services");
    }

    void Play(std::string_view ids) {
        NarrativeQueue::Instance()->Play(ids, Completion([this](Outcome outcome) { outcomes.push_back(outcome); }));
    }
    static bool Opens(std::string_view shortName) {
        return RunUntil([&] { return screens->IsOpen(shortName) && screens->IsScreenTransitionIdle(); });
    }

    static inline Ref<UIManager> screens;
    TextTables tables{
        {{"db_Narrative.json", R"([{"NarrativeID": "S_chat", "Prefab": "narrative_textchat"},
                                                 {"NarrativeID": "S_again", "Prefab": "narrative_textchat"},
                                                 {"NarrativeID": "S_sides", "Prefab": "narrative_textchat"}])"},
         {"db_NarrativeScripts.json", R"json([{"ID": "S_chat", "content": {"lines": [{"text": "A: \"a\""}]}},
                                      {"ID": "S_sides", "content": {"lines": [
                                          {"tags": ["SetChar(A, 0)", "SetChar(B, 0)", "SetChar(C, 1)"], "text": "A: \"a\""},
                                          {"tags": ["SetChar(C, 0)"], "text": "B: \"b\""}, {"text": "C: \"c\""},
                                          {"text": "D: \"d\""}]}}])json"}}};
    std::vector<Outcome> outcomes;
};

TEST_F(NarrativeQueueTest, TellsOnceWhenTheLastSceneIsOver) {
    screens = UIManager::Instance();
    Play("Photo_1, Q_Nobody");
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Done));

    // The second scene has no script: its screen closes by itself.
    Play("Photo_1, S_chat, S_again");
    ASSERT_TRUE(Opens("narrative_textchat"));
    screens->TopScreen()->CloseScreen();
    ASSERT_TRUE(Opens("general_blackout"));
    EXPECT_EQ(outcomes.size(), 1);
    ASSERT_TRUE(RunUntil([&] { return outcomes.size() == 2; }));
    EXPECT_EQ(outcomes.back(), Outcome::Done);
}

TEST_F(NarrativeQueueTest, LeavesTheRestWhenThePlayerIsTakenElsewhere) {
    screens = UIManager::Instance();
    Play("S_chat, S_chat");
    ASSERT_TRUE(Opens("narrative_textchat"));
    screens->ClearStackImmediate(UIManager::NextScene::Battle);
    RunSeconds(3);
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Dropped));
    EXPECT_EQ(screens->GetScreenCount(), 0);

    Play("S_chat");
    EXPECT_TRUE(Opens("narrative_textchat"));
}

TEST_F(NarrativeQueueTest, SeveralSpeakersOfAChatCanBeOnTheRightAndEachKeepsHisFirstSide) {
    screens = UIManager::Instance();
    Play("S_sides");
    ASSERT_TRUE(Opens("narrative_textchat"));
    const Ref<UIScreen> chat = screens->TopScreen();
    const auto read = [&] {
        std::string sides;
        for (const auto& message : chat->GetObject().FindByName("Cells")->GetChildren())
            sides += message->FindByName("Night") ? 'R' : 'L';
        return sides;
    };
    RunSeconds(1);
    for (int line = 1; line < 4; ++line) {
        chat->GetComponent<NarrativeEngine>()->ContinueStory();
        RunFrames(3);
    }
    EXPECT_EQ(read(), "RRLL");
}

TEST_F(NarrativeQueueTest, ASceneHasTagsForItsBeginningAndItsEnd) {
    screens = UIManager::Instance();
    NarrativeDataManager::Instance().LoadText(R"json([{"NarrativeID": "S_chat", "Prefab": "narrative_textchat",
        "EntryFunctionCall": "SetTitle(One); ; SetTitle(Two)", "ExitFunctionCall": "SetTitle(Three)"}])json");
    Play("S_chat");
    ASSERT_TRUE(Opens("narrative_textchat"));
    Robot robot{[] { RunFrames(); }};
    robot.Play("expect text narrative_textchat Two");
    screens->TopScreen()->CloseScreen();
    robot.Play("wait text narrative_textchat Three");
}

std::string ReadWritersGuide() {
    std::ifstream file(Assets::GetProjectFolder() / "docs/stories.md");
    return {std::istreambuf_iterator<char>(file), {}};
}

/// What a writer can get wrong in the demo game's scenes.
TEST(StoryContentTest, EverySceneCanBePlayedOnItsScreen) {
    const World world;
    const DemoTables tables;
    const std::string guide = ReadWritersGuide();
    for (const NarrativeData* scene : NarrativeDataManager::Instance().GetDatabase()) {
        SCOPED_TRACE(scene->ID);
        const auto* script = NarrativeScriptDataManager::Instance().GetData(scene->ID, AllowNull);
        ASSERT_TRUE(script) << "It has no script";
        const StoryTagDictionary tags = UITemplates::RequireTemplateComponent<UIScreen>(scene->Template)
                                            .GetComponent<NarrativeEngine>()
                                            ->CollectTags();
        for (const StoryTagDictionary::Tag& tag : tags.GetTags()) {
            EXPECT_THAT(guide, HasSubstr(fmt::format("| `{}` | {} |", tag.signature, tag.description)));
        }
        for (const StoryTagDictionary::Function& function : tags.GetFunctions())
            EXPECT_THAT(guide, HasSubstr(fmt::format("| `{}` | {} |", function.signature, function.description)));
        for (const StoryTagDictionary::Field& field : tags.GetFields())
            EXPECT_THAT(guide, HasSubstr(fmt::format("| `{}` | {} |", field.name, field.description)));
        Story story(script->content);
        EXPECT_TRUE(story.CanContinue());
        while (story.CanContinue()) {
            const auto [speaker, text] = NarrativeUtil::SplitLine(story.Continue());
            const std::string key = NarrativeUtil::GetLocIDForText(speaker, text);
            EXPECT_TRUE(CurrentTexts::Find(key)) << "Missing in texts/*/Story.xml: <entry name=\"" << key << "\">";
            EXPECT_TRUE(SSGroupDataManager::Instance().GetData(speaker, AllowNull)) << "Who is " << speaker << "?";
            for (const std::string& written : story.GetTags()) {
                const TextMethodCall call(written);
                const StoryTagDictionary::Tag* tag = tags.Find(call.Name);
                ASSERT_TRUE(tag) << scene->Template << " does not know " << written;
                EXPECT_EQ(call.Params.size(), TextMethodCall(tag->signature).Params.size()) << written;
            }
        }
    }
}

}  // namespace
