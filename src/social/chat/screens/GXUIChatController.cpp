#include "core/language/Language.h"
#include "core/text/CurrentTexts.h"
#include "core/text/QelLocalization.h"
#include "engine/base/WhenDone.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/MenuScreens.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "social/chat/ChatAuthors.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "social/chat/ChatInputField.h"
#include "social/chat/ChatScrollerController.h"
#include "social/chat/tables/ChatChannelData.h"
#include "social/chat/tiles/GXUIChatEntryItem.h"
#include "social/names/PlayerName.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

ChatChannel& GetGlobalChat() {
    return ChatChannelManager::Instance()->GetChannel(ChatChannelType::GLOBAL);
}

/// What all players of one language say to each other.
class GXUIChatController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, languageName, ScrollerController, ChatInput, loadingSign, newestButton, emptyNotice);
        ACTIONS(f, SubmitGlobalChatEntry, JumpBack, OnClickMessage);
    }

    void Setup() override {
        ChatInput->onKeyboardDone.Connect(this, &GXUIChatController::SubmitGlobalChatEntry);
        ScrollerController->SetChannel(&GetGlobalChat());
        ScrollerController->OnLoadStatusChanged.Connect(this, [this](bool isOn) { loadingSign->SetActive(isOn); });
        GetGlobalChat().entriesChanged.Connect(this, &GXUIChatController::ShowEntries);
        SocialRecord& social = GRPlayerData::Current().Social;
        for (auto* change : {&social.onBlockUser, &social.onUnblockUser})
            change->Connect(this, [this](const std::string&) { ShowEntries(); });
    }

    Routine PushRoutine(ScreenInfo info) override {
        const LanguageCode language = CurrentTexts::GetLanguage();
        const ChatChannelData* row = ChatChannelDataManager::Instance().GetDataByLanguageCode(GetEnumName(language));
        const bool hasOwnName = row && !row->NativeNameOverride.empty();
        languageName->SetText(hasOwnName ? QelLocalization::Get(row->NativeNameOverride)
                                         : Language::GetLanguageName(language));
        ShowEntries();
        ScrollerController->FillView();
        GRPlayerData::Current().Social.ResetChatStackCounter();
        co_await UIScreen::PushRoutine(info);
    }

    Routine PopRoutine() override {
        GRPlayerData::Current().Social.ResetChatStackCounter();
        co_await UIScreen::PopRoutine();
    }

    void OnFrame() override { newestButton->SetActive(!ScrollerController->IsAtEnd()); }

private:
    void ShowEntries() {
        const auto& entries = GetGlobalChat().GetEntries();
        ScrollerController->ShowMessages(std::vector<ChatScrollerController::Entry>(entries.begin(), entries.end()));
        emptyNotice->SetActive(ScrollerController->GetData().empty() && !GetGlobalChat().ShouldLoadMoreChatMessages());
    }

    void SubmitGlobalChatEntry() {
        if (!ChatInput->CanSend()) return;
        PlayerName::Require(WhenDone(this, [this] { ChatInput->Send(GetGlobalChat()); }));
    }

    void JumpBack() { ScrollerController->ScrollToEnd(); }

    void OnClickMessage(Ref<GXUIChatEntryItem> tile) { ChatAuthors::ShowMenu(*tile, GetGlobalChat()); }

    Ref<Label> languageName;
    Ref<ChatScrollerController> ScrollerController;
    Ref<ChatInputField> ChatInput;
    /// Shown while older messages are on their way.
    Ref<SceneObject> loadingSign;
    /// Leads back to the newest message.
    Ref<SceneObject> newestButton;
    Ref<SceneObject> emptyNotice;
};

void Say(std::string name, std::string portrait, int minutesAgo, std::string text) {
    ChatEntryInfo entry;
    entry.UDID = entry.UserName = std::move(name);
    entry.portrait = std::move(portrait);
    entry.Message = std::move(text);
    entry.TimeOfSubmission -= std::chrono::minutes(minutesAgo);
    GetGlobalChat().Receive(entry.ToJson(), QZUtils::UTCToEpochTimeMillis(entry.TimeOfSubmission));
}

ScreenInfo MakeGXUIChatControllerSample() {
    MakeSamplePlayer();
    if (!ChatChannelManager::Instance()) SceneObject::Create("SampleChat")->AddComponent<ChatChannelManager>();
    Say("mattress_mia", "CH_oma", 50 * 60, "I fell asleep during my own entrance. The music was lovely.");
    Say("Elbow Emil", "CH_lobster", 49 * 60, "Five stars. Would nap again.");
    Say("Captain Cozy", "CH_yeti", 26 * 60, "Evening, everybody. Kettle is on.");
    Say("dropkick.dora", "CH_diva", 95,
        "Has anybody beaten that lobster yet? He keeps bowing to me. It is very distracting.");
    Say("", "", 90, "Three times! Watch his left claw.");
    Say("ひざ小僧", "CH_robot", 47, "ひざが笑ってる。でも、わたしは笑ってない。");
    Say("TheRealMoped", "CH_lobster", 12, "gg");
    Say("KneePadKarla", "CH_comet", 3,
        "Whoever left a whole trombone in the ring: it has been sat on. Twice. I am so sorry.");
    Say("", "", 1, "That was my good trombone.");
    Say("Uncle Bert", "CH_oma", 0, "ENCORE!");
    return {};
}

}  // namespace

SCREEN("frontEnd_chat", GXUIChatController, MakeGXUIChatControllerSample);
MENU(Chat, "frontEnd_chat");
