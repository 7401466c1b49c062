/*
 * Checks how a story made of JSON lines or of a plain-text draft is told, how the calls in its
 * tags are split, and how a spoken line gets its translation key. A Story keeps its place and its
 * variables between calls: Continue returns the next line's text and moves on, and GetTags then
 * answers for the line just told. A draft passes through StoryDraft::Read into the same Story.
 */
#include <gmock/gmock.h>

#include "story/narrative/rules/NarrativeUtil.h"
#include "story/narrative/rules/Story.h"
#include "story/narrative/rules/StoryDraft.h"
#include "story/narrative/rules/TextMethodCall.h"
#include "support/LogCapture.h"

using testing::ElementsAre;
using testing::SizeIs;

namespace {

Story Read(std::string_view json) {
    return Story(ParseJsonOrThrow(json).as_object());
}

// Runs the caller's own story to its end, so GetTags afterwards speaks of the last line told.
std::vector<std::string> TellAll(Story& story) {
    std::vector<std::string> told;
    while (story.CanContinue()) told.push_back(story.Continue());
    return told;
}

TEST(StoryTest, TellsTheLinesWhoseConditionsHold) {
    Story story = Read(R"json({"vars": {"met": false, "belts": 2}, "functions": {"Owns": false}, "lines": [
        {"text": "one", "tags": ["A", "B"], "set": {"met": true}},
        {"if": "met", "text": "two"},
        {"if": "!belts", "text": "never"},
        {"if": "Owns(SS_oma, 3)", "text": "three"},
        {"set": {"met": false}},
        {"tags": ["C"]},
        {"if": "met", "text": "never"}]
})json");
    std::vector<std::string> asked;
    // Owns is declared as false, so "three" is told only because this binding answers true.
    story.BindFunction("Owns", [&](const std::vector<std::string>& arguments) {
        asked = arguments;
        return true;
    });

    // Asked twice, because asking must not move the story on.
    EXPECT_TRUE(story.CanContinue());
    EXPECT_TRUE(story.CanContinue());
    EXPECT_EQ(story.Continue(), "one");
    EXPECT_THAT(story.GetTags(), ElementsAre("A", "B"));
    // The line that only sets a variable is not told, while the one with only tags is told as an
    // empty text. The set still takes effect, so the last line's condition on "met" fails.
    EXPECT_THAT(TellAll(story), ElementsAre("two", "three", ""));
    EXPECT_THAT(story.GetTags(), ElementsAre("C"));
    EXPECT_THAT(asked, ElementsAre("SS_oma", "3"));
    EXPECT_EQ(story.Continue(), "");
    EXPECT_EQ(*story.FindVariable("met"), Story::Value(false));
    EXPECT_EQ(story.FindVariable("nobody"), nullptr);
}

TEST(StoryTest, SurvivesWhatItCannotRead) {
    const LogCapture log;
    Story empty = Read("{}");
    EXPECT_FALSE(empty.CanContinue());
    Story odd = Read(R"({"lines": [7, {"text": ["no"]}, {"if": "unknown", "text": "no"}, {"text": "yes"}]})");
    EXPECT_THAT(TellAll(odd), ElementsAre("yes"));
    EXPECT_THAT(log.errors, SizeIs(2));
    EXPECT_THAT(log.warnings, SizeIs(1));
}

TEST(StoryTest, ReadsCallsAsWritersWriteThem) {
    // StopMusic has no parameters but StopMusic() has one empty one, and a call without its
    // closing bracket keeps its name and loses its parameters.
    const struct {
        const char* text;
        const char* name;
        std::vector<std::string> parameters;
    } cases[] = {{"SetChar( Bob , 2 )", "SetChar", {"Bob", "2"}},
                 {"PlaySFX (\"fight/bell\") twice", "PlaySFX", {"fight/bell"}},
                 {"StopMusic", "StopMusic", {}},
                 {"StopMusic()", "StopMusic", {""}},
                 {"Broken(1", "Broken", {}}};
    for (const auto& [text, name, parameters] : cases) {
        const TextMethodCall call(text);
        EXPECT_EQ(call.Name, name);
        EXPECT_EQ(call.Params, parameters) << text;
    }
    EXPECT_EQ(TextMethodCall("SetChar(Bob, two)").GetParam<int>(1), 0);
    EXPECT_EQ(TextMethodCall("SetChar(Bob)").GetParam<std::string>(1), "");
}

// The keys stand in the text sheets, so they must never change.
TEST(StoryTest, FindsTheTextOfALine) {
    using namespace NarrativeUtil;
    EXPECT_EQ(GetLocIDForText("Ann", "\"Hi there, friend!\""), "!!NAR_ANN_HI_THERE_FRIEND_5B5AB618");
    EXPECT_EQ(GetLocIDForText("", "\u201CWelcome back to the ring, champion of the people!\u201D"),
              "!!NAR_WELCOME_BACK_TO_THE_RING_CHAMPI_C09D2D1A");
    // The texts differ only in a non-ASCII letter, which leaves the whole key unchanged, suffix
    // included.
    EXPECT_EQ(GetLocIDForText("Ann", "Grüße"), GetLocIDForText("Ann", "Gräße"));

    const std::pair<const char*, const char*> written[]{{R"(\u0022Hi\U0021\u0022)", "Hi!"},
                                                        {R"(\uD83C\uDF82 C:\u12 \x41)", R"(🎂 C:\u12 \x41)"}};
    for (const auto& [text, clean] : written) EXPECT_EQ(GetCleanText(text, true), clean);

    const Speech speech = SplitLine("Ann: \"At 8:30.\"");
    EXPECT_EQ(speech.speaker, "Ann");
    EXPECT_EQ(GetLocalizedText(speech.speaker, speech.text), "At 8:30.");
    EXPECT_EQ(GetLocalizedText("Ann", "(sighs) <Well.> (leaves)"), "Well.");
    // Capturing starts here, so the single error belongs to the quotes inside the next text.
    const LogCapture log;
    EXPECT_EQ(GetLocalizedText("Ann", "\"One\" and \"two\""), "One and two");
    EXPECT_THAT(log.errors, SizeIs(1));
}

TEST(StoryTest, ADraftCanBeToldAndTranslated) {
    const std::string draft = R"(// a remark
# SetChar(Ann, 0)
# StopMusic
Ann: "Hi there, friend!"

Ann: "At 8:30."
-> END
Ann: "Never."
)";
    Story story(StoryDraft::Read(draft));
    EXPECT_EQ(story.Continue(), "Ann: \"Hi there, friend!\"");
    EXPECT_THAT(story.GetTags(), ElementsAre("SetChar(Ann, 0)", "StopMusic"));
    EXPECT_THAT(TellAll(story), ElementsAre("Ann: \"At 8:30.\""));

    // Quotes do not count towards the key, so the second draft repeats the first one's. Its words
    // are not counted again: 3, not 6.
    EXPECT_EQ(StoryDraft::ListTexts({{"a.story", "Ann: \"Hi there, friend!\""}, {"b.story", "Ann: Hi there, friend!"}}),
              R"(
* Word Count: 3

*
* a.story
*
!!NAR_ANN_HI_THERE_FRIEND_5B5AB618,"Hi there, friend!"


*
* b.story
*
********
* DUPE * !!NAR_ANN_HI_THERE_FRIEND_5B5AB618,"Hi there, friend!"
********


)");
}

}  // namespace
