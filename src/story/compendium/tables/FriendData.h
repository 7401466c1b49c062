#pragma once

#include "core/tables/DataManager.h"

/// What the book of friends knows of a wrestler beyond his poster, by the id of his group.
class FriendData : public LoadableData {
public:
    // Both are text keys.
    std::string Likes;
    std::string Dislikes;

    void Populate(const JsonObject& row) override;
};

class FriendDataManager : public DataManager<FriendDataManager, FriendData> {
public:
    FriendDataManager() : DataManager("db_Friends.json") {}
};
