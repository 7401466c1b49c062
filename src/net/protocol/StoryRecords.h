#pragma once

#include "net/protocol/Message.h"

// The quests of the story, and the posts of its feed.

namespace ErrorCode {
/// The player likes that post already.
inline constexpr int AlreadyLiked = -9001;
}  // namespace ErrorCode

/// Pays for a task, or hands in a quest whose tasks are all done. Once is enough: a repeated request costs and gives
/// nothing, and gets the same answer.
struct FinishStoryActionRequest {
    static constexpr std::string_view path = "story_actions/finish_story_action/";
    /// That of the task or quest.
    std::string questId;

    struct Reply {
        static constexpr MessageType type = "14000";
        /// What `RewardRecords` reads. Only a quest gives something.
        std::vector<JsonValue> rewards;

        void Describe(WireFields& f) { f.Rest("rewards", rewards); }
    };

    void Describe(WireFields& f) { f("quest_id", questId); }
};

/// Asks for the tasks that the player has paid for.
struct GetFinishedStoryTasksRequest {
    static constexpr std::string_view path = "story_actions/get_finished_tasks/";
    struct Reply {
        std::vector<std::string> taskIds;

        void Describe(WireFields& f) { f("task_ids", taskIds); }
    };

    void Describe(WireFields&) {}
};

/// Each post that can be liked pays a heart, once.
struct LikeSocialPostRequest {
    static constexpr std::string_view path = "story_actions/like_social_post/";
    std::string postId;

    struct Reply {
        static constexpr MessageType type = "14001";
    };

    void Describe(WireFields& f) { f("post_id", postId); }
};
