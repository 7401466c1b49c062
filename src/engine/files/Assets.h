#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Hold.h"
#include "engine/base/JsonView.h"
#include "engine/base/Log.h"

/// The program's files by a path like "art/gems/red.svg". Several folders can hold them: the one that was added
/// last is asked first, the program's own assets/ last.
class Assets {
public:
    /// The folder that holds assets/ and content/, found from where the program lies.
    static const std::filesystem::path& GetProjectFolder();
    static Hold AddRoot(std::filesystem::path folder);
    /// For plays: `isHidden` is asked for each file that is looked for, on any thread. A hidden one counts as missing.
    static Hold Watch(std::function<bool(std::string_view path)> isHidden);

    /// False for an absolute path and for one that climbs with "..".
    static bool StaysInsideRoot(std::string_view path);
    /// Nothing for a path that does not exist or that leads out of the roots.
    static std::optional<std::filesystem::path> Find(std::string_view path);
    /// Both throw when the file is missing.
    static std::string ReadText(std::string_view path);
    static JsonDocument ReadJson(std::string_view path);
    /// Nothing if the file is missing or no JSON, which is reported.
    static std::optional<JsonDocument> TryReadJson(std::string_view path);
    /// The paths of all files in and below `folder` that end in `extension`: those of the program's own assets/ first,
    /// then those of each folder that was added, and sorted within each. A file in several folders is the last one's.
    static std::vector<std::string> List(std::string_view folder, std::string_view extension);

    /// Logs what is missing or faulty in the files, once. Whoever reads them then goes on without that one thing. It is
    /// an error, because somebody must mend it, but only a warning while faults are expected.
    template <class... Args>
    static void Report(fmt::format_string<Args...> format, Args&&... args) {
        ReportText(fmt::vformat(format, fmt::make_format_args(args...)));
    }
    static Hold ExpectFaults();
    /// Shows what a faulty file does: while held, `path` has these bytes, or is missing if there are none. Faults are
    /// then expected. What was read before is not read again.
    static Hold Damage(const std::string& path, const std::optional<std::string>& bytes);

private:
    static void ReportText(std::string text);
};
