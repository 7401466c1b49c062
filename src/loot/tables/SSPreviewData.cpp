/*
 * Fills the rows of the preview table from JSON, builds a single row from a superstar's form, and
 * selects rows either by the server's clock or by their set. The two selections are independent: a
 * timed row is found whatever its set, and a row of the default set whatever its dates.
 */
#include "loot/tables/SSPreviewData.h"

#include "core/time/ServerClock.h"
#include "superstars/tables/WrestlerData.h"

TABLE(SSPreviewDataManager);

void SSPreviewData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    WrestlerGroupID = QZUtils::LoadString(row, "WrestlerGroupID", "");
    Stars = QZUtils::LoadInt(row, "Stars", 0);
    SalesText1 = QZUtils::LoadString(row, "SalesText1", "");
    SalesText2 = QZUtils::LoadString(row, "SalesText2", "");
    SalesText3 = QZUtils::LoadString(row, "SalesText3", "");
    DeeplinkUri = QZUtils::LoadString(row, "DeepLink", "");
    SetID = QZUtils::LoadString(row, "SetID", defaultSet);
    SetPriority = QZUtils::LoadInt(row, "SetPriority", 0);
    StartTime = QZUtils::LoadDateTime(row, "StartTime");
    EndTime = QZUtils::LoadDateTime(row, "EndTime");
}

SSPreviewData SSPreviewData::GeneratePreviewDataFromSSID(const WrestlerData& form) {
    SSPreviewData preview;
    // The prefix keeps this id apart from the form's own. The dates stay at `zeroDateTime` and the
    // texts empty.
    preview.ID = "Custom" + form.ID;
    preview.WrestlerGroupID = form.SSGroupID;
    preview.Stars = form.Rarity;
    return preview;
}

std::vector<const SSPreviewData*> SSPreviewDataManager::GetActivePreviewData() const {
    const DateTime now = QZUtils::ServerTimeUtc();
    // A row whose start equals its end is never active.
    return FindAll([&](const SSPreviewData& row) { return row.StartTime < now && now < row.EndTime; });
}

std::vector<const SSPreviewData*> SSPreviewDataManager::GetDefaultPreviewData() const {
    return FindAll([](const SSPreviewData& row) { return row.SetID == SSPreviewData::defaultSet; });
}
