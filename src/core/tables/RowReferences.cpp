#include "core/tables/RowReferences.h"

#include "engine/base/Log.h"

void ReportUnknownId(const LoadableData& referrer, std::string_view id) {
    const std::string file = referrer.GetParent() ? referrer.GetParent()->GetFileName() + ", " : "";
    Log::Error("{}row \"{}\": unknown id \"{}\"", file, referrer.ID, id);
}
