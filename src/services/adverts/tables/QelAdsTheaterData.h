#pragma once

#include "core/tables/DataManager.h"

/// One tile of the ad theater, in which the player watches a series of videos, each for a better chest.
class QelAdsTheaterData : public LoadableData {
public:
    std::string Placement;
    /// The tile's place in the series, from 1.
    int Order = -1;
    // These two are text keys.
    std::string DetailText;
    std::string ChestName;
    int Rarity = 0;
    // These are paths of pictures.
    std::string BackgroundImage;
    std::string ChestImage;
    std::string ChestBannerImage;

    void Populate(const JsonObject& row) override;
};

class QelAdsTheaterDataManager : public DataManager<QelAdsTheaterDataManager, QelAdsTheaterData> {
public:
    /// The theater has room for so many tiles.
    static constexpr int mostTiles = 5;

    QelAdsTheaterDataManager() : DataManager("db_AdsTheater.json") {}

    /// How long a series still runs that expires at that time.
    static int64_t GetSecondsLeft(int64_t expirationTime);
    /// The order of the tile to watch next. It is one more than there are tiles when all have been watched, until the
    /// series expires, at `expirationTime` in Unix seconds.
    static int GetActiveAdIndex(int lastWatchedIndex, int64_t expirationTime);

    /// The tile to watch next, or the last one when all have been watched. Null without any tiles.
    const QelAdsTheaterData* FindActiveTile(int lastWatchedIndex, int64_t expirationTime) const;
    int CountTiles() const;
    /// The tiles from the first to the last, without those behind a gap.
    std::vector<const QelAdsTheaterData*> GetTiles() const;
    /// Null for a placement that is not in the theater.
    const QelAdsTheaterData* FindTile(std::string_view placement) const;

private:
    const QelAdsTheaterData* FindTileAt(int order) const;
};
