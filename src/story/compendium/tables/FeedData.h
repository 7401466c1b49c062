#pragma once

#include "core/tables/DataManager.h"

/// A post of the wrestlers' feed, or an answer to one. The rows of one event stand together, and only the first of
/// them names the event.
class FeedData : public LoadableData {
public:
    /// The story publishes all posts of an event at once.
    std::string EventID;
    std::string PostID;
    bool IsReply = false;
    /// The post that is answered. It may be empty for an answer to the post above it.
    std::string ParentPostID;
    /// A text key, as is the text.
    std::string Author;
    std::string AuthorIcon;
    std::string Text;
    std::vector<std::string> Images;
    /// How many others like it.
    int Likes = 0;
    bool Likeable = false;

    void Populate(const JsonObject& row) override;
};

class FeedDataManager : public DataManager<FeedDataManager, FeedData> {
public:
    FeedDataManager();

    /// In file order; empty for an unknown event.
    std::vector<const FeedData*> GetEvent(std::string_view eventId) const;

private:
    void ParseRows(const JsonArray& jsonRows) override;
};
