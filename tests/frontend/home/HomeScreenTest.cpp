/*
 * Checks what the plates, chests, main button, ticket store and chat line of home show for a given
 * account. Most tests set levels, gates or table rows first and then call OpenHome, and some
 * change the account afterwards to see home follow. Checks that use wait allow for a display that
 * catches up over time, while expect reads it at once.
 */
#include "battle/board/tables/LevelData.h"
#include "frontend/home/HomeChests.h"
#include "frontend/navigation/FrontEndTest.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "store/tables/StoreData.h"
#include "store/tiles/TicketStoreButton.h"

namespace {

using HomeScreenTest = FrontEndTest;

TEST_F(HomeScreenTest, TheChestsSayWhatIsMissingAndCallThePlayerWhenTheyAreFull) {
    // With 17 of 20 points, 3 are missing for the star chest. Level 19 lies just before the level
    // chest at 20.
    account.RankXP = 17;
    account.currentLevel = 19;
    OpenHome();
    Play(R"(tap starChest
            wait text TipText contains "next chest: 3"
            tap levelChest
            wait text TipText contains "Win level 20")");
    // Standing exactly on a chest level gives the one after it, not the same one again.
    EXPECT_EQ(HomeChests::GetNextChestLevel(20), 30);
    EXPECT_FALSE(FindFirst<HomeChests>()->CheckStarChestReady());

    // The bar starts from the old 17/20 and fills up from there. It stops at 20/20 although the
    // account has 42 points.
    account.RankXP = 42;
    Give("LevelChestKey", 1);
    Play(R"(expect text starChest/progress "17/20"
            wait text starChest/progress "20/20"
            wait exists levelChest/readyMark)");
    EXPECT_TRUE(FindFirst<HomeChests>()->CheckStarChestReady());
}

TEST_F(HomeScreenTest, ANewcomerHasOnlyThePlatesThatHeNeeds) {
    account.currentLevel = 2;
    OpenHome();
    Play("expect exists FreeBox \n expect exists Right/Settings \n expect gone Missions \n expect gone Offer");
}

TEST_F(HomeScreenTest, AfterTheLastLevelTheGoldenButtonLeadsToTheTournamentIfThereIsOne) {
    const int levelCount = LevelDataManager::Instance().GetLevelCount();
    SetGates({});
    account.currentLevel = levelCount;
    OpenHome();
    Play(R"(expect text startButtonLabel "All levels won")");

    SetGates({"tournament_of_champions", "hard_level_ui"});
    // With the tournament gate open, being past the last level leads to the tournament, and the
    // hard mark follows from its round.
    account.currentLevel = levelCount + 1;
    constexpr int firstHardRound = 4;
    GRPlayerData::SetCurrentToCLevel(firstHardRound);
    Play("wait text startButtonLabel contains Champions \n expect exists hardMark");
}

TEST_F(HomeScreenTest, ASeparateTicketStoreCountsTheDiamondsTowardsTheCheapestMissingWrestler) {
    SetGates({"separated_ticket_store", "season_store_v2"});
    StoreDataManager::Instance().Unload();
    const auto row = [](std::string_view key, int price) {
        return fmt::format(R"({{"PackageID": "{0}", "Convert_Currency_From": "HardCurrency",
                                "Convert_Currency_To": "Shard_{0}", "CurrencyCountFrom": {1}}})",
                           key, price);
    };
    // Each row sells one wrestler's shards for diamonds. The prices are unsorted, so the cheapest
    // package cannot be found simply by taking the first.
    StoreDataManager::Instance().LoadText(
        fmt::format("[{}, {}, {}, {}]", row("comet", 10), row("yeti", 300), row("oma", 20), row("diva", 200)));
    Give("HardCurrency", 50);
    OpenHome();
    const Ref<TicketStoreButton> button = FindFirst<TicketStoreButton>();
    // Comet at 10 is not missing and oma at 20 has a count of 0, so diva at 200 wins over yeti at
    // 300. The store began an hour ago and lasts a day, hence 23h.
    button->UpdateSeasonStore({{"comet", 1}, {"yeti", 1}, {"oma", 0}, {"diva", 1}}, now - 3600);
    Play(R"(wait text ticketStore/progress "50/200"
            expect text ticketStore/Name contains 23h
            expect gone Diamonds
            expect gone levelChest)");
    EXPECT_FALSE(button->CheckIfRotatingStoreCollectable());

    Give("HardCurrency", 160);
    // 3600 + 82799 seconds is one second short of a day, so the store runs out during the wait.
    // The diamonds are now 50 + 160 = 210, enough for diva.
    now += 23 * 3600 - 1;
    Play(R"(wait text ticketStore/progress "210/200"
            expect exists ticketStore/readyMark
            expect text ticketStore/Name Refreshing...)");
    // An empty update does not clear the choice; diva remains the cheapest package.
    button->UpdateSeasonStore({}, now);
    EXPECT_EQ(button->GetCheapestPackage()->ID, "diva");
}

TEST_F(HomeScreenTest, TheChatLineNeverShowsABlockedPlayer) {
    ChatChannel& chat = screen->AddComponent<ChatChannelManager>()->GetChannel(ChatChannelType::GLOBAL);
    OpenHome();
    chat.Receive(JsonObject{{"UDID", "1"}, {"UserName", "Ann"}, {"Message", "Hi"}}, 1);
    // Bob is blocked before his message arrives, so Ann's line stays. Ann is blocked after hers is
    // shown, so a line already on display has to go as well.
    account.Social.BlockUser("2", "Bob");
    chat.Receive(JsonObject{{"UDID", "2"}, {"UserName", "Bob"}, {"Message", "Boo"}}, 2);
    Play(R"(expect exists "text:Ann: Hi")");
    account.Social.BlockUser("1", "Ann");
    Play(R"(expect gone "text:Ann: Hi")");
}

}  // namespace
