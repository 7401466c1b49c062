#pragma once

#include "core/tables/DataManager.h"

/// Logs an error that names the file and the row in which an id stands that leads nowhere. `wantedFile` is where the id
/// should be, if that is known.
void ReportUnknownId(const LoadableData& referrer, std::string_view id, std::string_view wantedFile = {});

/// The row of another table that a row names. An empty id gives none; an unknown id gives none and is reported.
template <class Manager>
auto FindReferencedRow(const LoadableData& referrer, std::string_view id) {
    const auto* row = Manager::Instance().GetData(id, AllowNull);
    if (!row && !id.empty()) ReportUnknownId(referrer, id, Manager::Instance().GetFileName());
    return row;
}
