/*
 * Gathers references that lead nowhere in two lists in memory, one for rows and one for asset
 * bundles, and writes each to its own CSV file on request. Saving does not empty the lists, so a
 * later save holds the earlier entries as well.
 */
#include "core/tables/DataErrorLog.h"

#include <fmt/ranges.h>

#include "core/tables/DataManagerCore.h"
#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"

namespace {

using Rows = std::vector<std::vector<std::string>>;

// The headings are the first row of each list, so a file saved without any errors still has them.
Rows dataErrors{{"SOURCE ID", "SOURCE FILE", "REFERENCE ID", "REFERENCE FILE"}};
Rows odbErrors{{"SOURCE ID", "SOURCE FILE", "BUNDLE_TYPE", "ASSET_BUNDLE_NAME"}};

std::string GetFileOf(const LoadableData& row) {
    // A row without a parent gives an empty cell, which keeps the later columns in place.
    return row.GetParent() ? row.GetParent()->GetFileName() : "";
}

void SaveLogToCSV(const Rows& rows, const std::filesystem::path& file) {
    std::string text;
    for (const auto& cells : rows) text += fmt::format("{}\n", fmt::join(cells, ","));
    if (!WriteFileAtomically(file, text)) Throw("{} cannot be written", file.string());
}

}  // namespace

void DataErrorLog::LogDataError(const LoadableData& source, std::string_view referenceId,
                                std::string_view referenceFile) {
    dataErrors.push_back({source.ID, GetFileOf(source), std::string(referenceId), std::string(referenceFile)});
}

void DataErrorLog::LogODBError(const LoadableData& source, std::string_view assetBundleName) {
    odbErrors.push_back({source.ID, GetFileOf(source), "ODB", std::string(assetBundleName)});
}

void DataErrorLog::SaveErrorLog(const std::filesystem::path& folder) {
    // Throws if the file cannot be written, and the second file is then not attempted.
    SaveLogToCSV(dataErrors, folder / "data_error_log.csv");
    SaveLogToCSV(odbErrors, folder / "data_odb_log.csv");
}
