#include <gmock/gmock.h>

#include <fstream>

#include "engine/files/Assets.h"

namespace fs = std::filesystem;

namespace {

using Paths = std::set<std::string>;

fs::path GetSourceFolder() {
    return Assets::GetProjectFolder() / "src";
}

/// Adds all that `file` includes, also by way of our other headers.
void CollectIncludes(const std::string& file, Paths& included) {
    constexpr std::string_view directive = "#include ";
    std::ifstream source(GetSourceFolder() / file);
    for (std::string line; std::getline(source, line);) {
        if (!line.starts_with(directive)) continue;
        const size_t start = directive.size() + 1;
        const std::string header = line.substr(start, line.find_first_of("\">", start) - start);
        if (included.insert(header).second) CollectIncludes(header, included);
    }
}

struct Pattern {
    Pattern(const char* regex) : matcher(testing::MatchesRegex(regex)) {}
    bool Matches(const std::string& path) const { return matcher.Matches(path); }

    testing::Matcher<const std::string&> matcher;
};

struct Rule {
    std::string_view says;
    Pattern files;
    Pattern exceptFiles;
    Pattern ourHeadersAllowed;
    Pattern libraryHeadersForbidden;
};

TEST(LayersTest, IncludesPointDownOnly) {
    const Rule rules[] = {
        {"the engine knows nothing of the game", "engine/.*", "-", "engine/.*", "-"},
        {"the engine's headers keep Boost.JSON out", "engine/.*\\.h", "-", ".*", "boost/json.*"},
        {"base and routines need no scene", "engine/(base|routines)/.*", "-", "engine/(base|routines)/.*", "-"},
        {"the core knows no feature", "core/.*", "-", "(engine|core)/.*", "-"},
        {"the board's rules need no scene", "battle/(board|rules)/.*", "battle/board/view/.*",
         "(engine/(base|routines|files)|core|battle/(board|rules))/.*", "-"},
    };
    for (const fs::path& entry : fs::recursive_directory_iterator(GetSourceFolder())) {
        const std::string file = entry.lexically_relative(GetSourceFolder());
        Paths included;
        if (fs::is_regular_file(entry)) CollectIncludes(file, included);
        for (const Rule& rule : rules) {
            if (!rule.files.Matches(file) || rule.exceptFiles.Matches(file)) continue;
            for (const std::string& header : included) {
                const bool allowed = fs::is_regular_file(GetSourceFolder() / header)
                                         ? rule.ourHeadersAllowed.Matches(header)
                                         : !rule.libraryHeadersForbidden.Matches(header);
                EXPECT_TRUE(allowed) << file << " reaches " << header << ", but " << rule.says;
            }
        }
    }
}

}  // namespace
