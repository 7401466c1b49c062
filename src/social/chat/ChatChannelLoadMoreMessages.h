#pragma once

#include "engine/base/Completion.h"

/// What a `ChatScrollerController` asks of the channel that it shows. The channel outlives all screens.
class ChatChannelLoadMoreMessages {
public:
    virtual ~ChatChannelLoadMoreMessages() = default;

    /// False once the channel's first message is there.
    virtual bool ShouldLoadMoreChatMessages() const = 0;
    /// Adds the next older page, which is the newest one for an empty channel, and then finishes `loaded`.
    virtual void LoadMoreChatMessages(Completion loaded) = 0;
};
