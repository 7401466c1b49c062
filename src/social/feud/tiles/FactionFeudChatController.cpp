#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "profile/account/GRPlayerData.h"
#include "social/chat/ChatAuthors.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "social/chat/ChatInputField.h"
#include "social/chat/ChatScrollerController.h"
#include "social/chat/tiles/GXUIChatEntryItem.h"
#include "social/factions/tiles/FactionMessageTiles.h"
#include "social/feud/FeudClockNotice.h"
#include "social/feud/SampleFeud.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

ChatChannel& GetFeudChat() {
    return ChatChannelManager::Instance()->GetChannel(ChatChannelType::FACTION_FEUD);
}

/// A faction's teams share one channel, and each reads only what its own members say. Those who still wait for their
/// team to be full have no id.
std::string GetTeamId() {
    const FeudMatchupPtr& team = FactionFeudManager::Instance()->GetTeam();
    return team ? team->teamID : "";
}

/// What the player's team says to each other, over the foot of the feud's hub.
class FactionFeudChatController : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, chatScrollerController, chatInput, Spinner_Root, emptyNotice);
        ACTIONS(f, OnClickSend, OnClickMessage, JumpUp, JumpBack);
    }

    void OnCreate() override {
        chatInput->onKeyboardDone.Connect(this, &FactionFeudChatController::OnClickSend);
        chatScrollerController->OnLoadStatusChanged.Connect(this, &FactionFeudChatController::SetLoadingSpinnerActive);
    }

    void OnEnable() override {
        if (!ChatChannelManager::Instance()) return;
        chatScrollerController->SetChannel(&GetFeudChat());
        GetFeudChat().entriesChanged.Connect(this, &FactionFeudChatController::ShowEntries);
        FactionFeudManager::Instance()->changed.Connect(this, &FactionFeudChatController::ShowEntries);
        SocialRecord& social = GRPlayerData::Current().Social;
        social.onBlockUser.Connect(this, &FactionFeudChatController::OnBlockedUsersChanged);
        social.onUnblockUser.Connect(this, &FactionFeudChatController::OnBlockedUsersChanged);
        ShowEntries();
    }

private:
    void SetLoadingSpinnerActive(bool isOn) { Spinner_Root->SetActive(isOn); }
    void OnBlockedUsersChanged(const std::string&) { ShowEntries(); }

    void ShowEntries() {
        if (!GetObject().IsActiveInHierarchy()) return;
        const std::string teamId = GetTeamId();
        std::vector<ChatScrollerController::Entry> shown;
        for (const ChatChannel::Entry& entry : GetFeudChat().GetEntries()) {
            const auto* clock = dynamic_cast<const FeudClockNotice*>(entry.get());
            const bool isOld = clock && clock->moment <= QZUtils::ServerTimeUtc();
            if (!isOld && entry->TeamID == teamId) shown.push_back(entry);
        }
        chatScrollerController->ShowMessages<FactionMessageTileData>(shown);
        emptyNotice->SetActive(chatScrollerController->GetData().empty());
        GRPlayerData::Current().Social.ResetFactionFeudChatStackCounter();
    }

    void OnClickSend() {
        if (!chatInput->CanSend()) return;
        ChatEntryInfo entry;
        entry.TeamID = GetTeamId();
        entry.Type = ChatEntryInfo::EType::FactionFeud_Chat;
        chatInput->Send(GetFeudChat(), entry);
    }

    void OnClickMessage(Ref<GXUIChatEntryItem> tile) { ChatAuthors::ShowMenu(*tile, GetFeudChat()); }
    void JumpUp() { chatScrollerController->ScrollToPosition(0); }
    void JumpBack() { chatScrollerController->ScrollToEnd(); }

    Ref<ChatScrollerController> chatScrollerController;
    Ref<ChatInputField> chatInput;
    /// Shown while older messages are on their way.
    Ref<SceneObject> Spinner_Root;
    Ref<SceneObject> emptyNotice;
};

void SayToTeam(std::string name, std::string portrait, int minutesAgo, std::string text) {
    ChatEntryInfo entry;
    entry.UDID = entry.UserName = std::move(name);
    entry.portrait = std::move(portrait);
    entry.Message = std::move(text);
    entry.TeamID = GetTeamId();
    entry.TimeOfSubmission -= std::chrono::minutes(minutesAgo);
    GetFeudChat().Receive(entry.ToJson(), QZUtils::UTCToEpochTimeMillis(entry.TimeOfSubmission));
}

void FillFeudChatSample(FactionFeudChatController& tile) {
    tile.GetObject().SetActive(false);
    MakeSampleFeud(FactionFeudManager::State::Brawling);
    if (!ChatChannelManager::Instance()) SceneObject::Create("SampleChat")->AddComponent<ChatChannelManager>();
    tile.GetObject().SetActive(true);
    ChatEntryInfo end;
    end.Type = ChatEntryInfo::EType::FactionFeud_Ending;
    end.Message = std::to_string(QZUtils::EpochTime() + 300);
    end.TeamID = GetTeamId();
    GetFeudChat().Receive(end.ToJson(), 1);
    SayToTeam("slamwich", "CH_oma", 3, "I take the one with the moustache.");
    SayToTeam("Der Dampfhammer aus Wanne-Eickel", "CH_comet", 2,
              "They all have one. Even the lobster. Somebody has been handing them out.");
    SayToTeam("", "", 1, "Then I take the lobster.");
}

}  // namespace

SCREEN("frontEnd_factionfeud_chat_tile", FactionFeudChatController, FillFeudChatSample);
