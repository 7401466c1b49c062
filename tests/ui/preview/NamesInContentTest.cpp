#include <map>
#include <regex>
#include <set>

#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "core/text/LanguageSheets.h"
#include "core/text/LocalizationData.h"
#include "engine/files/Assets.h"
#include "engine/templates/Templates.h"
#include "engine/text/ShownKeys.h"
#include "support/ProjectFiles.h"
#include "support/SceneTest.h"
#include "ui/framework/screens/UITemplates.h"

// Text keys and short names are plain strings, so only these tests notice one that leads nowhere.

namespace {

using Texts = StringMap<std::string>;

class NamesInContentTest : public SceneTest {
protected:
    NamesInContentTest() { Tables::Load(LocalizationDataManager::Instance(), ContentFolder::Demo()); }
    ~NamesInContentTest() override { Tables::UnloadAll(); }

    static Texts ReadTexts(LanguageCode language) {
        return LanguageSheets::ReadTexts(language, LocalizationSettings::Load().sheetTitles);
    }

    /// Calls `visit` for each line of the code, the templates and the tables, with "file:line".
    static void VisitLines(
        const std::function<void(const ProjectFile&, const std::string& line, std::string place)>& visit) {
        for (const char* folder : {"src", "server", "assets/templates", "assets/Prefabs", "content"}) {
            for (const ProjectFile& file : ReadProjectFiles(folder)) {
                for (size_t i = 0; i < file.lines.size(); ++i)
                    visit(file, file.lines[i], fmt::format("{}:{}", file.path, i + 1));
            }
        }
    }
};

/// Code may put a key together, ask whether it has a text, or bring a fallback for it.
bool MayBeAbsent(std::string_view before, std::string_view key, std::string_view after) {
    const bool isPrefix = key.ends_with('_') || after.starts_with('{') || after.starts_with("\" +");
    const bool isProbe = before.ends_with("Has(\"") || before.ends_with("Find(\"");
    return isPrefix || isProbe || (before.ends_with("QelLocalization::Get(\"") && after.starts_with("\","));
}

TEST_F(NamesInContentTest, EveryKeyHasAText) {
    const Texts texts = ReadTexts(LanguageCode::EN);
    int found = 0;
    VisitLines([&](const ProjectFile&, std::string_view line, const std::string& place) {
        for (std::string_view key = ShownKeys::FindKey(line); !key.empty(); key = ShownKeys::FindKey(line)) {
            const std::string_view before = line.substr(0, key.data() - line.data());
            line.remove_prefix(before.size() + key.size());
            if (texts.contains(key)) {
                ++found;
            } else if (!MayBeAbsent(before, key, line)) {
                ADD_FAILURE() << place << ": " << key << " has no text";
            }
        }
    });
    EXPECT_GT(found, 0);
}

// Of two, the sheet that is read last would win.
TEST_F(NamesInContentTest, NoKeyHasTwoTexts) {
    const std::regex entry("<entry name=\"([^\"]+)\"");
    std::map<std::string, std::string> sheets;
    for (const LocalizationData* sheet : LocalizationDataManager::Instance().GetDatabase()) {
        if (sheet->languageCode != "EN") continue;
        const std::string& xml = sheet->xmlString;
        for (std::sregex_iterator found(xml.begin(), xml.end(), entry); found != std::sregex_iterator(); ++found) {
            const auto [first, isNew] = sheets.emplace((*found)[1], sheet->sheetTitle);
            EXPECT_TRUE(isNew) << first->first << " stands in " << first->second << " and " << sheet->sheetTitle;
        }
    }
    EXPECT_FALSE(sheets.empty());
}

/// Returns placeholders such as "{0}" and "<timer>", but not the tags of rich text.
std::set<std::string> FindPlaceholders(const std::string& text) {
    static const std::regex placeholder(R"(\{\d\}|<(?!(b|i|nobr)>)\w+>)");
    return {std::sregex_token_iterator(text.begin(), text.end(), placeholder), std::sregex_token_iterator()};
}

TEST_F(NamesInContentTest, EveryLanguageHasTheKeysAndPlaceholdersOfEnglish) {
    const Texts english = ReadTexts(LanguageCode::EN);
    for (const LanguageCode language : {LanguageCode::DE, LanguageCode::JA}) {
        SCOPED_TRACE(GetEnumName(language));
        const Texts texts = ReadTexts(language);
        for (const auto& [key, text] : texts) EXPECT_TRUE(english.contains(key)) << key << " is missing in EN";
        for (const auto& [key, text] : english) {
            const auto translation = texts.find(key);
            if (translation == texts.end()) {
                ADD_FAILURE() << key << " is missing";
            } else {
                EXPECT_EQ(FindPlaceholders(translation->second), FindPlaceholders(text)) << key;
            }
        }
    }
}

/// Returns the text that a source gives to a constant, or nothing if `name` is no such constant.
std::string FindConstant(const ProjectFile& file, const std::string& name) {
    const std::string definition = " " + name + " = \"";
    for (const std::string& line : file.lines) {
        const size_t at = line.find(definition);
        if (at == line.npos) continue;
        const size_t start = at + definition.size();
        return line.substr(start, line.find('"', start) - start);
    }
    return "";
}

TEST_F(NamesInContentTest, EveryPushedNameHasATemplate) {
    const std::regex inCode(
        R"re((?:QueuePush|CreateUIScreenNotice|WarmupScreen|RequireTemplate)\((?:std::string\()?(?:"(\w+)"|(\w+)[,)]))re");
    const std::regex inData(R"re(TemplateName": "(\w+)"|"((?:frontEnd|general|all)_\w+)")re");
    int found = 0;
    VisitLines([&](const ProjectFile& file, const std::string& line, const std::string& place) {
        const bool isData = file.path.ends_with(".json");
        // Searching every line with a pattern would take a minute under the sanitizers.
        const auto mentions = [&](const char* word) { return line.find(word) != line.npos; };
        if (std::ranges::none_of(std::array{"Push(", "Screen", "Template", "\"frontEnd_", "\"general_", "\"all_"},
                                 mentions))
            return;
        for (std::sregex_iterator match(line.begin(), line.end(), isData ? inData : inCode), end; match != end;
             ++match) {
            const std::string second = (*match)[2];
            const std::string name = second.empty() ? (*match)[1] : isData ? second : FindConstant(file, second);
            if (name.empty()) continue;
            ++found;
            EXPECT_TRUE(UITemplates::GetTemplate(name)) << place << ": " << name << " has no template";
        }
    });
    EXPECT_GT(found, 0);
}

// A fault in a template costs a part of it, which players would see only in the moment for which it was made. It is a
// logged error, so it fails this test.
TEST_F(NamesInContentTest, EveryTemplateIsWhole) {
    std::vector<Hold> packages;
    for (const auto& entry :
         std::filesystem::recursive_directory_iterator(Assets::GetProjectFolder() / "content/bundles")) {
        if (entry.is_directory() && entry.path().filename() == "templates")
            packages.push_back(Assets::AddRoot(entry.path().parent_path()));
    }
    constexpr std::string_view folder = "templates/", extension = ".json";
    for (std::string path : Assets::List("templates", extension)) {
        path = path.substr(folder.size(), path.size() - folder.size() - extension.size());
        EXPECT_TRUE(path.starts_with("frames/") || Templates::Find(path)) << path;
    }
    EXPECT_GE(packages.size(), 4u);
}

}  // namespace
