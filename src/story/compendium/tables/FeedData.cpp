/*
 * Turns the rows of the event feed into posts. ParseRows carries the event's id from row to row
 * and stamps it on each post, Populate reads the post's own cells, and GetEvent later finds the
 * posts by that stamp.
 */
#include "story/compendium/tables/FeedData.h"

#include "core/util/Strings.h"
#include "profile/tables/Cells.h"
#include "superstars/tables/PosterData.h"

using Cells::LoadText;

TABLE(FeedDataManager);

void FeedData::Populate(const JsonObject& row) {
    ID = LoadText(row, "ID");
    PostID = LoadText(row, "PostID");
    IsReply = EqualsIgnoringCase(LoadText(row, "a0"), "reply");
    ParentPostID = LoadText(row, "a1");
    Author = LoadText(row, "b0");
    AuthorIcon = LoadText(row, "b1");
    // If the author's cell names a poster, its name and portrait replace both cells. Any other
    // author keeps the texts of the row.
    if (const PosterData* poster = PosterDataManager::Instance().GetData("Poster_" + Author, AllowNull)) {
        Author = poster->Name;
        AuthorIcon = poster->PortraitTexture;
    }
    Text = LoadText(row, "b2");
    for (const std::string& name : Cells::SplitList(LoadText(row, "b3"), ',')) {
        // A name with a slash is taken as a full path. A bare one such as "ring" becomes
        // "UI/Compendium/ring_large".
        const bool isPath = name.find('/') != name.npos;
        Images.push_back(isPath ? name : fmt::format("UI/Compendium/{}_large", name));
    }
    Likes = QZUtils::LoadInt(row, "c0", 0);
    Likeable = QZUtils::GetBoolValue(LoadText(row, "c1"), false);
}

FeedDataManager::FeedDataManager() : DataManager("db_EventFeed.json") {
    // Populate looks up posters while the rows are read, so their table is needed first.
    AddDependency(PosterDataManager::Instance());
}

void FeedDataManager::ParseRows(const JsonArray& jsonRows) {
    std::string eventId;
    ForEachRow(jsonRows, [&](const JsonObject& row) {
        // Known before its first post is read: if that fails, the next rows do not belong to the event above.
        if (const std::string id = Cells::LoadText(row, "ID"); !id.empty()) eventId = id;
        auto post = std::make_unique<FeedData>();
        post->Populate(row);
        // Rows with the ids A, none, none, B belong to A, A, A, B.
        post->EventID = eventId;
        AddToDatabase(std::move(post), row);
    });
}

std::vector<const FeedData*> FeedDataManager::GetEvent(std::string_view eventId) const {
    return FindAll([&](const FeedData& post) { return post.EventID == eventId; });
}
