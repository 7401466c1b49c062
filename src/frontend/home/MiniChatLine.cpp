/*
 * Keeps the newest message in `shown` and draws the line from it whenever a message comes, the
 * chat is cleared or the list of blocked players changes.
 */
#include "frontend/home/MiniChatLine.h"

#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/account/GRPlayerData.h"

COMPONENT(MiniChatLine);

void MiniChatLine::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, pill, line);
}

void MiniChatLine::OnFirstFrame() {
    SocialRecord& social = GRPlayerData::Current().Social;
    // Blocking hides the line but keeps the entry, so unblocking its sender brings it back.
    for (auto* change : {&social.onBlockUser, &social.onUnblockUser})
        change->Connect(this, [this](const std::string&) { Redraw(); });
}

void MiniChatLine::OnGlobalChatAdd(Entry entry) {
    // The entry is dropped before it is stored, so the older message stays in view.
    if (GRPlayerData::Current().Social.IsUserBlocked(entry.senderId)) return;
    shown = std::move(entry);
    Redraw();
}

void MiniChatLine::OnGlobalChatClear() {
    shown = {};
    Redraw();
}

void MiniChatLine::Redraw() {
    // The sender is checked again here, as he may have been blocked after his message was stored.
    const bool isHidden = shown.message.empty() || GRPlayerData::Current().Social.IsUserBlocked(shown.senderId);
    pill->SetActive(!isHidden);
    line->SetText(isHidden ? "" : shown.senderName + ": " + shown.message);
}
