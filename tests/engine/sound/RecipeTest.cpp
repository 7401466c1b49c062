/*
 * Reads recipes for synthesised sounds and checks the notes and complaints that come out, then the
 * samples made from them. ReadWithPart wraps one part in a fixed recipe, so a case states just
 * what it varies. The last test goes through the game's own sound files instead and needs them
 * among the assets.
 */
#include "engine/sound/Recipe.h"

#include <gmock/gmock.h>

#include "engine/files/Assets.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/Synthesiser.h"

namespace {

// At tempo 120 a beat lasts half a second. Phrase a leads to b, and flute is the one known
// instrument; a part can put its own b in place of the shared one.
Recipe ReadWithPart(std::string_view part) {
    const std::string text = fmt::format(
        R"({{"seconds": 1, "peak": 0.5, "tempo": 120, "phrases": {{"a": "$b", "b": "C1"}}, "parts": [{{{}}}]}})", part);
    return Recipe::Read(JsonDocument::Parse(text).GetRoot(), JsonDocument::Parse(R"({"flute": [{}]})").GetRoot());
}

TEST(RecipeTest, ReadsTheNotation) {
    const Recipe recipe = ReadWithPart(R"("play": "flute", "hold": 0.5, "transpose": 12, "phrases": {"b": "Bb3>F#3:4!"},
                                          "notes": ["C4:2 -:1 E4+G4 |", "$a |"])");
    using testing::FieldsAre;
    // C4 is 60, raised by 12 to 72; its two beats last one second, and hold 0.5 sounds half of
    // that. A beat of rest puts the chord at 1.5. $a leads to the part's own b, a slide from 70 to
    // 66 over four beats from 2 on, louder through its mark.
    EXPECT_THAT(recipe.parts[0].notes,
                testing::ElementsAre(FieldsAre(0, 0.5, 72, 72, 1), FieldsAre(1.5, 0.25, 76, 76, 1),
                                     FieldsAre(1.5, 0.25, 79, 79, 1), FieldsAre(2, 1, 70, 66, testing::Gt(1))));
}

TEST(RecipeTest, SaysWhatIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {R"("play": "kazoo", "notes": "C4")", "kazoo"},
        {R"("play": "flute", "notes": "H4")", "H4"},
        {R"("play": "flute", "notes": "C4:long")", "long"},
        {R"("play": "flute", "notes": "C4:3 |")", "bar line"},
        {R"("play": "flute", "notes": "$c")", "no phrase"},
        {R"("play": "flute", "notes": "$a", "phrases": {"b": "$a"})", "contains itself"},
    };
    for (const auto& [part, complaint] : cases) {
        EXPECT_THAT([&] { ReadWithPart(part); }, testing::ThrowsMessage<std::exception>(testing::HasSubstr(complaint)));
    }
}

TEST(RecipeTest, ANoteHasItsPitchAndTheRecipesPeak) {
    const Samples samples = Synthesise(ReadWithPart(R"("play": "flute", "notes": "A4:2")"));
    int periods = 0;
    // A4 swings 440 times a second. Counting its upward crossings of zero over half of the one
    // second gives 220.
    for (size_t i = 1; i < samples.values.size() / 2; ++i)
        periods += samples.values[i - 1] < 0 && samples.values[i] >= 0;
    EXPECT_NEAR(periods, 220, 1);
    EXPECT_NEAR(std::ranges::max(samples.values), INT16_MAX / 2, 10);
}

/// A click is a step, from the last sample to the first, that is far larger than the steps before it.
bool ClicksWhenRepeated(const Samples& samples) {
    const std::vector<int16_t>& values = samples.values;
    const size_t last = values.size() - samples.channels;
    // Starts at 16 so that a sound fading to almost nothing is not blamed for a tiny step.
    int usualStep = 16;
    for (size_t i = last - 200; i <= last; ++i) {
        usualStep = std::max(usualStep, std::abs(values[i] - values[i - samples.channels]));
    }
    return std::abs(values[0] - values[last]) > 2 * usualStep;
}

TEST(RecipeTest, EverySoundOfTheGameIsHeardAndHasCleanEnds) {
    for (const std::string_view folder : {"ui", "board", "fight", "story", "BGM"}) {
        const std::vector<std::string> files = Assets::List(fmt::format("sounds/{}", folder), ".json");
        EXPECT_FALSE(files.empty());
        for (const std::filesystem::path file : files) {
            SCOPED_TRACE(file);
            const AudioClip clip = AudioClip::Load(fmt::format("{}/{}", folder, file.stem().string()));
            ASSERT_TRUE(clip);
            const std::shared_ptr<const Samples> samples = clip.WaitForSamples();
            EXPECT_NEAR(samples->GetSeconds(), clip.GetLength(), 0.001);
            EXPECT_TRUE(std::ranges::any_of(samples->values, [](int16_t value) { return value > INT16_MAX / 20; }));
            EXPECT_FALSE(ClicksWhenRepeated(*samples));
        }
    }
}

}  // namespace
