#pragma once

#include "core/Singleton.h"

/// One line on the home screen with the newest message of the global chat, which feeds it. It is empty until then.
class MiniChatLine : public Singleton<MiniChatLine> {
public:
    struct Entry {
        std::string senderId;
        std::string senderName;
        std::string message;
    };

    void OnFirstFrame() override;

    /// A message from a blocked player is passed over.
    void OnGlobalChatAdd(Entry entry);
    void OnGlobalChatClear();

private:
    void Redraw();

    Entry shown;
};
