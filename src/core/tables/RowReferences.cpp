#include "core/tables/RowReferences.h"

#include "engine/base/Log.h"

void ReportUnknownId(const LoadableData& referrer, std::string_view id) {
    const DataManagerCore* table = referrer.GetParent();
    Log::Error("{}, row \"{}\": unknown id \"{}\"", table ? table->GetFileName() : "No table", referrer.ID, id);
}
