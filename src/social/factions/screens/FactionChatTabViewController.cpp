#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "frontend/navigation/TopMenuController.h"
#include "profile/StackCountManager.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/CountdownTexts.h"
#include "services/platform/IAgeGate.h"
#include "social/chat/ChatAuthors.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "social/chat/ChatInputField.h"
#include "social/chat/ChatScrollerController.h"
#include "social/chat/tiles/GXUIChatEntryItem.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/FactionEvents.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/protocol/AllianceHelpChat.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "social/factions/tiles/FactionMessageTiles.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

ChatChannel& GetFactionChat() {
    return ChatChannelManager::Instance()->GetChannel(ChatChannelType::FACTION);
}

/// The chat of the player's faction, with its message of the day, and the help that members ask for and get.
class FactionChatTabViewController : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, messageOfTheDay, onlineCount, messageOfTheDayButton, chatScrollerController, Spinner_Root);
        FIELDS(f, JumpToButton, JumpBackButton, newestBadge, btnHeartRequest, helpPlates, helpRoot, helpProgress);
        FIELDS(f, helpProgressBar, chatInput);
        ACTIONS(f, OnClickEditMessageOfTheDay, OnTapHeartRequest, SayWhyNoHearts, OnClickRequestHelp, OnClickSend,
                JumpUp, JumpBack, OnClickMessage);
    }

    void Setup() override;
    void Populate(const ScreenInfo&) override;
    void OnFrame() override;

private:
    void ShowFaction();
    void ShowOwnRequest();
    void ShowEntries();
    void MarkAsRead();
    /// Returns the nearest call for help above the view that the player can answer; null if there is none, and as long
    /// as he has one before his eyes.
    const ScrollerDataBase* FindCallAbove() const;

    void OnClickEditMessageOfTheDay() { FactionActions::EditMessageOfTheDay(); }
    void OnTapHeartRequest();
    void SayWhyNoHearts();
    void OnClickRequestHelp() { UIManager::Instance()->QueuePush("frontEnd_faction_ss_heal_request"); }
    void OnClickSend();
    void JumpUp();
    void JumpBack() { chatScrollerController->ScrollToEnd(); }
    void OnClickMessage(Ref<GXUIChatEntryItem> tile);

    Ref<Label> messageOfTheDay, onlineCount, helpProgress;
    Ref<SceneObject> messageOfTheDayButton, Spinner_Root, JumpToButton, JumpBackButton, helpPlates, helpRoot;
    Ref<ChatScrollerController> chatScrollerController;
    Ref<Button> btnHeartRequest;
    Ref<Image> helpProgressBar;
    Ref<ChatInputField> chatInput;
    /// Counts what was said since the player has scrolled up.
    Ref<StackBubbleSpawner> newestBadge;

    int64_t shownAt = 0;
    float secondsAtEnd = 1;
};

using FactionChatTab = FactionChatTabViewController;

/// The joining of members has notices and a tab of its own, and a call for help changes in its place.
bool IsForTheList(const ChatEntryInfo& entry) {
    using enum ChatEntryInfo::EType;
    const auto kept = {Request,        RequestAccepted,    RequestRejected,
                       RequestRevoked, AllianceHelpRemove, AllianceHelpUpdate};
    if (std::ranges::count(kept, entry.Type) > 0) return false;
    const auto* help = dynamic_cast<const AllianceHelpChat*>(&entry);
    if (help && help->IsExpired()) return false;
    return entry.Type != Chat || !Neighbour<IAgeGate>().IsSocialNetworkLocked();
}

/// Hearts come for the superstar who stands at home.
bool CanAskForHearts() {
    return GRResourceData::Current().GetCurrentWrestler() && !TopMenuController::IsInfiniteHeartsActive() &&
           !GRResourceData::Current().IsHealthPackBankMax() &&
           AllianceManager::Instance()->GetOwnHealRequests().empty();
}

void FactionChatTab::Setup() {
    chatInput->onKeyboardDone.Connect(this, &FactionChatTab::OnClickSend);
    chatScrollerController->OnLoadStatusChanged.Connect(this,
                                                        [this](bool isLoading) { Spinner_Root->SetActive(isLoading); });
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    factions->changed.Connect(this, &FactionChatTab::ShowFaction);
    chatScrollerController->SetChannel(&GetFactionChat());
    GetFactionChat().entriesChanged.Connect(this, &FactionChatTab::ShowEntries);
    factions->healRequestsChanged.Connect(this, &FactionChatTab::ShowOwnRequest);
    StackCountManager::Instance()->SubscribeToChanged(StackCountType::Stack_AllianceChat,
                                                      {this, [this](int count) { newestBadge->SetCount(count); }});
    SocialRecord& social = GRPlayerData::Current().Social;
    for (auto* change : {&social.onBlockUser, &social.onUnblockUser})
        change->Connect(this, [this](const std::string&) { ShowEntries(); });
}

void FactionChatTab::Populate(const ScreenInfo&) {
    ShowFaction();
    ShowOwnRequest();
    ShowEntries();
    chatScrollerController->FillView();
}

// The plate that leads to the newest message does not vanish under the finger.
void FactionChatTab::OnFrame() {
    constexpr float pause = 0.3f;
    const bool wasAtEnd = secondsAtEnd > 0;
    const bool isAtEnd = chatScrollerController->IsAtEnd();
    secondsAtEnd = isAtEnd ? secondsAtEnd + World::GetClock().GetFrameTime() : 0;
    JumpBackButton->SetActive(secondsAtEnd < pause);
    if (isAtEnd && !wasAtEnd) MarkAsRead();
    if (std::exchange(shownAt, QZUtils::EpochTime()) == shownAt) return;
    ShowOwnRequest();
    JumpToButton->SetActive(FindCallAbove() != nullptr);
}

const ScrollerDataBase* FactionChatTab::FindCallAbove() const {
    const std::vector<Ref<SceneObject>> cells = chatScrollerController->GetActiveCells();
    if (cells.empty()) return nullptr;
    const ScrollerController::Records& records = chatScrollerController->GetData();
    const auto firstInView = cells.front()->GetComponent<ScrollerTileCellView>()->GetDataIndex();
    for (auto i = std::min(firstInView + std::ssize(cells), std::ssize(records)) - 1; i >= 0; --i) {
        const auto& record = static_cast<const ChatEntryData&>(*records[i]);
        const auto* call = dynamic_cast<const AllianceHelpChat*>(record.chatInfo.get());
        if (call && call->CanClick()) return i < firstInView ? &record : nullptr;
    }
    return nullptr;
}

void FactionChatTab::JumpUp() {
    if (const ScrollerDataBase* call = FindCallAbove()) chatScrollerController->CenteringCell(*call);
}

// Whoever reads the newest message has read them all.
void FactionChatTab::MarkAsRead() {
    if (StackCountManager::Instance()->Get(StackCountType::Stack_AllianceChat) > 0)
        GRPlayerData::Current().Social.ResetAllianceChatStackCounter();
}

void FactionChatTab::ShowFaction() {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    const AlliancePtr& faction = factions->GetPlayerAlliance();
    if (!faction) return;
    const bool isLocked = Neighbour<IAgeGate>().IsSocialNetworkLocked();
    messageOfTheDay->SetText(isLocked ? "" : faction->Headline);
    helpPlates->SetActive(!isLocked);
    messageOfTheDayButton->SetActive(!isLocked && factions->GetPermissions().EditFactionDetails);
    onlineCount->SetText(
        FillText("{0} / {1}", {std::max(1, factions->GetOnlineMemberCount(*faction)), faction->MemberCount}));
}

/// The player's call for hearts takes the place of the plate that makes it.
void FactionChatTab::ShowOwnRequest() {
    const std::vector<HealRequest> requests = AllianceManager::Instance()->GetOwnHealRequests();
    btnHeartRequest->GetObject().SetActive(requests.empty());
    btnHeartRequest->SetInteractable(CanAskForHearts());
    helpRoot->SetActive(!requests.empty());
    if (requests.empty()) return;
    const HealRequest& newest = requests.back();
    const int helpers = static_cast<int>(newest.helperIds.size());
    const int secondsLeft = static_cast<int>(newest.timeExpire - QZUtils::EpochTime());
    helpProgressBar->SetFillAmount(static_cast<float>(helpers) / static_cast<float>(newest.progressMax));
    helpProgress->SetText(FillText(newest.IsComplete() ? "!!GUILD_STATS_HEART_RECEIVED_ALL" : "!!FACTION_HELP_PROGRESS",
                                   {{"count", helpers},
                                    {"max", newest.progressMax},
                                    {"time", CountdownTexts::BuildSeasonDaysString(secondsLeft)}}));
}

void FactionChatTab::ShowEntries() {
    std::vector<ChatScrollerController::Entry> shown;
    std::ranges::copy_if(GetFactionChat().GetEntries(), std::back_inserter(shown),
                         [](const ChatChannel::Entry& entry) { return IsForTheList(*entry); });
    chatScrollerController->ShowMessages<FactionMessageTileData>(shown);
    if (chatScrollerController->IsAtEnd()) MarkAsRead();
}

void FactionChatTab::OnTapHeartRequest() {
    FactionActions::SendHealRequest(GRResourceData::Current().GetCurrentWrestler()->Form->ID, {}, true);
}

void FactionChatTab::SayWhyNoHearts() {
    ToolTip::Show(btnHeartRequest->GetObject(), "!!HEART_REQUEST_INFINITE_HEARTS");
}

void FactionChatTab::OnClickSend() {
    if (!AllianceManager::Instance()->GetPlayerAlliance() || !chatInput->CanSend()) return;
    chatInput->Send(GetFactionChat());
    Analytics::TrackAllianceDataV2("Chat");
}

void FactionChatTab::OnClickMessage(Ref<GXUIChatEntryItem> tile) {
    if (!tile->GetEntry()->isUser) return ChatAuthors::ShowMenu(*tile, GetFactionChat());
    const NewButtonContext choosePicture{"!!GUILD_SET_PROFILE_PIC",
                                         [] { UIManager::Instance()->QueuePush("frontEnd_profile_select"); },
                                         NewButtonContext::ButtonColor::Green};
    SimplePopupController::Instance()->ShowNewContext(tile->GetTransform().GetPosition(), {choosePicture});
}

}  // namespace

SCREEN("frontEnd_factionhub_chat_tab", FactionChatTabViewController, MakeFactionSample);
