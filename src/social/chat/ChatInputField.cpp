#include "social/chat/ChatInputField.h"

#include "core/text/PlayerText.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "net/protocol/ChatRecords.h"
#include "net/transport/Session.h"
#include "profile/account/UserSuspensionManager.h"
#include "services/platform/IAgeGate.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatEvents.h"

COMPONENT(ChatInputField);

void ChatInputField::OnCreate() {
    SubmitInputField::OnCreate();
    field->SetCharacterLimit(longestChatMessage);
    field->validator = PlayerText::KeepAllowed;
    const bool isLocked = Neighbour<IAgeGate>().IsSocialNetworkLocked();
    submitButton->GetObject().SetActive(!isLocked);
    GetObject().SetActive(!isLocked);
}

std::string ChatInputField::GetMessage() const {
    return PlayerText::MakeFit(field->GetText(), longestChatMessage);
}

bool ChatInputField::CanSend() const {
    return !GetMessage().empty() && !Neighbour<IAgeGate>().IsSocialNetworkLocked() &&
           !UserSuspensionManager::BlockChatAccessIfRequested();
}

void ChatInputField::Send(ChatChannel& channel, ChatEntryInfo entry) {
    entry.UDID = Session::Instance()->player.playerId;
    entry.Message = GetMessage();
    if (entry.Message.empty()) return;
    field->SetText("");
    field->Focus();
    std::string_view recipient = channel.GetChannelName();
    constexpr std::string_view prefix = "Chat";
    if (recipient.starts_with(prefix)) recipient.remove_prefix(prefix.size());
    Analytics::TrackChat(recipient, entry.Message);
    channel.Publish(entry, Completion(this, [this, text = entry.Message](Outcome outcome) {
                        if (outcome != Outcome::Done && field->GetText().empty()) field->SetText(text);
                    }));
}
