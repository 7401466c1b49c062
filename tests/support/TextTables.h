#pragma once

#include <map>

#include "core/tables/TableSource.h"
#include "core/tables/Tables.h"

/// Tables written out in a test, by file name. When it goes, every table is emptied for the next test.
class TextTables : public TableSource {
public:
    using Files = std::map<std::string, std::string, std::less<>>;

    explicit TextTables(Files files = {}) : files(std::move(files)) { Tables::UnloadAll(); }
    ~TextTables() override { Tables::UnloadAll(); }

    std::optional<std::string> ReadTable(std::string_view fileName) const override {
        const auto file = files.find(fileName);
        return file == files.end() ? std::nullopt : std::optional(file->second);
    }

    Files files;
};
