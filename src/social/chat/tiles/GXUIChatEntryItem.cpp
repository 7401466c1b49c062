#include "social/chat/tiles/GXUIChatEntryItem.h"

#include "core/params/MiscParams.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/SamplePlayer.h"
#include "profile/rules/CountdownTexts.h"
#include "roster/tiles/Portraits.h"
#include "social/chat/ChatAuthors.h"
#include "social/chat/protocol/ChatEntryInfo.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Who has not chosen a picture wears that of the first wrestler whom all players get.
const WrestlerData* FindChatPortrait(const ChatEntryInfo& entry, std::string_view picture) {
    const auto& firstOnes = MiscParams::FirstPlayableCharacters();
    if (picture.empty() && entry.portrait) picture = *entry.portrait;
    if (picture.empty() && !firstOnes.empty()) picture = firstOnes.front();
    return WrestlerDataManager::Instance().GetData(picture, AllowNull);
}

void FillChatEntrySample(GXUIChatEntryItem& tile) {
    MakeSamplePlayer();
    const auto entry = std::make_shared<ChatEntryInfo>();
    entry->UserName = "KneePadKarla";
    entry->portrait = "CH_diva";
    entry->Message = "Whoever left a whole trombone in the ring: it has been sat on. Twice. I am so sorry.";
    entry->TimeOfSubmission -= std::chrono::minutes(42);
    tile.Show(entry);
}

}  // namespace

SCREEN("frontEnd_chatEntry_tile", GXUIChatEntryItem, FillChatEntrySample);

void ChatEntryData::Fill(SceneObject& tile) const {
    tile.GetComponent<GXUIChatEntryItem>()->Show(chatInfo);
}

void GXUIChatEntryItem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, PlayerObject, PlayerChatText, PlayerTimeStamp);
    FIELDS(f, OtherObject, OtherPortrait, OtherPlayerName, OtherChatText, OtherTimeStamp);
}

void GXUIChatEntryItem::Show(std::shared_ptr<const ChatEntryInfo> entry, std::string_view role,
                             std::string_view picture) {
    savedEntry = std::move(entry);
    PlayerObject->SetActive(savedEntry->isUser);
    OtherObject->SetActive(!savedEntry->isUser);
    if (savedEntry->isUser) {
        PlayerChatText->SetText(savedEntry->Message);
    } else {
        const WrestlerData* portrait = FindChatPortrait(*savedEntry, picture);
        OtherPortrait->GetObject().SetActive(portrait != nullptr);
        if (portrait) ShowPortrait(OtherPortrait, portrait->SSGroup->PortraitTexture);
        OtherPlayerName->SetText(role.empty() ? savedEntry->UserName
                                              : fmt::format("{} [{}]", savedEntry->UserName, role));
        OtherChatText->SetText(ChatAuthors::GetMessageWithPlayerBlocking(*savedEntry));
    }
    const std::string timeAgo = CountdownTexts::BuildTimeAgoString(savedEntry->TimeOfSubmission);
    (savedEntry->isUser ? PlayerTimeStamp : OtherTimeStamp)->SetText(timeAgo);
}
