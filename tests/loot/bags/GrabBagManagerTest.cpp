/*
 * Plays the trade in grab bags from the offer to the reveal in a launched game, first through the
 * manager's requests and then through the popup that sells, opens and shows the bags. Requests
 * answer later, so a helper keeps the frames running until the completion has come. The contents
 * travel separately, to a claimant that notes them, or to the chests once its owner is gone.
 * Scripted steps both steer the server's replies and press the player's buttons. Buying through
 * the manager needs an earlier request for the offers.
 */
#include "loot/bags/GrabBagManager.h"

#include "engine/storage/Preferences.h"
#include "inventory/chests/ChestManager.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/tables/GrabBagData.h"
#include "profile/inventory/GRResourceData.h"
#include "support/LaunchTest.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;
using testing::Optional;
using Filter = GrabBagManager::RequestBagsFilter;

/// The running game at an empty front end. The player has 150 diamonds and 5,000 coins.
class GrabBagManagerTest : public LaunchTest {
protected:
    // No test body runs before the launch has arrived, so requests and popups find the game ready.
    GrabBagManagerTest() {
        Launch();
        AwaitArrival();
    }

    static GrabBagManager& Bags() { return *GrabBagManager::Instance(); }
    static int GetHeld(std::string_view id) { return GRResourceData::Current().GetCurrencyAmount(id); }

    /// Runs frames until `ask` has answered its completion.
    static Outcome Await(const std::function<void(Completion)>& ask) {
        // The completion writes to this local, which works because the function stays here until
        // the answer has come.
        std::optional<Outcome> answer;
        ask(Completion([&](Outcome outcome) { answer = outcome; }));
        EXPECT_TRUE(RunUntil([&] { return answer.has_value(); }));
        // Input may still be locked when the answer arrives. Waiting for the release keeps the
        // next scripted tap from being lost.
        EXPECT_TRUE(RunUntil([] { return !InputLock::IsLocked(); }, 2));
        // Without an answer the expectation above has already failed, and Dropped lets the test go
        // on without reading an empty optional.
        return answer.value_or(Outcome::Dropped);
    }

    static Outcome Request(Filter filter) {
        return Await([=](Completion received) { Bags().RequestPurchasableBags(filter, received); });
    }

    // Opens one bag per call. `isBuy` chooses between paying the price and using what is held.
    Outcome Open(std::string bagId, bool isBuy, GrabBagManager::Claimant claimant) {
        return Await([&](Completion answered) { Bags().RequestGrabBagBuyOpen(bagId, 1, isBuy, claimant, answered); });
    }

    /// Notes the bag of each reply that it is handed.
    GrabBagManager::Claimant MakeClaimant(const Object& owner) {
        // The owner decides how long the claimant counts: once it is destroyed, the reply goes
        // elsewhere. One entry is noted per reply, not per item, and a reply without items would
        // throw at `at(0)`.
        return {&owner, [this](const std::vector<GrabBagOpenData>& items, const auto&) {
                    claimed.push_back(items.at(0).bagID);
                }};
    }

    // Bag IDs in the order of the replies, so its size is the number of replies handed over.
    std::vector<std::string> claimed;
};

TEST_F(GrabBagManagerTest, ARequestReplacesTheOffersOfItsOwnKindOnly) {
    // For a token bag the stock is the number of tokens held, hence 2 below.
    Play("server give BagToken_Kit 2");
    EXPECT_EQ(Request(Filter::Currency), Outcome::Done);
    EXPECT_EQ(Request(Filter::Token), Outcome::Done);
    ASSERT_TRUE(Bags().FindOffer("SnackBag"));
    EXPECT_EQ(Bags().tokenGrabBags["BagToken_Kit"].at(0).Stock, 2);

    // A refused request must leave the earlier offers standing.
    Play("server refuse -3");
    EXPECT_EQ(Request(Filter::Currency), Outcome::Failed);
    EXPECT_TRUE(Bags().FindOffer("SnackBag"));

    // Each bag is a JSON text inside a JSON string, and the whole is quoted once more for the
    // script, hence the layers of backslashes. The stock "many" is no number, so that bag is
    // dropped while its neighbour is kept.
    const char* bags = R"([\"{\\\"bag_id\\\": \\\"SnackBag\\\", \\\"remaining_stock\\\": \\\"many\\\"}\",)"
                       R"( \"{\\\"bag_id\\\": \\\"FanBag\\\", \\\"remaining_stock\\\": 2}\"])";
    Play(fmt::format(R"(server pretend "[[6505, 0, {}]]")", bags));
    EXPECT_EQ(Request(Filter::Currency), Outcome::Done);
    EXPECT_FALSE(Bags().FindOffer("SnackBag"));
    EXPECT_TRUE(Bags().FindOffer("FanBag"));
    // This offer came with the token request, so the new list of currency bags must not remove it.
    EXPECT_TRUE(Bags().FindOffer("KitBag"));
}

TEST_F(GrabBagManagerTest, WhatComesOutGoesToWhoAskedAndElseToTheChests) {
    const Ref<SceneObject> owner = Build("{}");
    const GrabBagManager::Claimant claimant = MakeClaimant(*owner);
    // Nothing has been requested yet, so there is no offer to buy from.
    EXPECT_EQ(Open("SnackBag", true, claimant), Outcome::Failed);
    Request(Filter::Currency);
    // Taken as a number beforehand, because the purchase changes the offer.
    const int stock = Bags().FindOffer("SnackBag")->Stock;
    EXPECT_EQ(Open("SnackBag", true, claimant), Outcome::Done);
    EXPECT_EQ(Bags().FindOffer("SnackBag")->Stock, stock - 1);
    EXPECT_THAT(claimed, ElementsAre("SnackBag"));
    EXPECT_TRUE(ChestManager::Instance()->Chests.empty());

    // With its owner gone the claimant is no longer called. The purchase still succeeds and the
    // contents wait as a chest, so nothing that was paid for is lost.
    Destroy(owner);
    EXPECT_EQ(Open("SnackBag", true, claimant), Outcome::Done);
    EXPECT_EQ(claimed.size(), 1u);
    EXPECT_EQ(ChestManager::Instance()->Chests.size(), 1u);
}

TEST_F(GrabBagManagerTest, ASecondRequestFailsWhileTheFirstIsOnItsWay) {
    Request(Filter::Currency);
    const int coins = GetHeld("SoftCurrency");
    std::vector<Outcome> answers;
    const Completion::Listener note = [&](Outcome outcome) { answers.push_back(outcome); };
    // Both requests go out before a frame runs. The second is turned down while the first is on
    // its way, so Failed comes before Done and the price is paid once.
    for (int i = 0; i < 2; ++i)
        Bags().RequestGrabBagBuyOpen("SnackBag", 1, true, MakeClaimant(Bags()), Completion(note));
    EXPECT_TRUE(RunUntil([&] { return answers.size() == 2; }));
    EXPECT_THAT(answers, ElementsAre(Outcome::Failed, Outcome::Done));
    EXPECT_EQ(coins - GetHeld("SoftCurrency"), GrabBagDataManager::Instance().GetData("SnackBag")->Cost);

    // After a refusal by the server the caller must get Failed, and not wait for ever.
    Play("server refuse -3");
    EXPECT_EQ(Open("SnackBag", true, MakeClaimant(Bags())), Outcome::Failed);
}

TEST_F(GrabBagManagerTest, AllHeldTokensAreOpenedWithFewRequestsAndTheEndIsAlwaysTold) {
    // The 501 kit tokens come back in two replies and the single rookie token in one, which makes
    // three.
    Play("server give BagToken_Kit 501 \n server give BagToken_Rookie 1 \n frames 2");
    const auto open = [&](std::vector<RewardEntry> rewards) {
        return Await([&](Completion opened) { Bags().TryOpenChests(rewards, MakeClaimant(Bags()), opened); });
    };
    const RewardEntry kit("BagToken_Kit", 1);
    // The same token is listed twice, and coins stand between: neither may lead to extra replies,
    // and every held kit token is used, not just the one named.
    EXPECT_EQ(open({kit, RewardEntry("SoftCurrency", 5), kit, RewardEntry("BagToken_Rookie", 1)}), Outcome::Done);
    EXPECT_THAT(claimed, ElementsAre("KitBag", "KitBag", "RookieBag"));
    EXPECT_EQ(GetHeld("BagToken_Kit"), 0);
    // With no tokens left there is nothing to open, yet the completion is still told.
    EXPECT_EQ(open({kit}), Outcome::Done);

    // When the opening is refused the token stays with the player and no reply is noted. The end
    // is Done here too, so whoever waits for it can go on.
    Play("server give BagToken_Kit 1 \n frames 2 \n server refuse -3 at open_bag");
    EXPECT_EQ(open({kit}), Outcome::Done);
    EXPECT_EQ(GetHeld("BagToken_Kit"), 1);
    EXPECT_EQ(claimed.size(), 3u);
}

TEST_F(GrabBagManagerTest, ATokenBagShowsItsItemsOneByOneAndOpensUntilTheTokensAreGone) {
    Play("server give BagToken_Kit 2 \n frames 2");
    GrabBagPopup::ShowHeld(GrabBag(GrabBagDataManager::Instance().GetData("KitBag"), true));
    // The bag holds five items, and the counter falls with each tap. The first item moves to the
    // tray when the second is shown, hence one tile there at a count of 3. Skipping leads to the
    // grid. The second token allows another opening, which starts with an empty tray, and after it
    // the button is gone.
    Play(R"(wait reachable frontEnd_grabBag/Open
            expect text NumAvailable "2 left"
            expect gone frontEnd_grabBag/Buy
            tap frontEnd_grabBag/Open
            wait text hint "Tap to open"
            expect text BagRevealCount 5
            tap tapArea
            wait text hint "Tap to go on"
            expect text BagRevealCount 4
            tap tapArea
            wait text hint "Tap to go on"
            expect text BagRevealCount 3
            expect exists tray/ItemTile
            expect gone tray/ItemTile[1]
            tap skipButton
            wait exists prizeGrid/item
            tap OpenAgain
            wait text hint "Tap to open"
            expect gone tray/ItemTile
            key Back
            wait exists prizeGrid/item
            expect gone OpenAgain
            key Back
            wait gone frontEnd_grabBag)");
    EXPECT_EQ(GetHeld("BagToken_Kit"), 0);
    EXPECT_FALSE(InputLock::IsLocked());
}

TEST_F(GrabBagManagerTest, AnOpenPopupSellsItsBagAgainAfterTheRestock) {
    GrabBagPopup::ShowOffer(*GrabBagDataManager::Instance().GetData("SnackBag"));
    // The clock jumps while the popup is open, and the frames let it notice. The purchase must
    // then work without closing and opening it again.
    Play(R"(wait reachable frontEnd_grabBag/Buy
            server clock 12 hours
            frames 3
            tap frontEnd_grabBag/Buy
            wait text hint "Tap to open")");
}

TEST_F(GrabBagManagerTest, AVideoPaysTheTokenOfItsBag) {
    // Consent and level are in place before the popup opens, so it can offer the video straight
    // away.
    Preferences::SetInt("AdsConsent", 1);
    Play("server give Level 20 \n wait answered");
    GrabBagPopup::ShowRewardedVideo("BagToken_Common", "Home");
    // The bag opens after the trailer. Since a video paid for it, there is no button to buy again,
    // only the wait for the next one.
    Play(R"(wait reachable "frontEnd_grabBag/text:Watch a video"
            tap frontEnd_grabBag/Open
            wait exists Trailer
            wait text hint "Tap to open"
            key Back
            tap QuickBack
            wait text frontEnd_grabBag contains "Next video in"
            expect gone BuyAgain)");
}

TEST_F(GrabBagManagerTest, ACompletedMissionHandsItsBagToThePopup) {
    const auto showMission = [&](bool isComplete) {
        // Answers at once with fixed contents, so the popup is tested without a mission or a
        // server reply.
        const auto claim = [](const GrabBagManager::Claimant& claimant) {
            claimant({{.bagID = "KitBag", .itemID = "SoftCurrency", .amount = 50}}, {});
        };
        UIManager::Instance()->QueuePush(
            "frontEnd_grabBag", ScreenInfo()
                                    .Add("grabbag", GrabBag(GrabBagDataManager::Instance().GetData("KitBag"), true))
                                    .Add("grabbag_mode", GrabBagMode::MissionReward)
                                    .Add("grabbag_progress_description", "Win five fights")
                                    .Add("grabbag_progress", 3)
                                    .Add("grabbag_reward_available", isComplete)
                                    .Add("grabbag_claim", Callback<GrabBagManager::Claimant>(&Bags(), claim)));
    };
    // A progress of 3 must show as three check marks, the last with index 2, and an unfinished
    // mission offers no claim.
    showMission(false);
    Play(R"(wait exists "frontEnd_grabBag/text:Win five fights"
            expect exists MissionReward_ProgressCheckmarks[2]
            expect gone MissionReward_ProgressCheckmarks[3]
            expect gone Claim
            wait 1
            key Back
            wait gone frontEnd_grabBag)");
    // The progress is the same as before: the flag alone makes the claim button appear.
    showMission(true);
    Play(R"(tap Claim
            wait text hint "Tap to open"
            key Back
            tap Collect
            wait gone frontEnd_grabBag)");
}

TEST_F(GrabBagManagerTest, WhoeverJoinsByABagIsAnnounced) {
    const auto open = [this](std::vector<GrabBagOpenData> items) {
        // The items are copied into the callback because it is called later, on the tap.
        const auto claim = [items](const GrabBagManager::Claimant& claimant) { claimant(items, {}); };
        UIManager::Instance()->QueuePush(
            "frontEnd_grabBag", ScreenInfo()
                                    .Add("grabbag", GrabBag(GrabBagDataManager::Instance().GetData("KitBag"), true))
                                    .Add("grabbag_mode", GrabBagMode::MissionReward)
                                    .Add("grabbag_reward_available", true)
                                    .Add("grabbag_claim", Callback<GrabBagManager::Claimant>(&Bags(), claim)));
        Play("tap Claim \n wait text hint \"Tap to open\" \n key Back");
    };
    const GrabBagOpenData shards{.bagID = "KitBag", .itemID = "Shard_diva", .amount = 10};
    // Ten shards alone announce nobody. The next bag brings two more lots of ten, and that opens
    // the unlock screen.
    open({shards});
    Play("tap Collect \n wait gone frontEnd_grabBag");
    open({shards, shards});
    // The first Back ends the show and the second closes it, which uncovers the popup with its
    // contents still to be collected.
    Play("wait exists frontend_characterunlock \n wait 1 \n key Back \n wait 1 \n key Back");
    Play("tap Collect \n wait gone frontEnd_grabBag");
}

}  // namespace
