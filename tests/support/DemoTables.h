#pragma once

#include "core/tables/ContentFolder.h"
#include "core/tables/DataManagerCore.h"
#include "core/tables/Tables.h"

/// Loads every table of the demo game, also those behind a feature gate that is off, and empties them when it goes.
class DemoTables {
public:
    DemoTables() {
        Tables::UnloadAll();
        Tables::LoadAll(ContentFolder::Demo());
        // Loading a table may make another, so this walks a copy.
        for (DataManagerCore* table : Tables::List(DataManagerCore::GetAll())) {
            if (!table->IsWanted()) Tables::Load(*table, ContentFolder::Demo());
        }
    }
    DemoTables(const DemoTables&) = delete;
    ~DemoTables() { Tables::UnloadAll(); }
};
