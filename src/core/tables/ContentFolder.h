#pragma once

#include <filesystem>

#include "core/tables/TableSource.h"

/// Tables as they are written by hand: `blueprints/db_<Name>.json` below a folder. The table of texts is packed
/// from the sheets `texts/<language code>/<Sheet>.xml`, so that each feature keeps its texts in files of its own.
class ContentFolder : public TableSource {
public:
    explicit ContentFolder(std::filesystem::path root) : root(std::move(root)) {}

    /// The project's `content/`.
    static ContentFolder Demo();

    const std::filesystem::path& GetRoot() const { return root; }
    std::optional<std::string> ReadTable(std::string_view fileName) const override;

private:
    std::string PackTexts() const;

    std::filesystem::path root;
};
