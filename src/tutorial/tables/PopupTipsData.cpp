#include "tutorial/tables/PopupTipsData.h"

#include "superstars/tables/TextColumns.h"

TABLE(PopupTipsDataManager);

void PopupTipsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "TipID", "");
    TipCode = QZUtils::LoadString(row, "TipCode", "");
    TipValue = QZUtils::LoadInt(row, "TipValue", 0);
    Title = QZUtils::LoadString(row, "Title", "");
    Description = QZUtils::LoadString(row, "Description", "");
    TipImage = PictureIn("UI/PopUpTips/", QZUtils::LoadString(row, "TipImage", ""));
}
