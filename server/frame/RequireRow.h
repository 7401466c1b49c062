#pragma once

#include "core/tables/DataManager.h"
#include "server/frame/Handlers.h"

/// Returns the row that a request names, and refuses the request if the table has none.
template <class Table>
const auto& RequireRow(std::string_view id) {
    const auto* row = Table::Instance().GetData(id, AllowNull);
    if (!row) Refuse(ErrorCode::UnknownId);
    return *row;
}
