#include <gmock/gmock.h>

#include <map>
#include <set>

#include "engine/files/Assets.h"
#include "support/ProjectFiles.h"

namespace {

/// The name in the line that begins an operation's declaration or definition; empty for any other line. The formatter
/// puts a type and a blank before such a name, and no call has those.
std::string_view FindDeclaredOperation(std::string_view line) {
    static const testing::Matcher<const std::string&> declaration = testing::MatchesRegex(
        " *(\\[\\[[a-z]+]] )?([A-Za-z_]\\w*(::\\w+)*(<.*>)?[*&]* )+([A-Za-z0-9_:<>]*::)?[A-Z]\\w*");
    static const testing::Matcher<const std::string&> call =
        testing::MatchesRegex(".* (return|co_return|co_await|throw|else) [^ ]+");
    const std::string_view head = line.substr(0, line.find('('));
    const std::string_view name = head.substr(head.find_last_of(" :") + 1);
    if (head == line || name.empty() || !std::isupper(static_cast<unsigned char>(name[0]))) return {};
    return declaration.Matches(std::string(head)) && !call.Matches(std::string(head)) ? name : std::string_view();
}

/// The menu or badge that a line with these names makes known; empty for any other line.
std::string_view FindMenuOrBadge(std::string_view line, const std::vector<std::string_view>& names) {
    const bool isOne = names.size() > 1 && (names[0] == "MENU" || names[0].ends_with("BADGE"));
    return isOne && line.starts_with(names[0]) ? names[1] : std::string_view();
}

/// The operations in headers whose names stand nowhere but where they are declared and defined, each after its header.
/// What a template or a table names counts as called, and so does every operation that shares its name with one that
/// is. A misspelled menu or badge is found in the same way: nothing else has its name.
std::set<std::string> ListUncalledOperations() {
    std::map<std::string, std::set<std::string>, std::less<>> places;
    std::set<std::string, std::less<>> called;
    for (const char* folder : {"src", "server", "assets", "content"}) {
        for (const ProjectFile& file : ReadProjectFiles(folder)) {
            const std::string fileName = std::filesystem::path(file.path).filename();
            for (const std::string& line : file.lines) {
                if (line.starts_with("#include")) continue;
                const std::vector<std::string_view> names = ListNames(line);
                const std::string_view menu = FindMenuOrBadge(line, names);
                const std::string_view declared = menu.empty() ? FindDeclaredOperation(line) : menu;
                if (!menu.empty() || (!declared.empty() && fileName.ends_with(".h")))
                    places[std::string(declared)].insert(fileName);
                for (const std::string_view name : names) {
                    if (name.data() != declared.data() && !called.contains(name)) called.emplace(name);
                }
            }
        }
    }
    std::set<std::string> uncalled;
    for (const auto& [operation, fileNames] : places) {
        if (called.contains(operation)) continue;
        for (const std::string& fileName : fileNames) uncalled.insert(fileName + ' ' + operation);
    }
    return uncalled;
}

TEST(UncalledOperationsTest, TheyBecomeFewer) {
    const std::set<std::string> uncalled = ListUncalledOperations();
    std::set<std::string> listed;
    for (const std::string& line :
         ReadLines(Assets::GetProjectFolder() / "tests/architecture/uncalled-operations.txt")) {
        if (!line.starts_with('#')) listed.insert(line);
    }
    for (const std::string& operation : uncalled) {
        EXPECT_TRUE(listed.contains(operation))
            << operation << ": nothing in the game or the server uses this name, and tests do not count. Use it, take "
            << "it out, or mend its spelling. If it has only moved, let its line in uncalled-operations.txt follow";
    }
    for (const std::string& operation : listed) {
        EXPECT_TRUE(uncalled.contains(operation))
            << operation << ": it is called now, or gone; take it out of uncalled-operations.txt";
    }
}

}  // namespace
