#pragma once

#include "engine/base/Event.h"
#include "mail/IMail.h"
#include "mail/MailData.h"
#include "net/features/GameFeature.h"
#include "net/transport/QZServerOp.h"

/// Keeps the player's letters, which lie in three mailboxes, and asks the server to change them. Nothing is stored on
/// the device.
class MailManager : public GameFeature, public IMail {
public:
    /// Raised when letters have come or gone, or have been read or emptied.
    Event<> changed;

    MailManager();

    static Ref<MailManager> Instance() { return GameFeatureManager::Find<MailManager>(); }
    std::string_view GetFeatureId() const override { return "mail"; }

    std::shared_ptr<QZServerOp> FetchMailbox(std::string_view mailbox) override;
    int GetAllMailCount() const override;

    int GetAllUnreadMessageCount() const;

    /// Asks for all mailboxes that need it, without blocking input.
    void FetchAll();
    /// Returns what the mail screen lists: the rewards of tournaments and feuds, and then the messages, each the newest
    /// first. Letters that have not been fetched yet are left out, and so are the rewards of the running tournament,
    /// which its own screens show.
    std::vector<MailPtr> GetMails() const;
    /// Returns the letters that still hold a reward, also those that have not been fetched yet.
    std::vector<MailPtr> GetGifts() const;
    /// Of these, the rewards for fame in the running tournament.
    std::vector<MailPtr> GetFamePrizes() const;
    /// Returns the letter beside this one in its mailbox, and after the last the first; null if there is no other.
    MailPtr GetNext(const MailData& mail, int step = 1) const;

    void ReadMail(MailData& mail);
    /// Letters that still hold something stay.
    void DeleteMails(const std::vector<MailPtr>& mails);
    /// Takes what lies in the letters, one after another, and adds it to `taken`. A letter that the server refuses to
    /// open does not stop the others; the player is told.
    Routine ClaimRewards(std::vector<MailPtr> mails, std::shared_ptr<std::vector<RewardEntry>> taken);

    // The server's messages.
    void NewMail(const NewMailMessage& message);
    void AddMails(const MailMessage& message);

private:
    struct Mailbox {
        std::string name;
        /// The newest first.
        std::vector<MailPtr> mails;
        /// So many letters are only known from the server's news, and of these the last request has asked for so many.
        int newMailCount = 0;
        int awaitedCount = 0;
        bool isFetched = false;
        /// The request that is on its way, or waits for its turn.
        std::weak_ptr<QZServerOp> fetch;
    };

    Mailbox* FindMailbox(std::string_view name);
    int Count(bool (*isCounted)(const MailData& mail)) const;
    void Remove(MailData& mail);
    void FetchAgain();
    void TellOfChange();

    std::vector<Mailbox> mailboxes;
};
