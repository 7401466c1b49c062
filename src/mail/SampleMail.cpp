#include "mail/SampleMail.h"

#include "core/time/ServerClock.h"
#include "engine/scene/World.h"
#include "profile/SamplePlayer.h"

namespace {

MailRecord MakeLetter(std::string id, std::string subject, std::string body, int hoursAgo, JsonArray rewards = {}) {
    MailRecord mail{
        .id = std::move(id), .subject = std::move(subject), .body = std::move(body), .senderName = "System"};
    mail.date = QZUtils::EpochTimeMillis() - int64_t{hoursAgo} * 60 * 60 * 1000;
    if (!rewards.empty()) mail.customData = JsonObject{{"notify_id", "GeneralReward"}, {"rewards", std::move(rewards)}};
    return mail;
}

std::vector<MailRecord> MakeRecords() {
    std::vector<MailRecord> mails{
        MakeLetter("welcome", "!!MAIL_WELCOME", "!!MAIL_WELCOME_BODY", 1,
                   {"HardCurrency:20", "SoftCurrency:500", "HealthPack:2", "Shard_owl:3", "PremiumGachaToken:1"}),
        MakeLetter("gift", "!!MAIL_GIFT", "!!MAIL_GIFT_BODY", 26, {"SoftCurrency:100"}),
        MakeLetter("friend", "See you at the ring", "Bring your cape! <b>Oma</b>", 50),
        MakeLetter("ban", "!!BAN_TOOL_LOC_TITLE", "2|1893456000000|Snoring in the front row", 75)};
    mails[1].isRead = mails[1].isClaimed = true;
    mails[2].senderId = "1002";
    mails[2].senderName = "Oma Avalanche";
    return mails;
}

}  // namespace

Ref<MailManager> SampleMail::Fill() {
    MakeSamplePlayer();
    const Ref<MailManager> present = MailManager::Instance();
    const Ref<MailManager> manager = present ? present : World::GetPersistentParent().AddComponent<MailManager>();
    for (const char* mailbox : {MailboxNames::Tournaments, MailboxNames::Feuds})
        manager->AddMails(MailMessage{.mailbox = mailbox});
    MailMessage message{.mailbox = MailboxNames::Inbox};
    for (const MailRecord& mail : MakeRecords()) message.mails.push_back(WriteJson(ToWire(mail)));
    manager->AddMails(message);
    return manager;
}

std::vector<MailPtr> SampleMail::MakeLetters() {
    return Fill()->GetMails();
}
