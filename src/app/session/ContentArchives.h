#pragma once

#include "battle/board/tables/LevelData.h"
#include "core/codecs/ZipArchive.h"
#include "core/tables/TableSource.h"

/// The game's content as the server has handed it out. What has not arrived yet reads as empty. For developers, a table
/// in the user's folder `Blueprints/` takes the place of the server's.
class ContentArchives : public TableSource, public LevelArchive {
public:
    std::optional<ZipArchive> blueprints;
    /// A table of a variant replaces that of `blueprints` as a whole. Of two variants, the later one wins.
    std::vector<ZipArchive> variants;
    std::optional<ZipArchive> localization;
    std::optional<ZipArchive> levels;

    std::optional<std::string> ReadTable(std::string_view fileName) const override;
    /// Warns of a file that the levels archive lacks.
    std::string GetCachedLevelJson(std::string_view entryName) const override;
};
