/*
 * Gathers the names that guides use for columns, together with the tables each may belong to.
 * ReadGuideColumns hands the lines of a guide in order to a GuideReader of its own, which
 * remembers the tables of the chapter, those of the current row or paragraph, and whether a list
 * of columns is under way. GetFiles must be asked before the next line is read, since that line
 * may change the answer.
 */
#include "content/GuideColumns.h"

#include <fmt/core.h>

#include <regex>

#include "core/util/Strings.h"
#include "support/ProjectFiles.h"

namespace {

using Names = std::set<std::string>;

Names FindFiles(const std::string& text) {
    static const std::regex table("db_\\w+");
    Names files;
    for (std::sregex_iterator match(text.begin(), text.end(), table), end; match != end; ++match)
        files.insert(match->str() + ".json");
    return files;
}

/// Guides shorten names, as in `Cost_1`, `_2`, and leave parts of them open, as in `Cost_<n>`.
Names FindNames(const std::string& text) {
    // The open parts become "*": `Cost_<n>` turns into "Cost_*", `_Count` into "*_Count" and
    // `Cost_` into "Cost*". What remains must have at least one letter and must not begin with
    // "db_", or it is not taken for a column.
    static const std::regex openPart("<\\w+>|\\.\\.\\.|^(?=_)|_$"), name("(?!db_)[\\w*]*[A-Za-z][\\w*]*");
    Names names;
    const std::vector<std::string> pieces = Split(text, '`');
    // After the split at backticks, the pieces with odd indexes are those inside a pair.
    for (size_t i = 1; i < pieces.size(); i += 2) {
        const std::string word = std::regex_replace(pieces[i], openPart, "*");
        if (std::regex_match(word, name)) names.insert(word);
    }
    return names;
}

/// Walks a guide line by line, and knows which tables each line is about.
class GuideReader {
public:
    Names ReadColumns(const std::string& line, bool isForDesigners) {
        if (!line.starts_with('|')) return ReadProse(line, isForDesigners);
        // An escaped bar belongs to a cell's text, so it has to go before the bars split the line.
        const std::vector<std::string> cells = SplitTrimmed(ReplaceAll(line, "\\|", " "), '|');
        if (cells[1] == "column" || cells[1] == "key") isList = true;
        // A row of neither kind leaves the files as they were, and so counts for the tables of the
        // row before it.
        if (isList)
            files = chapterFiles;
        else if (IsAboutTable(line))
            files = FindFiles(line);
        return files.empty() ? Names() : FindNames(cells[isList ? 1 : 2]);
    }

    /// Of the row or paragraph that was read last.
    const Names& GetFiles() const { return files; }

private:
    static bool IsAboutTable(const std::string& line) {
        static const std::regex begin("[|*` ]*(A row of )?db_.*");
        return std::regex_match(line, begin);
    }

    Names ReadProse(const std::string& line, bool isForDesigners) {
        isList = false;
        // Clearing comes before merging, so that tables named in the heading itself belong to the
        // new chapter.
        if (line.starts_with('#')) chapterFiles.clear();
        chapterFiles.merge(FindFiles(line));
        if (line.empty()) files.clear();
        if (IsAboutTable(line) || !files.empty()) files.merge(FindFiles(line));
        return isForDesigners && !files.empty() ? FindNames(line) : Names();
    }

    Names chapterFiles, files;
    bool isList = false;
};

}  // namespace

std::vector<GuideColumn> ReadGuideColumns() {
    std::vector<GuideColumn> columns;
    for (const ProjectFile& guide : ReadGuides()) {
        GuideReader reader;
        for (size_t i = 0; i < guide.lines.size(); ++i) {
            for (const std::string& name : reader.ReadColumns(guide.lines[i], guide.path.starts_with("docs/content/")))
                columns.push_back({fmt::format("{}, line {}", guide.path, i + 1), reader.GetFiles(), name});
        }
    }
    return columns;
}
