#include "mail/MailManager.h"

#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "mail/notifications/GRLocalNotificationManager.h"
#include "modes/events/tables/RBEEventData.h"
#include "modes/pvp/IPvp.h"
#include "services/platform/IAgeGate.h"
#include "services/platform/ILocalNotifications.h"
#include "services/platform/ISupport.h"
#include "support/ProfileTest.h"
#include "support/TextTables.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;

struct PhoneWithReminders : Component, ILocalNotifications {
    void ScheduleNotification(const std::string& message, int64_t secondsUntilShown) override {
        scheduled.push_back({secondsUntilShown, message});
    }
    void CancelAllNotifications() override { scheduled.clear(); }

    std::vector<Reminder> scheduled;
};

struct HelpDesk : Component, ISupport {
    bool IsOffered() const override { return true; }
    void ShowQuestions(const Asker& asker) override { askerIds.push_back(asker.id); }

    std::vector<std::string> askerIds;
};

struct Childhood : Component, IAgeGate {
    bool IsSocialNetworkLocked() const override { return true; }
};

class MailManagerTest : public ProfileTest {
protected:
    /// Some servers give an id alone.
    static std::string Write(std::string id, int64_t date, std::string subject = "!!A", std::string senderId = {}) {
        return WriteJson(ToWire(MailRecord{.id = std::move(id),
                                           .subject = std::move(subject),
                                           .body = "!!B",
                                           .senderId = senderId,
                                           .senderName = senderId.empty() ? gameAsSender : "",
                                           .date = date}));
    }

    void Receive(std::vector<std::string> mails, bool isComplete = true) {
        mail->AddMails({MailboxNames::Inbox, isComplete, std::move(mails)});
    }

    std::vector<std::string> GetIds() const {
        std::vector<std::string> ids;
        for (const MailPtr& letter : mail->GetMails()) ids.push_back(letter->id);
        return ids;
    }

    Ref<MailManager> mail = screen->AddComponent<MailManager>();
};

TEST_F(MailManagerTest, NobodyWritesInTheNameOfTheGame) {
    const auto getSender = [](std::string id, std::string name) {
        return MailData{MailRecord{.senderId = std::move(id), .senderName = std::move(name)}}.GetSender();
    };
    EXPECT_EQ(getSender("1002", "Ben"), "Ben");
    EXPECT_EQ(getSender("1002", getSender("", gameAsSender)), "1002");
    const MailRecord ban{
        .subject = "!!BAN_TOOL_LOC_TITLE", .body = "2|1993456000000|Snoring", .senderId = "1002", .senderName = "Ben"};
    EXPECT_FALSE(MailData{ban}.IsBanNotice());
}

TEST_F(MailManagerTest, NewsOfALetterHasItFetchedOnceAndKeepsWhatThePlayerHasRead) {
    Receive({Write("a", 1)});
    EXPECT_EQ(mail->FetchMailbox(MailboxNames::Inbox), nullptr);
    mail->GetMails()[0]->isRead = true;

    mail->NewMail({MailboxNames::Inbox, "b", 2, {}});
    mail->NewMail({MailboxNames::Inbox, "b", 2, {}});
    EXPECT_EQ(mail->GetAllMailCount(), 2);
    EXPECT_EQ(mail->GetAllUnreadMessageCount(), 1);
    EXPECT_THAT(GetIds(), ElementsAre("a")) << "The new one has no text yet.";

    const auto fetch = mail->FetchMailbox(MailboxNames::Inbox);
    EXPECT_TRUE(fetch);
    EXPECT_EQ(mail->FetchMailbox(MailboxNames::Inbox), nullptr) << "A second request while one is on its way.";
    Receive({Write("b", 2)}, false);
    EXPECT_THAT(GetIds(), ElementsAre("b", "a"));
    Receive({Write("a", 1)});
    EXPECT_THAT(GetIds(), ElementsAre("a")) << "The other has been deleted on another device.";
    EXPECT_EQ(mail->GetAllUnreadMessageCount(), 0);
}

TEST_F(MailManagerTest, OneBadLetterCostsOnlyItself) {
    Receive({Write("a", 2), "{", "{}", Write("b", 1), R"({"mail_id": "c"})"});
    EXPECT_THAT(GetIds(), ElementsAre("a", "b", "c"));
}

TEST_F(MailManagerTest, AnExpiredLetterIsNeitherListedNorCounted) {
    MailRecord record = FromWire<MailRecord>(ParseJson(Write("a", 1)).value());
    record.endTime = now + 60;
    Receive({WriteJson(ToWire(record))});
    EXPECT_EQ(mail->GetAllMailCount(), 1);
    now += 60;
    EXPECT_EQ(mail->GetAllMailCount(), 0);
    EXPECT_THAT(GetIds(), ElementsAre());
}

TEST_F(MailManagerTest, ATournamentsRewardsAreListedOnceItHasEnded) {
    struct Tournaments : Component, IPvp {
        Tournament running{.tournamentId = "T1"};
        std::optional<Tournament> GetActiveTournament() const override { return running; }
    };
    screen->AddComponent<Tournaments>()->running.end = QZUtils::EpochToDateTime(now + 60);
    MailRecord prize = FromWire<MailRecord>(ParseJson(Write("prize", 1)).value());
    prize.customData = GRNotification{.notifyType = NotifyType::MilestoneReward,
                                      .rewards = {"SoftCurrency:100"},
                                      .tournamentId = "T1",
                                      .fameRequired = 50}
                           .ToJson();
    mail->AddMails({MailboxNames::Tournaments, true, {WriteJson(ToWire(prize))}});
    mail->AddMails({MailboxNames::Feuds, true, {Write("feud", 2)}});
    Receive({Write("news", 3)});
    EXPECT_THAT(GetIds(), ElementsAre("feud", "news"));
    EXPECT_EQ(mail->GetFamePrizes().size(), 1u);
    now += 60;
    EXPECT_THAT(GetIds(), ElementsAre("feud", "prize", "news"));
    EXPECT_EQ(mail->GetAllUnreadMessageCount(), 3);
}

TEST_F(MailManagerTest, WhatAPlayerHasWrittenIsNeverTranslated) {
    Build(R"({"use": "ui/services"})");
    Receive({Write("game", 2, "!!MAIL_WELCOME"), Write("player", 1, "!!MAIL_WELCOME", "1002")});
    const std::string translated = mail->GetMails()[0]->GetTitle();
    EXPECT_NE(translated, "!!MAIL_WELCOME");
    EXPECT_EQ(mail->GetMails()[1]->GetTitle(), "!!MAIL_WELCOME");
    UIManager::Instance()->QueuePush("frontEnd_mailReveal", ScreenInfo().Add("Mail", mail->GetMails()[1]));
    Play("wait reachable Next \n expect gone \"text:" + translated + '"');
}

TEST_F(MailManagerTest, AChildGetsNoLettersFromStrangers) {
    screen->AddComponent<Childhood>();
    Receive({Write("game", 3), Write("game too", 2, "!!A", gameAsSender), Write("player", 1, "!!A", "1002")});
    EXPECT_THAT(GetIds(), ElementsAre("game", "game too"));
}

TEST_F(MailManagerTest, OnlyTheNoticeOfABanLeadsToTheSupport) {
    Build(R"({"use": "ui/services"})");
    const Ref<HelpDesk> helpDesk = screen->AddComponent<HelpDesk>();
    MailRecord ban = FromWire<MailRecord>(ParseJson(Write("ban", 2, "!!BAN_TOOL_LOC_TITLE")).value());
    ban.body = "2|1993456000000|Snoring";
    Receive({WriteJson(ToWire(ban)), Write("news", 1, "News"), Write("old", 0, "Old")});
    for (const MailPtr& letter : mail->GetMails()) letter->isRead = true;

    UIManager::Instance()->QueuePush("frontEnd_mailReveal", ScreenInfo().Add("Mail", mail->GetMails()[0]));
    Play("tap Support");
    EXPECT_THAT(helpDesk->askerIds, ElementsAre(account.ID));
    Play("tap Next \n wait gone Support \n expect exists text:News");
}

TEST_F(MailManagerTest, RemindersFollowThePlayersChoice) {
    const Ref<GRLocalNotificationManager> reminders = screen->AddComponent<GRLocalNotificationManager>();
    const Ref<PhoneWithReminders> phone = screen->AddComponent<PhoneWithReminders>();
    reminders->ScheduleLocalNotifications();
    reminders->ScheduleLocalNotifications();
    const auto all = reminders->GetScheduled().size();
    EXPECT_GE(all, 4U) << "At least those for a player who stays away.";
    EXPECT_EQ(phone->scheduled, reminders->GetScheduled());
    account.Settings.disableNotifications.insert(DisableNotificationType::Inactive);
    reminders->ScheduleLocalNotifications();
    EXPECT_EQ(reminders->GetScheduled().size(), all - 4);
    account.Settings.LocalNotificationsEnabled = false;
    reminders->ScheduleLocalNotifications();
    EXPECT_TRUE(phone->scheduled.empty());
}

TEST_F(MailManagerTest, AnEventIsNotSaidToEndBeforeItHasBegun) {
    const TextTables tables;
    const auto load = [](int hours) {
        const DateTime start = QZUtils::ServerTimeUtc() + std::chrono::hours(3 * 24);
        RBEEventDataManager::Instance().LoadText(
            fmt::format(R"([{{"EventID": "E", "StartTime": "{}", "EndTime": "{}"}}])", QZUtils::ToIsoText(start),
                        QZUtils::ToIsoText(start + std::chrono::hours(hours))));
    };
    const Ref<GRLocalNotificationManager> reminders = screen->AddComponent<GRLocalNotificationManager>();
    const auto tellsOfEnd = [&] {
        reminders->ScheduleLocalNotifications();
        const std::string text = QelLocalization::Get("!!LOCAL_PUSH_END_RBE");
        return std::ranges::count(reminders->GetScheduled(), text, &Reminder::message) > 0;
    };
    load(22);
    EXPECT_FALSE(tellsOfEnd());
    load(70);
    EXPECT_TRUE(tellsOfEnd());
}

}  // namespace
