#pragma once

#include "core/time/DateTime.h"
#include "loot/rules/RewardEntry.h"
#include "mail/rules/GRNotification.h"
#include "net/protocol/MailRecords.h"

class Call;

/// A letter before it is posted.
struct Letter {
    /// A player gets a letter of this id once, also when he has deleted it since. So it names the occasion:
    /// "event-PancakeWeekend-2030-01-07-rank".
    std::string id;
    std::string mailbox = MailboxNames::Inbox;
    /// A text key such as "!!MAIL_WELCOME", or a plain text. So is the body.
    std::string subject;
    std::string body;
    /// What replaces the tags of both texts: {{"rank", "3"}, {"event", event.EventName}} for "<rank>" and "<event>".
    /// Text keys are translated.
    std::map<std::string, std::string> values = {};
    /// They lie in the letter until the player takes them.
    std::vector<RewardEntry> rewards = {};
    /// The letter vanishes then, with all that still lies in it.
    std::optional<DateTime> end = {};
    /// The player who wrote the letter. Its texts are then shown as they stand.
    std::string senderId = {};
    std::string senderName = {};
    /// Why the player gets the rewards; its own list of them stays empty.
    GRNotification reason = {};
};

/// The letters of all players. Every feature posts what a player gets while he is away, or for an occasion that no
/// request of his own has brought about:
///
///     Mailbox::Post(call, playerId, {.id = "gift-" + faction.id, .subject = "!!MAIL_GIFT", .body = "!!MAIL_GIFT_BODY",
///                                    .rewards = {RewardEntry("SoftCurrency:100")}});
namespace Mailbox {

/// The player hears of the letter with the next reply that he gets. If the player has had a letter of that id, nothing
/// happens.
void Post(Call& call, const std::string& playerId, const Letter& letter);

}  // namespace Mailbox
