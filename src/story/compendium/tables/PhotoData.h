#pragma once

#include "core/tables/DataManager.h"

/// A photo that the story gives to the player.
class PhotoData : public LoadableData {
public:
    std::string PhotoTexture;
    std::string ThumbnailTexture;
    /// The key of its caption.
    std::string Description;
    /// The groups of the superstars in it.
    std::vector<std::string> People;

    void Populate(const JsonObject& row) override;
};

class PhotoDataManager : public DataManager<PhotoDataManager, PhotoData> {
public:
    PhotoDataManager() : DataManager("db_BooPhotos.json") {}
};
