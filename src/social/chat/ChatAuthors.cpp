#include "social/chat/ChatAuthors.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/routines/Waits.h"
#include "net/protocol/ChatRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/account/GRPlayerData.h"
#include "profile/account/UserSuspensionManager.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatEvents.h"
#include "social/chat/tiles/GXUIChatEntryItem.h"
#include "social/factions/IFactions.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/overlays/ContextMenu.h"
#include "ui/framework/popups/SimplePopupController.h"

namespace {

using Entry = std::shared_ptr<const ChatEntryInfo>;

/// Leaves a moment to see how the author's messages turn blank.
Routine TellOfBlocked(std::string title, std::string body) {
    constexpr double pause = 0.5;
    {
        InputLock::Hold lock;
        co_await RealSeconds(pause);
    }
    SimplePopupController::Instance()->ShowMessage(title, body);
}

void BlockAuthor(const ChatEntryInfo& entry, std::string_view titleKey, std::string_view bodyKey) {
    GRPlayerData::Current().Social.BlockUser(entry.UDID, entry.UserName);
    SimplePopupController::Instance()->StartRoutine(
        TellOfBlocked(FillText(titleKey, {entry.UserName}), FillText(bodyKey, {entry.UserName})));
}

void Report(Entry entry, const std::string& chatroom) {
    const int64_t time = QZUtils::UTCToEpochTimeMillis(entry->TimeOfSubmission);
    Analytics::TrackChatReportEvent(entry->UDID, GRPlayerData::Current().ID, time, entry->Message);
    const Completion reported =
        WhenDone([entry] { BlockAuthor(*entry, "!!USER_BLOCK_ONREPORT_TITLE", "!!USER_BLOCK_ONREPORT_MESSAGE"); });
    const ReportChatRequest request{.chatterId = entry->UDID,
                                    .chatterName = entry->UserName,
                                    .chatroom = chatroom,
                                    .timestamp = time,
                                    .content = entry->Message,
                                    .reporterName = GRPlayerData::Current().MultiplayerPlayerName};
    MakeOp(request, reported)->ExecuteBlocking();
}

std::vector<NewButtonContext> MakeMenu(const Entry& entry, const std::string& chatroom) {
    using enum NewButtonContext::ButtonColor;
    std::vector<NewButtonContext> menu;
    if (GRPlayerData::Current().Social.IsUserBlocked(entry->UDID)) {
        menu.push_back({"!!UNBLOCK", [entry] { GRPlayerData::Current().Social.UnblockUser(entry->UDID); }, Green});
    } else {
        menu.push_back(
            {"!!BLOCK",
             [entry] { BlockAuthor(*entry, "!!USER_BLOCK_ONBLOCKED_TITLE", "!!USER_BLOCK_ONBLOCKED_MESSAGE"); }, Red});
    }
    menu.push_back({"!!REPORT", [entry, chatroom] { Report(entry, chatroom); }, Red});
    return menu;
}

}  // namespace

std::string ChatAuthors::GetMessageWithPlayerBlocking(const ChatEntryInfo& entry) {
    const bool isBlocked = GRPlayerData::Current().Social.IsUserBlocked(entry.UDID);
    return isBlocked ? QelLocalization::Get("!!MESSAGE_BLOCKED") : entry.Message;
}

void ChatAuthors::ShowMenu(const GXUIChatEntryItem& tile, const ChatChannel& channel) {
    const Entry& entry = tile.GetEntry();
    if (entry->isUser || UserSuspensionManager::PlayerBannedFromChat()) return;
    Neighbour<IFactions>().ShowPlayerMenu(tile.GetObject(), entry->UDID, MakeMenu(entry, channel.GetChannelName()));
}
