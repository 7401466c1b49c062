#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/CurrentTexts.h"
#include "net/transport/JVServer.h"
#include "profile/StackCountManager.h"
#include "profile/account/SocialRecord.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "social/chat/tables/ChatChannelData.h"

namespace {

/// All players of one language.
class GlobalChatChannel : public RoomChannel<ChatRoom::Global> {
    void Join() override {
        const std::string name =
            ChatChannelDataManager::Instance().PickChannelName(GetEnumName(CurrentTexts::GetLanguage()));
        if (!FeatureSwitches::Realtime_Access_Manager_Active()) return Subscribe(name);
        const Callback<bool, const JsonObject&> subscribe(this,
                                                          [this, name](bool, const JsonObject&) { Subscribe(name); });
        JVServer::UpdateChat(name.substr(name.find('_') + 1), subscribe)->Execute();
    }

    Traits GetTraits() const override {
        return {MiscParams::RealtimeGlobalChannelInitialPull(), MiscParams::RealtimeGlobalChannelSubsequentPull(),
                StackCountType::stack_GlobalChat, &SocialRecord::ChatLastReceivedAt};
    }
};

CHAT_CHANNEL(GLOBAL, GlobalChatChannel);
SAVED_BADGE(stack_GlobalChat);

}  // namespace
