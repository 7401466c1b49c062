#include "frontend/home/HomeSteps.h"
#include "mail/MailManager.h"
#include "mail/notifications/ServerNotifications.h"
#include "modes/pvp/IPvp.h"
#include "net/api/ServerCallNode.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

constexpr std::pair<const char*, const char*> mailboxSteps[] = {{"MailboxInbox_DataGet", MailboxNames::Inbox},
                                                                {"MailboxPvP_DataGet", MailboxNames::Tournaments},
                                                                {"MailboxFactionFeud_DataGet", MailboxNames::Feuds}};

void RefreshMailboxes() {
    const Ref<MailManager> mail = MailManager::Instance();
    if (!mail || !Neighbour<ITutorial>().IsFTUEComplete()) return;
    for (const auto& [step, mailbox] : mailboxSteps) ServerCallNode::Queue(step, mail->FetchMailbox(mailbox));
}
AT_HOME(Arrival, 60, RefreshMailboxes);

// They are told in a modal popup.
void FetchNotifications() {
    if (Neighbour<ITutorial>().IsFTUEComplete() && Neighbour<IPvp>().GetActiveTournament())
        ServerCallNode::Queue("Notifications_DataGet", ServerNotifications::Fetch());
}
AT_HOME(Rest, 10, FetchNotifications);

}  // namespace
