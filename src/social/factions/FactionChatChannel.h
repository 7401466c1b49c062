#pragma once

#include "social/chat/ChatChannel.h"

/// The chat of the player's faction since he has joined it. Between the messages it lists the members' calls for help.
class FactionChatChannel : public RoomChannel<ChatRoom::Faction> {
public:
    void Join() override;
    void Unsubscribe() override;
    /// Takes the calls for help over from the `AllianceManager`.
    void ShowHealRequests();

private:
    void FollowPlayer();
    Traits GetTraits() const override;
    Entry MakeEntry(const JsonObject& message) const override;
    void CountUnread(const ChatEntryInfo& entry) override;
    bool BeginsHistory(const JsonObject& message, const ChatEntryInfo& entry) const override;
};
