#include <gtest/gtest.h>

#include <filesystem>
#include <regex>
#include <unordered_set>

#include "core/util/Strings.h"
#include "engine/files/Assets.h"
#include "support/ProjectFiles.h"

// The README and the guides in docs/ rot unseen. These tests notice what they name and what is no longer there.

namespace fs = std::filesystem;

namespace {

using Words = std::unordered_set<std::string>;

/// A guide, taken apart.
struct Guide {
    std::string path;
    Words chapters;
    /// The targets of its links, as written.
    std::vector<std::string> links;
    /// What stands in backticks, and each line of its samples.
    std::vector<std::string> code;
};

std::vector<std::string> FindAll(const std::string& text, const std::regex& pattern) {
    const std::sregex_token_iterator begin(text.begin(), text.end(), pattern, 1);
    return {begin, std::sregex_token_iterator()};
}

Guide ReadGuide(const ProjectFile& file) {
    static const std::regex link("\\]\\(([^):]*)\\)"), comment("//.*"), punctuation("[^a-z0-9_ -]"),
        backticks("`([^`]+)`");
    // The samples of these two are built.
    const bool isBuilt = file.path.ends_with("/new-feature.md") || file.path.ends_with("/first-screen.md");
    Guide guide{file.path, {}, {}, {}};
    std::string fence;
    for (const std::string& line : file.lines) {
        if (line.starts_with("```")) {
            fence = fence.empty() ? line : "";
        } else if (!fence.empty()) {
            if (!isBuilt) guide.code.push_back(std::regex_replace(line, comment, ""));
        } else {
            if (line.starts_with('#')) {
                const std::string title = ToLower(line.substr(line.find(' ') + 1));
                guide.chapters.insert(ReplaceAll(std::regex_replace(title, punctuation, ""), " ", "-"));
            }
            for (const std::string& target : FindAll(std::regex_replace(line, backticks, ""), link))
                guide.links.push_back(target);
            for (const std::string& piece : FindAll(line, backticks)) guide.code.push_back(piece);
        }
    }
    return guide;
}

void AddNames(std::string_view text, Words& names) {
    for (const std::string_view name : ListNames(text)) names.emplace(name);
}

class GuidesTest : public testing::Test {
protected:
    GuidesTest() {
        for (const ProjectFile& file : ReadGuides()) guides.push_back(ReadGuide(file));
    }

    std::vector<Guide> guides;
};

TEST_F(GuidesTest, EachLinkLeadsToAChapter) {
    std::map<fs::path, Words> chapters;
    for (const Guide& guide : guides) chapters[guide.path] = guide.chapters;
    for (const Guide& guide : guides) {
        for (const std::string& link : guide.links) {
            const std::vector<std::string> parts = Split(link, '#');
            const fs::path folder = fs::path(guide.path).parent_path();
            const fs::path target = parts[0].empty() ? fs::path(guide.path) : (folder / parts[0]).lexically_normal();
            EXPECT_TRUE(fs::exists(Assets::GetProjectFolder() / target)) << guide.path << " links to " << link;
            EXPECT_TRUE(parts.size() < 2 || chapters[target].contains(parts[1])) << guide.path << " links to " << link;
        }
    }
}

TEST_F(GuidesTest, EachNameAndPathIsOneOfTheProject) {
    const std::array roots = {"src", "server", "tests", "bench", "assets", "content"};
    Words names, folders(roots.begin(), roots.end());
    std::string paths;
    for (const char* root : roots) {
        for (const ProjectFile& file : ReadProjectFiles(root)) {
            for (const std::string& line : file.lines) AddNames(line, names);
        }
        for (const auto& entry : fs::recursive_directory_iterator(Assets::GetProjectFolder() / root)) {
            paths += '/' + entry.path().lexically_relative(Assets::GetProjectFolder()).string();
            paths += entry.is_directory() ? "/\n" : "\n";
            if (entry.is_directory()) folders.insert(entry.path().filename());
        }
    }
    AddNames(paths, names);

    // A word with a capital inside is a name of ours. What a guide leaves open, or invents about belts and fans, is
    // not.
    static const std::regex openOrInvented("\\.\\.\\.|\\*|NAME|[Bb]elt|[Ff]an"),
        ourName("[A-Z]+[a-z0-9]+[A-Z][A-Za-z0-9]*"), ourPath("([a-z]+)/[\\w./-]*(/|\\.h|\\.cpp|\\.play)");
    for (const Guide& guide : guides) {
        for (const std::string& code : guide.code) {
            if (std::regex_search(code, openOrInvented)) continue;
            Words named;
            AddNames(code, named);
            for (const std::string& name : named)
                EXPECT_TRUE(names.contains(name) || !std::regex_match(name, ourName))
                    << guide.path << " names " << name;
            std::smatch match;
            if (!std::regex_match(code, match, ourPath) || !folders.contains(match[1])) continue;
            EXPECT_NE(paths.find('/' + code), std::string::npos) << guide.path << " names " << code;
        }
    }
}

}  // namespace
