/*
 * Parses argument lists into the fixture's fields, which the constructor ties to their options,
 * and checks the help text and the messages for wrong input.
 */
#include "engine/app/CommandLine.h"

#include <gmock/gmock.h>

namespace {

struct CommandLineTest : testing::Test {
    CommandLineTest() {
        line.AddFlag("--headless", "no window", headless);
        line.Add("--frames", "N", "how long", frames);
        line.Add("--page", "NAME", "where", page);
    }

    CommandLine line;
    bool headless = false;
    int frames = 0;
    std::string page;
};

TEST_F(CommandLineTest, SetsWhatIsGivenAndListsAllOptions) {
    // The list starts with the first option, without a program name, and its order need not be
    // that of the declarations.
    line.Parse(std::array{"--frames", "30", "--headless", "--page", "ring"});
    EXPECT_EQ(std::tie(headless, frames, page), std::tuple(true, 30, "ring"));
    EXPECT_THAT(line.GetHelp(), testing::ContainsRegex("--frames N +how long"));
}

TEST_F(CommandLineTest, SaysWhatIsWrong) {
    // Covers an unknown option, a missing value at the end, a number with letters after it, and
    // numbers out of range. The last one is too large for an int and is refused instead of
    // wrapping around.
    const std::pair<std::vector<const char*>, const char*> cases[] = {
        {{"--nope"}, "no option --nope"},           {{"--headless", "--page"}, "--page needs NAME"},
        {{"--frames", "3x"}, "--frames: \"3x\""},   {{"--frames", "0"}, "from 1 on"},
        {{"--frames", "99999999999"}, "from 1 on"},
    };
    for (const auto& wrong : cases) {
        EXPECT_THAT([&] { line.Parse(wrong.first); },
                    testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(wrong.second)));
    }
}

}  // namespace
