#pragma once

#include "core/time/DateTime.h"
#include "loot/rules/RewardEntry.h"
#include "mail/rules/GRNotification.h"
#include "net/protocol/MailRecords.h"

/// A letter of the player, with its texts in his language. Of a new one only the date and the rewards are known until
/// its mailbox has been fetched.
struct MailData : MailRecord {
    /// It is empty once the letter is gone.
    std::string mailbox;

    bool IsFetched() const { return !senderName.empty(); }
    bool HasReward() const { return customData && customData->contains("rewards"); }
    /// The player has yet to take what lies in the letter.
    bool HoldsReward() const { return HasReward() && !isClaimed; }
    /// Leaves out what these tables do not know.
    std::vector<RewardEntry> GetRewardList() const;
    bool HasEnded() const;
    bool IsBanNotice() const;
    DateTime GetDate() const;
    /// How long ago that was; empty for a letter without a date.
    std::string GetAge() const;

    /// Texts of a player are shown as they stand, so their labels must not obey tags.
    bool IsFromPlayer() const { return !senderId.empty(); }
    std::string GetSender() const;
    std::string GetTitle() const;
    /// A reward without a word says why the player gets it.
    std::string GetBody() const;
    /// The body without what only the open letter shows.
    std::string GetSummary() const;
    /// Why the player gets the rewards.
    std::optional<GRNotification> GetReason() const;

private:
    std::string Translate(std::string_view text) const;
};

using MailPtr = std::shared_ptr<MailData>;
