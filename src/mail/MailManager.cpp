#include "mail/MailManager.h"

#include "core/json/FieldReaders.h"
#include "core/time/ServerClock.h"
#include "modes/pvp/IPvp.h"
#include "net/api/MessageHandlers.h"
#include "profile/PlayerInfoScript.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/GRResourceData.h"
#include "services/platform/IAgeGate.h"

GAME_FEATURE(MailManager);

namespace {

void OnNewMail(const NewMailMessage& message) {
    if (const Ref<MailManager> mail = MailManager::Instance()) mail->NewMail(message);
}
MESSAGE_HANDLER(OnNewMail);

void OnMail(const MailMessage& message) {
    if (const Ref<MailManager> mail = MailManager::Instance()) mail->AddMails(message);
}
MESSAGE_HANDLER(OnMail);

int CountUnreadLetters() {
    const Ref<MailManager> mail = MailManager::Instance();
    return mail ? mail->GetAllUnreadMessageCount() : 0;
}
BADGE(Stack_MailRewards, CountUnreadLetters);
BADGE(Stack_MailMessages, CountUnreadLetters);

// Other servers may give the game itself an id, or a player none but that.
void SettleSender(MailRecord& letter) {
    if (letter.senderName.empty() && !letter.id.empty())
        letter.senderName = letter.senderId.empty() ? gameAsSender : letter.senderId;
    if (letter.senderName == gameAsSender) letter.senderId.clear();
}

bool IsOfRunningTournament(const MailData& mail) {
    const std::optional<IPvp::Tournament> tournament = Neighbour<IPvp>().GetActiveTournament();
    const bool isRunning = tournament && tournament->end > QZUtils::ServerTimeUtc();
    const std::optional<GRNotification> reason = isRunning ? mail.GetReason() : std::nullopt;
    return reason && reason->tournamentId == tournament->tournamentId;
}

std::vector<RewardEntry> ReadRewards(const MailClaimedMessage& message) {
    std::vector<RewardEntry> rewards;
    for (size_t i = 0; i + 1 < message.rewards.size(); i += 2) {
        WireValues::TryRead(WireSource::Reply, "rewards", [&] {
            const auto reward =
                RewardEntry::TryMake(FromWire<std::string>(message.rewards[i]), FromWire<int>(message.rewards[i + 1]));
            if (reward && reward->HasItem()) rewards.push_back(*reward);
        });
    }
    return rewards;
}

}  // namespace

MailManager::MailManager() {
    for (const char* name : {MailboxNames::Tournaments, MailboxNames::Feuds, MailboxNames::Inbox})
        mailboxes.push_back({.name = name});
}

MailManager::Mailbox* MailManager::FindMailbox(std::string_view name) {
    const auto found = std::ranges::find(mailboxes, name, &Mailbox::name);
    return found == mailboxes.end() ? nullptr : &*found;
}

std::shared_ptr<QZServerOp> MailManager::FetchMailbox(std::string_view name) {
    Mailbox* mailbox = FindMailbox(name);
    if (!mailbox || (mailbox->isFetched && mailbox->newMailCount == 0) || !mailbox->fetch.expired()) return nullptr;
    const auto op = MakeOp(GetMailRequest{.mailbox = mailbox->name});
    mailbox->fetch = op;
    mailbox->awaitedCount = mailbox->newMailCount;
    return op;
}

void MailManager::FetchAll() {
    for (const Mailbox& mailbox : mailboxes) {
        if (const ServerOp op = FetchMailbox(mailbox.name)) op->ExecuteQuietly();
    }
}

void MailManager::NewMail(const NewMailMessage& message) {
    Mailbox* mailbox = FindMailbox(message.mailbox);
    if (!mailbox || std::ranges::count(mailbox->mails, message.mailId, &MailData::id) > 0) return;
    const auto mail = std::make_shared<MailData>();
    mail->id = message.mailId;
    mail->date = message.date;
    mail->customData = message.customData;
    mail->mailbox = message.mailbox;
    mailbox->mails.insert(mailbox->mails.begin(), mail);
    ++mailbox->newMailCount;
    TellOfChange();
}

// A letter keeps its record, which a screen may hold. What the player has done to it since the request was sent counts.
// Whoever is too young for strangers gets no letters from them.
void MailManager::AddMails(const MailMessage& message) {
    Mailbox* mailbox = FindMailbox(message.mailbox);
    if (!mailbox) return;
    const bool isLocked = Neighbour<IAgeGate>().IsSocialNetworkLocked();
    std::vector<MailPtr> kept;
    for (MailRecord& record : FromWire<std::vector<MailRecord>>(ToWire(message.mails), WireSource::Reply, "mails")) {
        SettleSender(record);
        if (isLocked && !record.senderId.empty()) continue;
        const auto known = std::ranges::find(mailbox->mails, record.id, &MailData::id);
        const MailPtr mail = known == mailbox->mails.end() ? std::make_shared<MailData>() : *known;
        record.isRead |= mail->isRead;
        record.isClaimed |= mail->isClaimed;
        static_cast<MailRecord&>(*mail) = std::move(record);
        mail->mailbox = mailbox->name;
        kept.push_back(mail);
    }
    // News may have overtaken the reply, and then the next fetch brings those letters.
    mailbox->fetch.reset();
    mailbox->newMailCount -= std::exchange(mailbox->awaitedCount, 0);
    for (const MailPtr& mail : mailbox->mails) {
        const bool mayExist = mail->IsFetched() ? !message.isComplete : mailbox->newMailCount > 0;
        if (mayExist && std::ranges::count(kept, mail) == 0) kept.push_back(mail);
    }
    std::ranges::stable_sort(kept, std::greater(), &MailData::date);
    mailbox->mails = std::move(kept);
    mailbox->isFetched = true;
    TellOfChange();
}

int MailManager::Count(bool (*isCounted)(const MailData& mail)) const {
    int count = 0;
    for (const Mailbox& mailbox : mailboxes) {
        for (const MailPtr& mail : mailbox.mails) count += !mail->HasEnded() && isCounted(*mail);
    }
    return count;
}

int MailManager::GetAllMailCount() const {
    return Count([](const MailData&) { return true; });
}

int MailManager::GetAllUnreadMessageCount() const {
    return Count([](const MailData& mail) { return !mail.isRead && !IsOfRunningTournament(mail); });
}

std::vector<MailPtr> MailManager::GetGifts() const {
    std::vector<MailPtr> gifts;
    for (const Mailbox& mailbox : mailboxes) {
        std::ranges::copy_if(mailbox.mails, std::back_inserter(gifts),
                             [](const MailPtr& mail) { return mail->HoldsReward() && !mail->HasEnded(); });
    }
    return gifts;
}

std::vector<MailPtr> MailManager::GetFamePrizes() const {
    std::vector<MailPtr> prizes = GetGifts();
    std::erase_if(prizes, [](const MailPtr& mail) {
        return !IsOfRunningTournament(*mail) || mail->GetReason()->notifyType != NotifyType::MilestoneReward;
    });
    return prizes;
}

std::vector<MailPtr> MailManager::GetMails() const {
    std::vector<MailPtr> mails;
    for (const Mailbox& mailbox : mailboxes) {
        std::ranges::copy_if(mailbox.mails, std::back_inserter(mails), [](const MailPtr& mail) {
            return mail->IsFetched() && !mail->HasEnded() && !IsOfRunningTournament(*mail);
        });
    }
    std::ranges::stable_sort(
        mails, {}, [](const MailPtr& mail) { return std::pair(mail->mailbox == MailboxNames::Inbox, -mail->date); });
    return mails;
}

MailPtr MailManager::GetNext(const MailData& mail, int step) const {
    std::vector<MailPtr> mails = GetMails();
    std::erase_if(mails, [&](const MailPtr& other) { return other->mailbox != mail.mailbox; });
    const auto place = std::ranges::find(mails, mail.id, &MailData::id);
    if (mails.size() < 2 || place == mails.end()) return nullptr;
    const auto count = std::ssize(mails);
    return mails[(place - mails.begin() + step + count) % count];
}

void MailManager::ReadMail(MailData& mail) {
    if (std::exchange(mail.isRead, true)) return;
    MakeOp(ReadMailRequest{mail.id})->ExecuteQuietly();
    TellOfChange();
}

void MailManager::DeleteMails(const std::vector<MailPtr>& mails) {
    DeleteMailListRequest request;
    for (const MailPtr& mail : mails) {
        if (mail->HoldsReward()) continue;
        request.mailIds.push_back(mail->id);
        Remove(*mail);
    }
    if (request.mailIds.empty()) return;
    const Callback<bool, const JsonObject&> answered(this, [this](bool succeeded, const JsonObject&) {
        if (!succeeded) FetchAgain();
    });
    MakeOp(request, answered)->Execute();
    TellOfChange();
}

Routine MailManager::ClaimRewards(std::vector<MailPtr> mails, std::shared_ptr<std::vector<RewardEntry>> taken) {
    GRResourceData::Current().TrackCurrentShardAmounts();
    for (const MailPtr& mail : mails) {
        if (!mail->HoldsReward()) continue;
        const auto op = MakeOp(ClaimMailRewardsRequest{{mail->id}});
        co_await op->SendAndBlock();
        if (op->succeeded) std::ranges::copy(ReadRewards(op->reply), std::back_inserter(*taken));
        if (op->succeeded || op->errorCode == ErrorCode::LetterIsEmpty) {
            mail->isClaimed = true;
            ReadMail(*mail);
        }
        if (op->errorCode == ErrorCode::LetterIsGone) Remove(*mail);
        TellOfChange();
    }
}

void MailManager::Remove(MailData& mail) {
    if (Mailbox* mailbox = FindMailbox(mail.mailbox)) {
        std::erase_if(mailbox->mails, [&](const MailPtr& other) { return other.get() == &mail; });
    }
    mail.mailbox.clear();
}

void MailManager::FetchAgain() {
    for (Mailbox& mailbox : mailboxes) mailbox.isFetched = false;
    FetchAll();
}

void MailManager::TellOfChange() {
    if (const Ref<StackCountManager> badges = StackCountManager::Instance()) {
        for (const StackCountType type :
             {StackCountType::Stack_MailMessages, StackCountType::Stack_MailRewards, StackCountType::Stack_PVP})
            badges->UpdateStackBubble(type);
    }
    changed.Raise();
}
