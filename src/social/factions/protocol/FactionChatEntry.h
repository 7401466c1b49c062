#pragma once

#include "social/chat/protocol/ChatEntryInfo.h"

/// A message in the chat of a faction. The server also tells there what has happened to its members.
class FactionChatEntry : public ChatEntryInfo {
protected:
    std::string Translate() const override;
};
