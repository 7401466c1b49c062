#include <gmock/gmock.h>

#include <regex>
#include <set>

#include "engine/files/Assets.h"
#include "support/ProjectFiles.h"

namespace fs = std::filesystem;

namespace {

using Names = std::set<std::string>;

struct Pattern {
    Pattern(const std::string& regex) : matcher(testing::MatchesRegex(regex)) {}
    Pattern(const char* regex) : Pattern(std::string(regex)) {}
    bool Matches(const std::string& text) const { return matcher.Matches(text); }

    testing::Matcher<const std::string&> matcher;
};

struct Source {
    std::vector<std::string> lines;
    Names includes;
    std::string layer;
};

std::string FindLayer(const std::string& file) {
    static const auto layers = [] {
        std::vector<std::pair<std::string, Pattern>> read;
        for (const std::string& line : ReadLines(Assets::GetProjectFolder() / "cmake/layers.txt")) {
            if (!line.starts_with('#'))
                read.emplace_back(line.substr(0, line.find(' ')), line.substr(line.rfind(' ') + 1));
        }
        return read;
    }();
    if (file.starts_with("server/")) return "server";
    return std::ranges::find_if(layers, [&](const auto& layer) { return layer.second.Matches(file); })->first;
}

Source ReadSource(const fs::path& path, const std::string& file) {
    constexpr std::string_view directive = "#include ";
    Source source{.lines = ReadLines(path), .layer = FindLayer(file)};
    for (const std::string& line : source.lines) {
        const size_t start = directive.size() + 1;
        if (line.starts_with(directive))
            source.includes.insert(line.substr(start, line.find_first_of("\">", start) - start));
    }
    return source;
}

/// The files of src/ and server/, by the path with which they are included.
const std::map<std::string, Source>& GetSources() {
    static const auto sources = [] {
        std::map<std::string, Source> read;
        const fs::path& project = Assets::GetProjectFolder();
        for (const auto& [folder, root] :
             {std::pair(project / "src", project / "src"), {project / "server", project}}) {
            for (const fs::path& path : fs::recursive_directory_iterator(folder)) {
                const std::string file = path.lexically_relative(root);
                if (Pattern(".*\\.(h|cpp|inc)").Matches(file)) read[file] = ReadSource(path, file);
            }
        }
        return read;
    }();
    return sources;
}

/// Adds all that `file` includes, also by way of our other headers.
void CollectIncludes(const std::string& file, Names& included) {
    if (!GetSources().contains(file)) return;
    for (const std::string& header : GetSources().at(file).includes) {
        if (included.insert(header).second) CollectIncludes(header, included);
    }
}

/// The name in a line that begins the definition of a class or an enum; empty for any other line.
std::string GetDefinedName(const std::string& line) {
    static const Pattern definition("(class|struct|enum|enum class) (\\[\\[[a-z]+]] )?\\w+( final)?( : .*| \\{.*)?");
    if (!definition.Matches(line)) return {};
    const std::string head = line.substr(0, std::min({line.find(" final"), line.find(" :"), line.find(" {")}));
    return head.substr(head.rfind(' ') + 1);
}

TEST(LayersTest, NoLayerIncludesOneThatItDoesNotLink) {
    const std::map<std::string, Names> linked = {
        {"base", {"base"}},
        {"rules", {"base", "rules"}},
        {"server", {"base", "rules", "server"}},
        {"engine", {"base", "engine"}},
        {"game", {"base", "rules", "engine", "game"}},
    };
    for (const auto& [file, source] : GetSources()) {
        for (const std::string& header : source.includes) {
            if (!GetSources().contains(header)) continue;
            const std::string& layer = GetSources().at(header).layer;
            EXPECT_TRUE(linked.at(source.layer).contains(layer))
                << file << " (" << source.layer << ") includes " << header << " (" << layer << ")";
        }
    }
}

TEST(LayersTest, IncludesPointDownOnly) {
    const struct {
        std::string_view says;
        Pattern files;
        Pattern ourHeadersAllowed;
    } rules[] = {
        {"the engine knows nothing of the game", "engine/.*", "engine/.*"},
        {"the core knows no feature", "core/.*", "(engine|core)/.*"},
        {"resources know no screen and no feature", "resources/.*", "(engine|core|resources)/.*"},
        {"the screen framework knows no feature", "ui/.*", "(engine|core|resources|ui)/.*"},
        {"the way to the server knows no feature", "net/.*", "(engine|core|resources|ui|net)/.*"},
    };
    for (const auto& [file, source] : GetSources()) {
        for (const auto& rule : rules) {
            if (!rule.files.Matches(file)) continue;
            for (const std::string& header : source.includes) {
                EXPECT_TRUE(!GetSources().contains(header) || rule.ourHeadersAllowed.Matches(header))
                    << file << " includes " << header << ", but " << rule.says;
            }
        }
    }
}

/// The floor on which a file stands, from 0 for the lowest.
size_t FindFloor(const std::string& file) {
    static const Pattern floors[] = {
        "(engine|core|resources|ui)/.*",
        "(net|effects|services/(platform|segmentation|analytics))/.*",
        "(profile|superstars|icons)/.*",
        "app/.*",
        "frontend/.*",
        // The server's rooms, and above them what stands in none.
        "server/(frame|http|content|testing)/.*",
        "server/profile/.*",
        "server/(account|players|store)/.*",
        "server/(battle|chat|fightcards)/.*",
        "server/(mail|realtime)/.*",
        "server/pvp/.*",
        "server/factions/.*",
        "server/.*/.*",
        "server/.*",
        // The game's features, which may call each other.
        ".*",
    };
    return std::ranges::find_if(floors, [&](const Pattern& files) { return files.Matches(file); }) - floors;
}

/// Everybody may include what needs no scene, and the interfaces by which a feature's neighbours know it.
bool IsForEverybody(const std::string& header) {
    static const Pattern interfaces(".*/I[A-Z][A-Za-z]*\\.h");
    const std::string& layer = GetSources().at(header).layer;
    return layer == "base" || layer == "rules" || interfaces.Matches(header);
}

// The list beside this test holds the includes that still point up. None may be added, and whoever gets rid of one
// takes it out.
TEST(LayersTest, UpwardIncludesBecomeFewer) {
    Names upward;
    for (const auto& [file, source] : GetSources()) {
        for (const std::string& header : source.includes) {
            const bool isOurs = GetSources().contains(header) && !IsForEverybody(header);
            if (isOurs && FindFloor(header) > FindFloor(file)) upward.insert(file + ' ' + header);
        }
    }
    const std::vector<std::string> lines =
        ReadLines(Assets::GetProjectFolder() / "tests/architecture/upward-includes.txt");
    const Names listed(lines.begin(), lines.end());
    for (const std::string& include : upward) {
        EXPECT_TRUE(listed.contains(include))
            << include << ": the header stands on a higher floor; let the feature register what is needed here, or "
            << "ask its interface";
    }
    for (const std::string& include : listed)
        EXPECT_TRUE(upward.contains(include)) << include << ": that is mended; take it out of upward-includes.txt";
}

TEST(LayersTest, CostlyHeadersDoNotSpread) {
    const struct {
        std::string_view says;
        Pattern files;
        Pattern forbidden;
    } rules[] = {
        {"the engine's headers keep Boost.JSON out", "engine/.*\\.h", "boost/json.*"},
        {"Beast takes over a minute for each source that sees it", ".*\\.h", "boost/beast.*"},
        {"a new gate or tuning key must not rebuild every screen", "([^c]|c[^o]).*\\.h",
         "core/(gates/FeatureGate.h|params/MiscParamsKeys.inc)"},
    };
    for (const auto& [file, source] : GetSources()) {
        Names included;
        if (file.ends_with(".h")) CollectIncludes(file, included);
        for (const auto& rule : rules) {
            if (!rule.files.Matches(file)) continue;
            for (const std::string& header : included) {
                EXPECT_FALSE(rule.forbidden.Matches(header)) << file << " reaches " << header << ", but " << rule.says;
            }
        }
    }
}

TEST(LayersTest, NoFeatureIncludesAnotherFeaturesScreen) {
    for (const auto& [file, source] : GetSources()) {
        for (const std::string& header : source.includes) {
            const size_t screens = header.find("/screens/");
            if (screens == std::string::npos || header.starts_with("ui/")) continue;
            EXPECT_TRUE(file.starts_with(header.substr(0, screens + 1)))
                << file << " includes " << header << "; open a screen by its short name";
        }
    }
}

// The linker takes two classes of one name for the same, and gives one of them the other's inline functions.
TEST(LayersTest, NoGlobalClassIsDefinedTwice) {
    std::map<std::string, std::string> definedIn;
    for (const auto& [file, source] : GetSources()) {
        int namespaces = 0;
        for (const std::string& line : source.lines) {
            if (line.starts_with("namespace ") && line.ends_with('{')) ++namespaces;
            if (line.starts_with("}  // namespace")) --namespaces;
            const std::string name = namespaces == 0 ? GetDefinedName(line) : "";
            if (name.empty()) continue;
            const auto [first, isNew] = definedIn.emplace(name, file);
            EXPECT_TRUE(isNew) << name << " is defined in " << first->second << " and in " << file;
        }
    }
    EXPECT_EQ(definedIn["Component"], "engine/scene/Component.h");
}

/// The name in a line that defines a class, a variable or another name for a type; for a function, with the types of
/// its parameters. It is empty for any other line.
std::string GetLocalName(const std::string& line) {
    static const std::regex function("[^ (=]+ [^(=]*?(\\w+\\(.*(?:,|\\)(?= \\{)))(?: \\{.*)?");
    static const std::regex parameterName(" \\w+(?=[,)])");
    static const std::regex variable("(?!using enum )[^ (=]+ [^(={]*?(\\w+)(?:\\[.*\\])?(?: = .*|\\{.*|;)");
    std::smatch match;
    if (const std::string name = GetDefinedName(line); !name.empty()) return name;
    if (std::regex_match(line, match, function)) return std::regex_replace(match[1].str(), parameterName, "");
    return std::regex_match(line, match, variable) ? match[1].str() : "";
}

/// What the anonymous namespaces of a source define, with the lines that do.
std::map<std::string, std::string> FindLocalNames(const std::vector<std::string>& source) {
    std::map<std::string, std::string> names;
    bool isLocal = false;
    for (const std::string& line : source) {
        if (line.starts_with("namespace")) isLocal = line == "namespace {";
        if (line.starts_with("}  // namespace")) isLocal = false;
        if (isLocal) names.emplace(GetLocalName(line), line);
    }
    names.erase("");
    return names;
}

// The optimised and the sanitizer build compile each bundle as one source. All builds list them beside their programs.
TEST(LayersTest, FilesOfOneBundleShareNoLocalName) {
    struct Definition {
        std::string line, file;
    };
    std::map<std::pair<std::string, std::string>, Definition> definitions;
    const fs::path listings = fs::read_symlink("/proc/self/exe").replace_filename("bundles");
    for (const fs::path& listing : fs::directory_iterator(listings)) {
        if (listing.extension() != ".txt") continue;
        for (const std::string& entry : ReadLines(listing)) {
            const std::string bundle = listing.stem() / entry.substr(0, entry.find(' '));
            const std::string file = entry.substr(entry.find(' ') + 1);
            for (const auto& [name, line] : FindLocalNames(ReadLines(Assets::GetProjectFolder() / file))) {
                const auto [first, isNew] = definitions.emplace(std::pair(bundle, name), Definition{line, file});
                const bool isSameType = line.starts_with("using ") && line == first->second.line;
                EXPECT_TRUE(isNew || isSameType) << name << " is defined in " << first->second.file << " and in "
                                                 << file << "; name each after what it is for";
            }
        }
    }
    EXPECT_FALSE(definitions.empty());
}

TEST(LayersTest, WhoIsAlwaysANeighbourIsBuilt) {
    std::set<std::string> expected;
    std::string baseLists;
    for (const auto& [file, source] : GetSources()) {
        std::string current;
        for (const std::string& line : source.lines) {
            if (const std::string name = GetDefinedName(line); !name.empty()) current = name;
            if (line.find("presence = Presence::Always") != std::string::npos) expected.insert(current);
            if (line.find("public I") != std::string::npos) baseLists += line + ' ';
        }
    }
    std::ranges::replace(baseLists, ',', ' ');
    EXPECT_TRUE(expected.contains("IAlertService"));
    for (const std::string& name : expected) {
        EXPECT_NE(baseLists.find("public " + name + ' '), std::string::npos) << "Nobody implements " << name;
    }
}

}  // namespace
