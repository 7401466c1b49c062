#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Where the tables' texts come from: the archive that the server hands out, or a folder of content.
class TableSource {
public:
    virtual ~TableSource() = default;

    /// The source from which a table is loading now, for rows that name further files. It is null at other times.
    static const TableSource* GetLoading();

    /// The text of a file such as "db_Gems.json"; none when the source does not hold it. Throws if it is damaged.
    virtual std::optional<std::string> ReadTable(std::string_view fileName) const = 0;
};
