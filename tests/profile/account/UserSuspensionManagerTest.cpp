#include "profile/account/UserSuspensionManager.h"

#include "core/time/ServerClock.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/ProfileRecords.h"
#include "profile/account/GRPlayerData.h"
#include "support/LaunchTest.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

using UserSuspensionManagerTest = LaunchTest;

constexpr int64_t forEver = 0;

void Ban(BanType type, int64_t endMillis) {
    GRPlayerData::Current().LoadBanStatus(true, static_cast<int>(type), endMillis, "Chairs");
}

TEST_F(UserSuspensionManagerTest, ABanClosesWhatItCoversForAsLongAsItLasts) {
    Launch();
    AwaitArrival();
    const int64_t soon = QZUtils::EpochTimeMillis() + 3'600'000;
    const int64_t past = QZUtils::EpochTimeMillis() - 3'600'000;
    const struct {
        BanType type;
        int64_t end;
        bool mayPlay, mayCompete, mayChat;
        const char* title;
    } cases[] = {
        {BanType::EntireApp, past, true, true, true, nullptr},
        {BanType::TournamentAndChat, past, true, true, true, nullptr},
        {BanType::EntireApp, soon, false, true, true, "Account suspended"},
        {BanType::TournamentOnly, forEver, true, false, true, "Tournament ban"},
        {BanType::ChatOnly, soon, true, true, false, "Chat suspension"},
        {BanType::ChatOnly, std::numeric_limits<int64_t>::max(), true, true, false, "Chat suspension"},
        {BanType::TournamentAndChat, forEver, true, false, false, "Chat and tournament ban"},
    };
    for (const auto& ban : cases) {
        SCOPED_TRACE(ban.title ? ban.title : "over");
        Ban(ban.type, ban.end);
        EXPECT_EQ(UserSuspensionManager::BlockOnlyIfPermaBanned(), ban.mayPlay);
        EXPECT_EQ(UserSuspensionManager::BlockTournamentAccessIfRequested(), ban.mayCompete);
        EXPECT_EQ(UserSuspensionManager::BlockChatAccessIfRequested(), !ban.mayChat);
        EXPECT_EQ(UserSuspensionManager::PlayerBannedFromChat(), !ban.mayChat);

        const PopupData* popup = SimplePopupController::Instance()->GetCurrentPopupData();
        ASSERT_EQ(popup != nullptr, ban.title != nullptr);
        if (!popup) continue;
        EXPECT_EQ(popup->title, ban.title);
        EXPECT_THAT(popup->body, testing::HasSubstr(ban.end == forEver ? "for good" : "until 2"));
        EXPECT_THAT(popup->body, testing::EndsWith("Reason: Chairs"));
        SceneFlowManager::Instance()->LoadScene(SceneFlowManager::Scene::FrontEnd, true, false);
        AwaitArrival();
    }
}

TEST_F(UserSuspensionManagerTest, ABannedPlayerGetsNoFurtherThanTheTitleEvenIfHeIsNew) {
    Launch();
    const Ref<YKMultiplayer> dispatcher = YKMultiplayer::Instance();
    dispatcher->OnMessage(PlayerProfileMessage::type).Connect(&*dispatcher, [](const YKMessageResponse&) {
        Ban(BanType::EntireApp, forEver);
    });
    Play(R"(wait reachable "text:Leave the arena"
            wait 3)");
    EXPECT_EQ(SceneFlowManager::GetCurrentScene(), SceneFlowManager::Scene::Connect);
}

}  // namespace
