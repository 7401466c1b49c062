#pragma once

#include "social/chat/protocol/ChatEntryInfo.h"
#include "ui/framework/widgets/SubmitInputField.h"

class ChatChannel;

/// Stands beside the `InputField` in which the player writes to a chat. Whoever is too young for that sees neither the
/// field nor its button.
class ChatInputField : public SubmitInputField {
public:
    void OnCreate() override;

    /// Whether there is something to send and the player may send it. One who may not is told why.
    bool CanSend() const;
    /// Empties the field, in which the player can write on, and sends its text in `entry`. The text goes back into the
    /// field if the server refuses it.
    void Send(ChatChannel& channel, ChatEntryInfo entry = {});

private:
    std::string GetMessage() const;
};
