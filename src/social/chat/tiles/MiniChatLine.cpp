#include "social/chat/tiles/MiniChatLine.h"

#include <ranges>

#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/account/GRPlayerData.h"
#include "services/platform/IAgeGate.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"

COMPONENT(MiniChatLine);

void MiniChatLine::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, pill, line);
}

void MiniChatLine::OnFirstFrame() {
    if (!ChatChannelManager::Instance()) return;
    ChatChannelManager::Instance()
        ->GetChannel(ChatChannelType::GLOBAL)
        .entriesChanged.Connect(this, &MiniChatLine::Redraw);
    SocialRecord& social = GRPlayerData::Current().Social;
    for (auto* change : {&social.onBlockUser, &social.onUnblockUser})
        change->Connect(this, [this](const std::string&) { Redraw(); });
    Redraw();
}

void MiniChatLine::Redraw() {
    const auto& entries = ChatChannelManager::Instance()->GetChannel(ChatChannelType::GLOBAL).GetEntries();
    const auto newestFirst = entries | std::views::reverse;
    const auto shown = std::ranges::find_if(newestFirst, [](const ChatChannel::Entry& entry) {
        return !GRPlayerData::Current().Social.IsUserBlocked(entry->UDID);
    });
    const bool isShown = shown != newestFirst.end() && !Neighbour<IAgeGate>().IsSocialNetworkLocked();
    pill->SetActive(isShown);
    if (isShown) line->SetText(FillText("!!NAMED_VALUE", {(*shown)->UserName, (*shown)->Message}));
}
