/*
 * Reports an id without a row in two places: as a line in the log and as an entry in the error
 * list that can be saved as CSV.
 */
#include "core/tables/RowReferences.h"

#include "core/tables/DataErrorLog.h"
#include "engine/base/Log.h"

void ReportUnknownId(const LoadableData& referrer, std::string_view id, std::string_view wantedFile) {
    const std::string file = referrer.GetParent() ? referrer.GetParent()->GetFileName() + ", " : "";
    Log::Error("{}row \"{}\": unknown id \"{}\"", file, referrer.ID, id);
    DataErrorLog::LogDataError(referrer, id, wantedFile);
}
