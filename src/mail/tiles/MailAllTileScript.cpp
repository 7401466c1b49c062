#include "mail/tiles/MailAllTileScript.h"

#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "mail/SampleMail.h"
#include "profile/rules/CountdownTexts.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(MailItemPreviewTile);

namespace {

constexpr Color readTint(0.9f, 0.9f, 0.9f);

void FillSample(MailAllTileScript& tile) {
    tile.Populate(SampleMail::MakeLetters().front(), true);
}

}  // namespace

SCREEN("frontEnd_mail_tile", MailAllTileScript, FillSample);

void MailItemPreviewTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ItemIcon, CheckMark, text);
}

void MailItemPreviewTile::Populate(const RewardEntry& reward, bool isClaimed) {
    ItemIcon->SetSprite(Sprite::Load(reward.GetIconPath()));
    CheckMark->SetActive(isClaimed);
    const bool isBoost = reward.ItemRewarded.ItemType == InventoryItemType::Boost;
    text->SetText(isBoost ? CountdownTexts::BuildBoostNarrowTimeLeftString(reward.Amount) : "");
}

void MailAllTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, paper, TitleText, DescriptionText, TimeText, SelectedCheck, unreadMark, previews, moreText);
}

void MailAllTileScript::OnFrame() {
    const int64_t minute = QZUtils::EpochTime() / 60;
    if (mail && std::exchange(shownMinute, minute) != minute) TimeText->SetText(mail->GetAge());
}

void MailAllTileScript::Populate(const MailPtr& shown, bool isSelected) {
    mail = shown;
    paper->SetColor(mail->isRead ? readTint : Color(1, 1, 1));
    for (const Ref<Label> label : {TitleText, DescriptionText}) label->SetRichText(!mail->IsFromPlayer());
    TitleText->SetText(mail->GetTitle());
    const std::string summary = mail->GetSummary();
    DescriptionText->SetText(mail->IsFromPlayer() ? FillText("!!NAMED_VALUE", {mail->GetSender(), summary}) : summary);
    TimeText->SetText(mail->GetAge());
    SelectedCheck->SetActive(isSelected);
    unreadMark->SetCount(mail->isRead ? 0 : 1, true);

    const std::vector<RewardEntry> rewards = mail->GetRewardList();
    for (size_t i = 0; i < previews.size(); ++i) {
        previews[i]->GetObject().SetActive(i < rewards.size());
        if (i < rewards.size()) previews[i]->Populate(rewards[i], mail->isClaimed);
    }
    const size_t more = rewards.size() > previews.size() ? rewards.size() - previews.size() : 0;
    moreText->SetText(more > 0 ? fmt::format("+{}", more) : "");
}
