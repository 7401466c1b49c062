#include "server/mail/Mailbox.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "engine/base/Log.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"

// A deleted letter keeps its row, without its text, so that it is never posted again. "told" is 0 until the player has
// heard of the letter.
SCHEMA(R"(
    CREATE TABLE IF NOT EXISTS mails (
        number INTEGER PRIMARY KEY, player TEXT NOT NULL, id TEXT NOT NULL, mailbox TEXT NOT NULL,
        ends INTEGER NOT NULL, record TEXT NOT NULL, told INTEGER NOT NULL DEFAULT 0, UNIQUE (player, id));
    CREATE INDEX IF NOT EXISTS untold_mails ON mails (player) WHERE told = 0)");

namespace {

constexpr int64_t never = std::numeric_limits<int64_t>::max();

bool HoldsSomething(const MailRecord& mail) {
    return !mail.isClaimed && mail.customData && mail.customData->contains("rewards");
}

std::vector<std::string> WriteRewards(const Letter& letter) {
    std::vector<std::string> texts;
    for (const RewardEntry& reward : letter.rewards) {
        if (!reward.HasItem()) Throw("The letter {} has a reward without an item", letter.id);
        texts.push_back(fmt::format("{}:{}", reward.GetItemID(), reward.Amount));
    }
    return texts;
}

std::optional<JsonObject> WriteCustomData(const Letter& letter) {
    GRNotification reason = letter.reason;
    reason.rewards = WriteRewards(letter);
    const bool hasReason = !reason.rewards.empty() || reason.notifyType != NotifyType::GeneralReward;
    if (!hasReason && letter.values.empty()) return std::nullopt;
    JsonObject data = hasReason ? reason.ToJson() : JsonObject();
    if (!letter.values.empty()) data["values"] = ToWire(letter.values);
    return data;
}

std::optional<MailRecord> FindLetter(Call& call, std::string_view id) {
    const std::optional<std::string> record =
        call.db.Find("SELECT record FROM mails WHERE player = ? AND id = ? AND record <> '' AND ends > ?",
                     {call.playerId, id, QZUtils::EpochTime()});
    if (!record) return std::nullopt;
    return FromWire<MailRecord>(ParseJson(*record).value());
}

void Store(Call& call, const MailRecord& mail) {
    call.db.Run("UPDATE mails SET record = ? WHERE player = ? AND id = ?",
                {WriteJson(ToWire(mail)), call.playerId, mail.id});
}

void Delete(Call& call, std::string_view id) {
    call.db.Run("UPDATE mails SET record = '', told = 1 WHERE player = ? AND id = ?", {call.playerId, id});
}

// If there are too many letters, those of other players stay behind first, so that nobody can bury the game's own.
MailMessage GetMail(Call& call, const GetMailRequest& request) {
    MailMessage message{.mailbox = request.mailbox};
    for (const Database::Row& row :
         call.db.Run("SELECT record FROM (SELECT * FROM mails WHERE player = ? AND mailbox = ? AND record <> '' AND "
                     "ends > ? ORDER BY json_extract(record, '$.src_id') IS NOT NULL, number DESC LIMIT ?) "
                     "ORDER BY number DESC",
                     {call.playerId, request.mailbox, QZUtils::EpochTime(), request.count})) {
        message.mails.push_back(row[0]);
    }
    message.isComplete = std::ssize(message.mails) < request.count;
    call.db.Run("UPDATE mails SET told = 1 WHERE player = ? AND told = 0 AND mailbox = ?",
                {call.playerId, request.mailbox});
    return message;
}
HANDLER(GetMail);

void ReadMail(Call& call, const ReadMailRequest& request) {
    std::optional<MailRecord> mail = FindLetter(call, request.mailId);
    if (!mail || std::exchange(mail->isRead, true)) return;
    Store(call, *mail);
}
HANDLER(ReadMail);

void DeleteMailList(Call& call, const DeleteMailListRequest& request) {
    for (const std::string& id : request.mailIds) {
        const std::optional<MailRecord> mail = FindLetter(call, id);
        if (mail && !HoldsSomething(*mail)) Delete(call, id);
    }
}
HANDLER(DeleteMailList);

MailClaimedMessage ClaimMailRewards(Call& call, const ClaimMailRewardsRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("rewards", "mail");
    const Hold payment = Deeds::PayOut(call);
    MailClaimedMessage message;
    for (const std::string& id : request.mailIds) {
        std::optional<MailRecord> mail = FindLetter(call, id);
        if (!mail) Refuse(ErrorCode::LetterIsGone);
        if (!HoldsSomething(*mail)) Refuse(ErrorCode::LetterIsEmpty);
        for (const JsonValue& text : mail->customData->at("rewards").as_array()) {
            // The tables may have lost the item since the letter was posted.
            const auto reward = RewardEntry::TryMake(std::string_view(text.as_string()));
            if (!reward || !reward->HasItem()) continue;
            player.Grant(*reward);
            message.rewards.push_back(ToWire(reward->GetItemID()));
            message.rewards.push_back(reward->Amount);
        }
        mail->isRead = mail->isClaimed = true;
        Store(call, *mail);
    }
    return message;
}
HANDLER(ClaimMailRewards);

// This runs with every reply. Most have no news to tell, so it writes only if there is some.
void TellOfNewMail(Call& call) {
    const std::vector<Database::Row> rows =
        call.db.Run("SELECT mailbox, record, number FROM mails WHERE player = ? AND told = 0 AND ends > ?",
                    {call.playerId, QZUtils::EpochTime()});
    for (const Database::Row& row : rows) {
        const auto mail = FromWire<MailRecord>(ParseJson(row[1]).value());
        call.Send(NewMailMessage{row[0], mail.id, mail.date, mail.customData});
        call.db.Run("UPDATE mails SET told = 1 WHERE number = ?", {std::stoll(row[2])});
    }
}
ON_REPLY(TellOfNewMail);

/// Lets a play or a test post a letter for one day: `server give Mail_HardCurrency 20` encloses that, and `Mail_` alone
/// nothing.
bool PostGift(Call& call, const std::string& itemId, int amount) {
    constexpr std::string_view prefix = "Mail_";
    if (!itemId.starts_with(prefix)) return false;
    Letter letter{.id = NewGuid(),
                  .subject = "!!MAIL_GIFT",
                  .body = "!!MAIL_GIFT_BODY",
                  .end = QZUtils::ServerTimeUtc() + std::chrono::hours(24)};
    if (itemId != prefix) letter.rewards.emplace_back(itemId.substr(prefix.size()), amount);
    Mailbox::Post(call, call.playerId, letter);
    return true;
}
ON_GIFT(PostGift);

void PostWelcome(Call& call) {
    Letter letter{.id = "welcome", .subject = "!!MAIL_WELCOME", .body = "!!MAIL_WELCOME_BODY"};
    for (const std::string& reward : SplitTrimmed(MiscParams::GetRows().Read("WelcomeGift", ""), ','))
        letter.rewards.emplace_back(reward);
    Mailbox::Post(call, call.playerId, letter);
    // A game that starts fetches all letters anyway.
    call.db.Run("UPDATE mails SET told = 1 WHERE player = ?", {call.playerId});
}
ON_NEW_ACCOUNT(PostWelcome);

}  // namespace

void Mailbox::Post(Call& call, const std::string& playerId, const Letter& letter) {
    const MailRecord mail{.id = letter.id,
                          .subject = letter.subject,
                          .body = letter.body,
                          .senderId = letter.senderId,
                          .senderName = letter.senderId.empty() ? gameAsSender : letter.senderName,
                          .date = QZUtils::EpochTimeMillis(),
                          .endTime = letter.end ? QZUtils::EpochTime(*letter.end) : 0,
                          .customData = WriteCustomData(letter)};
    call.db.Run("INSERT OR IGNORE INTO mails (player, id, mailbox, ends, record) VALUES (?, ?, ?, ?, ?)",
                {playerId, letter.id, letter.mailbox, letter.end ? mail.endTime : never, WriteJson(ToWire(mail))});
}
