/*
 * Reads a wrestler's likes and dislikes, with empty strings as the defaults.
 */
#include "story/compendium/tables/FriendData.h"

TABLE(FriendDataManager);

void FriendData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    Likes = QZUtils::LoadString(row, "Likes", "");
    Dislikes = QZUtils::LoadString(row, "Dislikes", "");
}
