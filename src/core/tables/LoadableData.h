#pragma once

#include <string>

#include "core/json/FieldReaders.h"

class DataManagerCore;

/// Base of a table's row. Its table makes it, fills it once with `Populate` and owns it.
class LoadableData {
public:
    /// A row whose id stays empty is reached by position only.
    std::string ID;

    virtual ~LoadableData() = default;

    /// Reads the row with the field readers. If it throws, the row is reported and left out of the table.
    virtual void Populate(const JsonObject& row) = 0;

    const DataManagerCore* GetParent() const { return parent; }

private:
    friend class DataManagerCore;
    const DataManagerCore* parent = nullptr;
};
