#pragma once

#include "server/frame/Database.h"

/// The answers of the last two weeks, for clients that send a request again. They are appended to their table, and
/// the index by nonce is kept in memory: in the file, it would cost every commit another page at a random place.
class StoredAnswers {
public:
    struct Answer {
        /// A digest of the request that was answered.
        std::string request;
        std::string body;
    };

    /// Deletes the answers that are too old.
    explicit StoredAnswers(Database& db);

    std::optional<Answer> Find(std::string_view playerId, std::string_view nonce) const;
    /// Call it inside the request's transaction. If that is undone, so is this.
    void Add(std::string_view playerId, std::string_view nonce, const Answer& answer);

private:
    Database& db;
    /// The row of an answer that was undone may be another's by now, so `Find` checks the row's key.
    StringMap<int64_t> rowsByKey;
};
