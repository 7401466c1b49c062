#include "core/text/PlayerText.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/InputField.h"
#include "net/protocol/ChatRecords.h"
#include "net/session/UserSuspensionManager.h"
#include "profile/account/GRPlayerData.h"
#include "social/chat/ChatAuthors.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "social/chat/ChatEvents.h"
#include "social/chat/ChatScrollerController.h"
#include "social/chat/tiles/GXUIChatEntryItem.h"
#include "social/factions/PlayerContextualMenu.h"
#include "social/feud/SampleFeud.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/widgets/SubmitInputField.h"

namespace {

using Entry = ChatChannel::Entry;

ChatChannel& GetFeudChat() {
    return ChatChannelManager::Instance()->GetChannel(ChatChannelType::FACTION_FEUD);
}

/// A faction's teams share one channel, and each reads only what its own members say. Those who still wait for their
/// team to be full have no id.
std::string GetTeamId() {
    const FeudMatchupPtr& team = FactionFeudManager::Instance()->GetTeam();
    return team ? std::to_string(QZUtils::UTCToEpochTimeMillis(team->searchStartTime)) : "";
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
        chatInput->SetCharacterLimit(longestChatMessage);
        chatInput->validator = PlayerText::KeepAllowed;
        chatInput->GetComponent<SubmitInputField>()->onKeyboardDone.Connect(this,
                                                                            &FactionFeudChatController::OnClickSend);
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
        SocialRecord& social = GRPlayerData::Current().Social;
        const std::string teamId = GetTeamId();
        ChatScrollerController::Records records;
        Entry newest;
        for (const Entry& entry : GetFeudChat().GetEntries()) {
            if (social.IsUserBlocked(entry->UDID) || entry->TeamID != teamId) continue;
            records.push_back(GetRecord(entry));
            newest = entry;
        }
        const bool hasSpoken = newest && newest->isUser && lastShown != newest;
        lastShown = newest;
        emptyNotice->SetActive(records.empty());
        chatScrollerController->ShowMessages(std::move(records), hasSpoken);
        social.ResetFactionFeudChatStackCounter();
    }

    /// The list wants the same record for a message each time.
    std::shared_ptr<ChatEntryData> GetRecord(const Entry& entry) {
        std::shared_ptr<ChatEntryData>& record = recordsByEntry[entry.get()];
        if (!record) {
            record = std::make_shared<ChatEntryData>(entry);
            record->dataPopulateCallback.Connect(this, [](ScrollerTileCellView& cell, ScrollerDataBase& data) {
                cell.GetComponent<GXUIChatEntryItem>()->Show(static_cast<ChatEntryData&>(data).chatInfo);
            });
        }
        return record;
    }

    /// The text goes back into the field if the server refuses it.
    void OnClickSend() {
        const std::string text = PlayerText::MakeFit(chatInput->GetText(), longestChatMessage);
        if (text.empty() || UserSuspensionManager::BlockChatAccessIfRequested()) return;
        chatInput->SetText("");
        ChatEntryInfo entry;
        entry.UDID = GRPlayerData::Current().ID;
        entry.Message = text;
        entry.TeamID = GetTeamId();
        entry.Type = ChatEntryInfo::EType::FactionFeud_Chat;
        const std::string& channel = GetFeudChat().GetChannelName();
        Analytics::TrackChat(
            std::string_view(channel).substr(std::min(channel.size(), std::string_view("Chat").size())), text);
        GetFeudChat().Publish(entry, Completion(this, [this, text](Outcome outcome) {
                                  if (outcome != Outcome::Done && chatInput->GetText().empty())
                                      chatInput->SetText(text);
                              }));
    }

    void OnClickMessage(Ref<GXUIChatEntryItem> tile) {
        const auto entry = tile->GetEntry();
        if (entry->isUser || UserSuspensionManager::PlayerBannedFromChat()) return;
        PlayerContextualMenu::Show(tile->GetObject(), entry->UDID,
                                   ChatAuthors::MakeMenu(entry, GetFeudChat().GetChannelName()));
    }

    void JumpUp() { chatScrollerController->ScrollToPosition(0); }
    void JumpBack() { chatScrollerController->ScrollToPosition(chatScrollerController->myScroller->GetScrollSize()); }

    Ref<ChatScrollerController> chatScrollerController;
    Ref<InputField> chatInput;
    /// Shown while older messages are on their way.
    Ref<SceneObject> Spinner_Root;
    Ref<SceneObject> emptyNotice;

    std::unordered_map<const ChatEntryInfo*, std::shared_ptr<ChatEntryData>> recordsByEntry;
    Entry lastShown;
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
    SayToTeam("slamwich", "CH_oma", 3, "I take the one with the moustache.");
    SayToTeam("Der Dampfhammer aus Wanne-Eickel", "CH_comet", 2,
              "They all have one. Even the lobster. Somebody has been handing them out.");
    SayToTeam("", "", 1, "Then I take the lobster.");
}

}  // namespace

SCREEN("frontEnd_factionfeud_chat_tile", FactionFeudChatController, FillFeudChatSample);
