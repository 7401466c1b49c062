/*
 * Fills a photo from its row: both pictures use the same folder, and the people stand in one cell
 * between commas.
 */
#include "story/compendium/tables/PhotoData.h"

#include "profile/tables/Cells.h"
#include "superstars/tables/TextColumns.h"

using Cells::LoadText;

TABLE(PhotoDataManager);

void PhotoData::Populate(const JsonObject& row) {
    ID = LoadText(row, "ID");
    PhotoTexture = PictureIn("UI/Photos/", LoadText(row, "a0"));
    ThumbnailTexture = PictureIn("UI/Photos/", LoadText(row, "a1"));
    Description = LoadText(row, "a3");
    People = Cells::SplitList(LoadText(row, "People"), ',');
}
