#include "services/adverts/tables/QelAdsTheaterData.h"

#include <algorithm>

#include "core/json/FieldReaders.h"
#include "core/time/LastTime.h"
#include "services/adverts/tables/QelAdRewardsData.h"

TABLE(QelAdsTheaterDataManager);

void QelAdsTheaterData::Populate(const JsonObject& row) {
    using namespace QZUtils;
    ID = LoadString(row, "ID", "");
    Placement = LoadString(row, "Placement", "Invalid");
    Order = LoadInt(row, "Order", -1);
    DetailText = LoadString(row, "DetailText", "");
    ChestName = LoadString(row, "ChestName", "");
    Rarity = LoadInt(row, "Rarity", 0);
    BackgroundImage = "UI/Backgrounds/" + LoadString(row, "BackgroundImage", "");
    ChestImage = "UI/AdTheater/Chests/" + LoadString(row, "ChestImage", "");
    ChestBannerImage = "UI/AdTheater/" + LoadString(row, "ChestBannerImage", "");
}

// A series lasts as long as the time frame of its first placement.
int64_t QelAdsTheaterDataManager::GetSecondsLeft(int64_t expirationTime) {
    constexpr int64_t secondsPerHour = 60 * 60;
    const QelAdsTheaterData* first = Instance().FindTileAt(1);
    const auto* row = first ? QelAdRewardsDataManager::Instance().GetRewards(first->Placement) : nullptr;
    const GRAdsPlacementInfo limits = row ? row->limits : GRAdsPlacementInfo();
    return QZUtils::GetSecondsLeft(expirationTime, limits.rateTimeInHours * secondsPerHour);
}

int QelAdsTheaterDataManager::GetActiveAdIndex(int lastWatchedIndex, int64_t expirationTime) {
    return GetSecondsLeft(expirationTime) > 0 ? std::clamp(lastWatchedIndex, 0, mostTiles) + 1 : 1;
}

const QelAdsTheaterData* QelAdsTheaterDataManager::FindActiveTile(int lastWatchedIndex, int64_t expirationTime) const {
    const int count = CountTiles();
    return count == 0 ? nullptr : FindTileAt(std::min(GetActiveAdIndex(lastWatchedIndex, expirationTime), count));
}

int QelAdsTheaterDataManager::CountTiles() const {
    int count = 0;
    while (count < mostTiles && FindTileAt(count + 1)) ++count;
    return count;
}

std::vector<const QelAdsTheaterData*> QelAdsTheaterDataManager::GetTiles() const {
    std::vector<const QelAdsTheaterData*> tiles;
    for (int order = 1; order <= CountTiles(); ++order) tiles.push_back(FindTileAt(order));
    return tiles;
}

const QelAdsTheaterData* QelAdsTheaterDataManager::FindTileAt(int order) const {
    return Find([order](const QelAdsTheaterData& row) { return row.Order == order; });
}

const QelAdsTheaterData* QelAdsTheaterDataManager::FindTile(std::string_view placement) const {
    return Find([placement](const QelAdsTheaterData& row) { return row.Placement == placement; });
}
