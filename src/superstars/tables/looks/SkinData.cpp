/*
 * Links each skin to its look, its price and its compensation for a duplicate, and finds skins by
 * look or by wrestler group. The links are plain pointers into the look and currency tables,
 * resolved while a row is read, so those two tables have to be filled first. The boosts for
 * collecting skins form a table of their own, which is reached through the boost group id that a
 * wrestler group carries.
 */
#include "superstars/tables/looks/SkinData.h"

#include "core/tables/RowReferences.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/looks/SkinVisualData.h"

TABLE(SkinDataManager);
TABLE(SkinBoostsDataManager);

namespace {

/// Reads "currency:amount". A currency alone means one unit, and an empty text nothing.
std::pair<const CurrencyData*, int> ReadAmount(const SkinData& skin, std::string_view text) {
    if (text.empty()) return {nullptr, 0};
    const std::vector<std::string> parts = Split(text, ':');
    // "gold:50" gives 50 of that currency, and "gold" gives 1.
    const int amount = parts.size() > 1 ? QZUtils::ParseInvariant<int>(parts[1]) : 1;
    return {FindReferencedRow<CurrencyDataManager>(skin, parts[0]), amount};
}

int GetDisplayOrder(const SkinVisualData& visual) {
    const SkinData* skin = visual.GetSkinData();
    // With -1, a look without a skin sorts ahead of skins whose order is 0 or more.
    return skin ? skin->DisplayOrder : -1;
}

}  // namespace

void SkinData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "SkinID", "");
    SSGroupID = QZUtils::LoadString(row, "SSGroupID", "");
    DisplayOrder = QZUtils::LoadInt(row, "DisplayOrder", 0);
    SkinVisual = SkinVisualDataManager::Instance().GetData(QZUtils::LoadString(row, "SkinVisualsID", ""));
    std::tie(Currency, Cost) = ReadAmount(*this, QZUtils::LoadString(row, "Cost", ""));
    std::tie(DuplicateRewardCurrency, DuplicateRewardValue) =
        ReadAmount(*this, QZUtils::LoadString(row, "DuplicateConversionCurrency", ""));
}

SkinDataManager::SkinDataManager() : DataManager("db_Skins.json") {
    // Populate looks up rows of both tables, so they are declared as dependencies. The group table
    // is not among them, because it is asked only when a query runs.
    AddDependency(CurrencyDataManager::Instance());
    AddDependency(SkinVisualDataManager::Instance());
}

const SkinData* SkinDataManager::Find(const SkinVisualData& skinVisual) const {
    // This relies on every stored skin having a look, since the pointer is followed without a
    // check.
    return Find([&](const SkinData& skin) { return skin.SkinVisual->ID == skinVisual.ID; });
}

std::vector<const SkinData*> SkinDataManager::FindAll(std::string_view ssGroupID) const {
    return FindAll([&](const SkinData& skin) { return skin.SSGroupID == ssGroupID; });
}

std::string SkinDataManager::GetSkinBoostGroupID(std::string_view ssGroupID) const {
    const SSGroupData* group = SSGroupDataManager::Instance().GetData(ssGroupID, AllowNull);
    // AllowNull lets an unknown group id end in an empty result, the same as a group without
    // skins.
    return group && !FindAll(ssGroupID).empty() ? group->SkinBoostGroupID : "";
}

bool SkinDataManager::SortByDisplayOrder(const SkinVisualData* first, const SkinVisualData* second) {
    // The strict comparison makes this fit as a predicate for the standard sorts; two looks with
    // equal order count as equivalent.
    return GetDisplayOrder(*first) < GetDisplayOrder(*second);
}

void SkinBoostsData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "id", "");
    SkinBoostGroupID = QZUtils::LoadString(row, "SkinBoostGroupID", "");
    SkinCount = QZUtils::LoadInt(row, "SkinCount", 1);
    BoostID = QZUtils::LoadString(row, "BoostID", "");
}

std::vector<const SkinBoostsData*> SkinBoostsDataManager::GetBoostsOfGivenBoostGroupID(
    std::string_view boostGroupID) const {
    return FindAll([&](const SkinBoostsData& row) { return row.SkinBoostGroupID == boostGroupID; });
}
