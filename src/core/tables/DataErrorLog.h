#pragma once

#include <filesystem>
#include <string_view>

class LoadableData;

/// What the rows of the tables name and the game lacks, since the program started. The developers' menu saves it for a
/// spreadsheet.
class DataErrorLog {
public:
    /// The file is that in which the id should be; it may be unknown.
    static void LogDataError(const LoadableData& source, std::string_view referenceId, std::string_view referenceFile);
    static void LogODBError(const LoadableData& source, std::string_view assetBundleName);
    /// Replaces "data_error_log.csv" and "data_odb_log.csv".
    static void SaveErrorLog(const std::filesystem::path& folder);
};
