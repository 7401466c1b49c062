/*
 * Drives the reward tiles, item flights, unlock and promotion shows, and notices on a live test
 * screen, then checks what is visible, which outcomes arrive and what the inventory holds. Tests
 * set up the inventory or roster first, start a tile, show or notice, and then advance the game
 * with scripted steps through Play or plain time through RunSeconds. Completions made by the
 * fixture append to one shared list of outcomes, which is how a test proves that a show reported
 * its end exactly once. That list grows for the whole test, so loops that check it either clear it
 * at the start of a round or count on from the earlier entries.
 */
#include <gmock/gmock.h>

#include "core/language/Language.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/sound/AudioSource.h"
#include "engine/storage/Preferences.h"
#include "engine/text/Label.h"
#include "inventory/tiles/CurrencyTileScript.h"
#include "inventory/tiles/ItemTileScript.h"
#include "inventory/tiles/ItemTileSimple.h"
#include "loot/RewardManager.h"
#include "loot/evolution/ActivatePromoteNoticeNode.h"
#include "loot/evolution/EvoSequenceController.h"
#include "loot/flights/ItemTravelManager.h"
#include "loot/flights/TravelIcon.h"
#include "loot/rules/Promotion.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "loot/tiles/RewardList.h"
#include "loot/tiles/RewardTileScript.h"
#include "net/protocol/FightRecords.h"
#include "resources/audio/QelMusicController.h"
#include "superstars/tables/PosterData.h"
#include "support/ItemTables.h"
#include "support/ProfileTest.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/notices/FunctionNoticeNode.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using testing::ElementsAre;
using Status = CharacterRewardItem::CreatedStatus;

// Reports the tutorial as unfinished for as long as it sits on the screen. The activation test
// adds it to get the first time behaviour.
struct FirstTimeFlow : Component, ITutorial {
    bool IsFTUEComplete() const override { return false; }
};

/// Lists all that can be seen of a tile: its texts and pictures with their places and colours.
std::vector<std::string> Describe(const Component& tile) {
    // Two tiles count as alike when these lists are equal, so both the order of the children and
    // each formatted field matter.
    std::vector<std::string> seen;
    // Hidden graphics are skipped: a leftover picture in a switched-off child is no difference,
    // because the player can't see it.
    for (const Ref<Graphic> graphic : tile.GetObject().GetComponentsInChildren<Graphic>(Inactive::Skip)) {
        // The cast that does not fit gives null, so a label leaves the sprite field empty and an
        // image leaves the text field empty.
        const Ref<Image> image = graphic.As<Image>();
        const Ref<Label> label = graphic.As<Label>();
        const Vec3 place = graphic->GetTransform().GetPosition();
        const SpritePtr sprite = image ? image->GetShownSprite() : nullptr;
        // Positions are rounded to whole units and green to one decimal, so tiny float differences
        // do not count. Green stands for the colour as a whole: a black override or a black tint
        // makes the product 0.0, whatever the other factor is.
        seen.push_back(fmt::format("{} {} {} at {:.0f},{:.0f} green {:.1f} {}", graphic->GetObject().GetName(),
                                   sprite ? sprite->GetName() : "", label ? label->GetText() : "", place.x, place.y,
                                   graphic->GetColor().g * graphic->GetTint().g,
                                   static_cast<int>(graphic->GetEffect())));
    }
    return seen;
}

// Also derives from Object so that callbacks can name the fixture as their owner, as Listen and
// the tap handlers do.
class RewardsTest : public ProfileTest, public Object {
protected:
    // The language is fixed before the services are built because the tests compare English texts
    // such as "Uncle Frost unlocked!".
    RewardsTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"use": "ui/services"})");
    }

    /// Fills one tile in each way in turn, twice round. It must always look like a new tile that was filled only so.
    template <class Tile>
    void ExpectNothingIsKept(const std::string& shortName, const std::vector<std::function<void(Tile&)>>& fills) {
        // This tile lives through all rounds and so carries the history, while its rival is made
        // anew for each one. Going round twice also checks the first fill after the last: three
        // fills run as 0, 1, 2, 0, 1, 2.
        const Ref<Tile> reused = Instantiate<Tile>("screens/" + shortName, screen);
        for (size_t i = 0; i < 2 * fills.size(); ++i) {
            const Ref<Tile> fresh = Instantiate<Tile>("screens/" + shortName, screen);
            for (const Ref<Tile> tile : {reused, fresh}) fills[i % fills.size()](*tile);
            // Both tiles get the same second to settle, so animations started by the fill are
            // compared at the same age.
            RunSeconds(1);
            EXPECT_EQ(Describe(*reused), Describe(*fresh)) << shortName << ", fill " << i;
            Destroy(fresh->GetObject());
        }
    }

    // Puts a shard tile on the screen whose end lands in `outcomes`. The tile is returned for
    // tests that must steer it further, for example to start its count or skip it.
    Ref<CharacterRewardItem> ShowShards(const char* reward, Status status) {
        const auto tile = CharacterRewardItem::CreateCharacterRewardItemTile(screen, status);
        tile->Populate(RewardEntry(reward), Listen());
        return tile;
    }

    // Each call gives a new completion, but they share one list, so the entries tell the order of
    // arrival and not which tile or show reported.
    Completion Listen() {
        return Completion(this, [this](Outcome outcome) { outcomes.push_back(outcome); });
    }

    // Outcomes in the order they came, from each completion that Listen has made in this test.
    std::vector<Outcome> outcomes;
};

TEST_F(RewardsTest, ATileKeepsNothingOfWhatItShowedBefore) {
    using enum ItemNumberOrientation;
    // The first fill switches on extras that the later ones never mention: loot crates, a grey
    // picture, black text. Whatever Populate fails to reset would still show in the second round
    // trip. The last fill is an empty entry, which must clear the tile as well.
    ExpectNothingIsKept<ItemTileScript>("all_item_tile",
                                        {[](auto& tile) {
                                             tile.Populate(RewardEntry("HardCurrency:5"), Below);
                                             tile.ShowXtra(3);
                                             tile.ShowLootCrates({true, false});
                                             tile.OverrideImageColor(Color::Black(), PictureEffect::Grey);
                                             tile.OverrideTextColor(Color::Black());
                                         },
                                         [](auto& tile) {
                                             tile.Populate(RewardEntry("HardCurrency:7"), XP,
                                                           {.spriteOverride = Sprite::Load("icons/lock")});
                                         },
                                         [](auto& tile) { tile.Populate(RewardEntry("HardCurrency:7"), OnRight); },
                                         [](auto& tile) { tile.Populate(RewardEntry("Poster_owl"), Above); },
                                         [](auto& tile) { tile.Populate(RewardEntry("SoftCurrency:9"), InStack); },
                                         [](auto& tile) { tile.Populate(RewardEntry(), None); }});
    // Covers the three ways to fill this tile: by reward, by loaded sprite and by sprite path.
    ExpectNothingIsKept<ItemTileSimple>("frontend_itemtile_simple",
                                        {[](auto& tile) { tile.Populate(RewardEntry("HardCurrency:5")); },
                                         [](auto& tile) { tile.Populate(Sprite::Load("icons/lock"), 0); },
                                         [](auto& tile) { tile.Populate("icons/heart", 0, false, false); }});
    // The check mark is set by the first fill alone, so it must be gone when the second reward is
    // set.
    ExpectNothingIsKept<RewardListItem>("reward_list_item",
                                        {[](auto& tile) { tile.Set(RewardEntry("Shard_owl:5")), tile.SetCheck(true); },
                                         [](auto& tile) { tile.Set(RewardEntry("Poster_oma")); }});
    // The first fill shows an amount and the second asks for none, so a kept "5" would be noticed.
    ExpectNothingIsKept<CurrencyTileScript>("reward_currency_tile",
                                            {[](auto& tile) { tile.Populate(RewardEntry("HardCurrency:5"), {}); },
                                             [](auto& tile) {
                                                 tile.Populate(RewardEntry("SoftCurrency:9"),
                                                               {.currencyMode = CurrencyTileMode::WithoutAmount});
                                             }});
    // The tint and the collected state are set after Populate and have no counterpart in the
    // second fill, so the next Populate has to undo both.
    ExpectNothingIsKept<AwardTokenTile>("reward_token_tile",
                                        {[](auto& tile) {
                                             tile.Populate(RewardEntry("HardCurrency:5"));
                                             tile.SetTint(Color::Black());
                                             tile.Collect();
                                         },
                                         [](auto& tile) { tile.Populate(RewardEntry("Poster_oma", 0)); }});
    ExpectNothingIsKept<CharacterRewardItem>("all_characterreward_item_tile",
                                             {[](auto& tile) { tile.Populate(RewardEntry("Shard_owl:1"), {}, true); },
                                              [](auto& tile) { tile.Populate(RewardEntry("SoftCurrency:5")); }});

    // Spelled out as a vector of functions so that the tile type can be deduced from it in the
    // call below.
    std::vector<std::function<void(RewardTileScript&)>> lines;
    for (const RewardTileMode mode :
         {RewardTileMode::Currency, RewardTileMode::LootGemCounter, RewardTileMode::Looted}) {
        // The mode is captured by value because the functions run after this loop has ended.
        lines.push_back([mode](RewardTileScript& tile) {
            // Mode and gem maximum are set before Populate, so they are already in place when it
            // lays out the line. The gem counter gets a maximum of 12, which leaves room for the
            // last milestone tick at 10; the other modes get 0.
            tile.TileMode = mode;
            tile.MaxLootGemCount = mode == RewardTileMode::LootGemCounter ? 12 : 0;
            tile.Populate(RewardEntry(mode == RewardTileMode::Looted ? "Poster_oma" : "PlayerRankXP:3"), true);
            tile.SetMilestoneTicks({3, 6, 10});
        });
    }
    ExpectNothingIsKept("reward_line_tile", lines);
}

TEST_F(RewardsTest, AnItemTileCountsFromTwoUnlessItsCountIsGiven) {
    const Ref<ItemTileScript> tile = ItemTileScript::CreateItemTile(screen);
    // A count of -1 is what the helper passes when a test gives none, and the number then comes
    // from the reward itself.
    const auto fill = [&](const char* reward, int count = -1) {
        tile->Populate(RewardEntry(reward), ItemNumberOrientation::Overlapping, {.itemCountOverride = count});
    };
    // An entry without an amount shows no number at all, and 1200 shows as x1,200. An override of
    // 1 is shown even so, as x1, and wins over the 1200 of the entry.
    fill("HardCurrency");
    Play("expect gone numAmountText");
    fill("HardCurrency:1200");
    Play("expect text numAmountText x1,200");
    fill("HardCurrency:1200", 1);
    Play("expect text numAmountText x1");
    // The new prefix and suffix are set before the fill and must survive it: 25 with an empty
    // prefix and "%" reads 25%.
    tile->OverrideCountPrefixAndSuffix("", "%");
    fill("HardCurrency:25");
    Play("expect text numAmountText 25%");
}

TEST_F(RewardsTest, ATapOnAnItemGoesToItsCallerOrDescribesItOrFallsThrough) {
    int taps = 0;
    const Ref<ItemTileScript> tile = ItemTileScript::CreateItemTile(screen);
    // With a handler and the info suppressed, the tap must reach the caller and open no balloon.
    // The wait of 0.3 seconds gives a wrong balloon time to appear.
    tile->Populate(RewardEntry("HealthPack"), ItemNumberOrientation::None,
                   {.onClick = {this, [&](Ref<SceneObject>) { ++taps; }}, .suppressInfo = true});
    Play("tap ItemTile \n wait 0.3 \n expect gone Balloon");
    // Filling the same tile again without options must drop the old handler and bring the
    // description back.
    tile->Populate(RewardEntry("Weapon_Guitar_1"), ItemNumberOrientation::None);
    Play("tap ItemTile \n wait exists Balloon");
    Destroy(tile->GetObject());

    // The item inside this line has been given no handler of its own, so a tap on it has to fall
    // through to the OnTap of the line.
    const auto line = Instantiate<RewardTileScript>("screens/reward_line_tile", screen);
    line->Populate(RewardEntry("HealthPack"));
    line->OnTap = {this, [&](const RewardEntry&) { ++taps; }};
    Play("tap RewardLine/item");
    // One tap comes from the first fill and one from the line. A third would mean that the second
    // fill had kept the old handler.
    EXPECT_EQ(taps, 2);
}

TEST_F(RewardsTest, WhatLandsAddsUpToTheAmountAndTheEndIsToldOnce) {
    // The amounts run from zero through a few pieces to nine million, so the split into flying
    // pieces has to add up at each size, and zero must still report an end.
    for (const auto& [itemId, amount] : {std::pair("SoftCurrency", 2357),
                                         {"SoftCurrency", 3},
                                         {"SoftCurrency", 9'000'000},
                                         {"HardCurrency", 1013},
                                         {"PresentationStarCurrency", 2},
                                         {"HealthPack", 0}}) {
        int landed = 0;
        std::vector<int> ends;
        // The callback gets the size of each landed part, and at the end one call with isOver set
        // and the total. The total is noted only if it equals the sum so far, otherwise -1 is. For
        // 2357 the list must be exactly [2357], which proves the sum, the total and the single end
        // in one check.
        ItemTravelManager::Instance()->AddRewards(itemId, amount, Vec3(0), Vec3(0, 500, 0),
                                                  {this, [&](bool isOver, int n) {
                                                       if (isOver) return ends.push_back(landed == n ? n : -1);
                                                       landed += n;
                                                   }});
        // Four seconds must be enough for each amount, so the length of the flight may not grow
        // with the number.
        RunSeconds(4);
        EXPECT_THAT(ends, ElementsAre(amount)) << itemId;
        EXPECT_FALSE(FindFirst<TravelIcon>());
    }
}

TEST_F(RewardsTest, OnlyRewardsWithACounterFlyAndTheyFlyToIt) {
    const Ref<ItemTravelManager> flights = ItemTravelManager::Instance();
    // Gives the hard currency a known target on the screen. The gear and the empty entry in the
    // next call have none to fly to and must produce no icon.
    flights->TargetHard = Show(R"({"at": [200, 500]})");
    flights->AddRewards({RewardEntry("Gear_Tape_1:4"), RewardEntry(), RewardEntry("HardCurrency")}, {});
    ASSERT_EQ(FindAll<TravelIcon>().size(), 1);
    Vec3 last(0);
    // The reference turns false once the icon is destroyed, which ends the loop and leaves its
    // position in the last frame before that.
    for (const Ref<TravelIcon> icon = FindFirst<TravelIcon>(); icon; RunFrames())
        last = icon->GetTransform().GetPosition();
    // The position is read once a frame, so the last one seen may lie short of the target; 50
    // units allow for that.
    EXPECT_LT(glm::distance(last, Vec3(200, 500, 0)), 50);
}

TEST_F(RewardsTest, ShardsCountOnFromTileToTileAndUnlockOnce) {
    // The remembered count is where the next tile starts: from 17, two shards count up to 19, and
    // the following tile goes on from there.
    inventory.LastShardCurrencies["Shard_yeti"] = 17;
    ShowShards("Shard_yeti:2", Status::EndLevel);
    Play("expect text shardCountText 17/20 \n wait text shardCountText 19/20 \n wait 1");
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Done));
    // Clears the first tile away so that the text lookups below find the shard counter of the
    // second one.
    screen->DestroyChildren();

    // With this status the tile holds still: after two seconds it shows 19/20 until the caller
    // starts the count. Four shards then lead to 23/20, which passes 20 and opens the unlock
    // screen.
    const auto tile = ShowShards("Shard_yeti:4", Status::ChestOpening);
    Play("wait 2 \n expect text shardCountText 19/20");
    tile->PlayAnimateShard();
    Play("wait text shardCountText 23/20 \n wait text headline contains \"Uncle Frost\"");
    // The tile reports its end only after the unlock screen is through, so there is still just the
    // outcome of the first tile.
    EXPECT_TRUE(tile->WaitingOnCharacterUnlockScreen());
    EXPECT_EQ(outcomes.size(), 1);
    Play("wait exists continuePrompt \n tap Advance \n wait exists unlockedMark \n wait 1");
    EXPECT_EQ(outcomes.size(), 2);

    // None of these three may open an unlock screen: the yeti has already passed 20, the owl
    // counts on from 60, and the poster is marked as a duplicate. Each still reports, which makes
    // 2 + 3 = 5 outcomes.
    inventory.LastShardCurrencies["Shard_owl"] = 60;
    ShowShards("Shard_yeti:4", Status::EndLevel);
    ShowShards("Shard_owl:15", Status::Repopulated);
    RewardEntry duplicate("Poster_oma");
    duplicate.ItemRewarded.PosterUsage = PosterUsageType::Dupe;
    CharacterRewardItem::CreateCharacterRewardItemTile(screen, Status::Store)->Populate(duplicate, Listen());
    Play("wait 5 \n expect gone frontend_characterunlock");
    EXPECT_THAT(outcomes, testing::AllOf(testing::SizeIs(5), testing::Each(Outcome::Done)));
}

TEST_F(RewardsTest, AnOwnedSuperstarsPosterIsShownAsTheShardsThatItBecomes) {
    // With -1 as the remembered count, two posters must appear on the shard counter as +20
    // together.
    inventory.LastShardCurrencies["Shard_oma"] = -1;
    CharacterRewardItem::CreateCharacterRewardItemTile(screen, Status::Store)->Populate(RewardEntry("Poster_oma:2"));
    Play("expect text shardCountText contains +20");
}

TEST_F(RewardsTest, TwoUnlocksComeOneAfterTheOtherAlsoWhenSkipped) {
    // Skipping the count must not lose the unlock that it leads to, nor let the second one jump
    // ahead of it.
    ShowShards("Shard_yeti:20", Status::EndLevel)->SkipToEnd();
    CharacterRewardItem::CreateCharacterRewardItemTile({}, Status::Store)
        ->Populate(RewardEntry("Poster_owl"), Listen(), true);
    Play(R"(wait text headline "Uncle Frost unlocked!"
            wait 3
            tap Advance
            wait text headline "Night Owl is ready to join!")");
    // Each tile reports when its own screen is done. The second screen is showing here, so only
    // the first outcome has come.
    EXPECT_EQ(outcomes.size(), 1);
    // The tap finishes the second show at once, which brings up the prompt, and the Back key then
    // closes it.
    Play("tap Advance \n expect exists continuePrompt \n key Back \n wait 2");
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Done, Outcome::Done));
}

TEST_F(RewardsTest, ASuperstarIsAnnouncedOnceForHisPosterAndHisShards) {
    const RewardEntry poster("Poster_yeti"), shards("Shard_yeti:20");
    for (const RewardEntry& first : {poster, shards}) {
        // Replacing the whole map takes back what the previous round recorded, so both rounds
        // start with the superstar still to be won.
        inventory.LastShardCurrencies = {{"Shard_yeti", 0}};
        // Before the show, either reward alone would complete the superstar. Afterwards neither
        // does, whichever of the two came first, so the other one cannot announce him again.
        EXPECT_TRUE(CharacterRewardItem::Completes(poster) && CharacterRewardItem::Completes(shards));
        CharacterRewardItem::CreateCharacterRewardItemTile({}, Status::Store)->Populate(first, Listen(), true);
        Play("wait exists continuePrompt \n tap Advance \n wait gone frontend_characterunlock \n wait 2");
        EXPECT_FALSE(CharacterRewardItem::Completes(poster) || CharacterRewardItem::Completes(shards));
    }
}

TEST_F(RewardsTest, PresentationsWaitOnTheDeviceAndAnActivationComesFirst) {
    using Evo = EvoSequenceController;
    // The repeated group is stored once and keeps its first place, which gives "SS_oma,SS_owl".
    for (const char* group : {"SS_oma", "SS_owl", "SS_oma"}) Evo::QueueActivatePresentation(group);
    EXPECT_EQ(Preferences::GetString("qel_new_activates_" + account.ID), "SS_oma,SS_owl");
    // A stored list that cannot be parsed must not stop new promotions from being queued.
    Preferences::SetString("qel_new_promotes_" + account.ID, "[broken");
    Evo::QueuePromotePresentation(WrestlerItem("CH_oma_3"));
    Evo::QueuePromotePresentation(WrestlerItem("CH_oma_4"));
    // The group now waits for both shows. The activation goes first, and the promotion comes up
    // once the activation is removed.
    EXPECT_EQ(Evo::ShouldShowPresentation("SS_oma"), EvoSequenceMode::Activate);
    Evo::RemoveActivate("SS_oma");
    EXPECT_EQ(Evo::ShouldShowPresentation("SS_oma"), EvoSequenceMode::Promote);

    // Starting the show takes the promotion off the waiting list, but the wrestler from before
    // stays available until RemovePromote, because the show still needs him for comparison. Of the
    // two queued forms it is CH_oma_4 that is given back.
    Evo::StartEvoEnhanceSequence(std::make_shared<WrestlerItem>("CH_oma_5"), EvoSequenceMode::Promote);
    EXPECT_EQ(Evo::ShouldShowPresentation("SS_oma"), EvoSequenceMode::None);
    EXPECT_EQ(Evo::TryGetPrevWrestler("SS_oma")->Form->ID, "CH_oma_4");
    Evo::RemovePromote("SS_oma");
    EXPECT_FALSE(Evo::TryGetPrevWrestler("SS_oma"));

    // The account ID is part of the storage key, so another player sees nothing waiting, and the
    // first finds the owl again on return.
    const std::string firstPlayer = std::exchange(account.ID, "another");
    EXPECT_EQ(Evo::ShouldShowPresentation("SS_owl"), EvoSequenceMode::None);
    account.ID = firstPlayer;
    EXPECT_EQ(Evo::ShouldShowPresentation("SS_owl"), EvoSequenceMode::Activate);
}

TEST_F(RewardsTest, APromotionCanBeSkippedAtAnyMomentAndGivesTheMusicBack) {
    const Ref<AudioSource> music = Instantiate<QelMusicController>("audio/Music")->GetMusicSource();
    // Moments spread over the show, so the skip hits different stages of it.
    for (const double seconds : {0.3, 1.0, 2.0, 3.5, 4.4, 5.2}) {
        outcomes.clear();
        EvoSequenceController::StartEvoEnhanceSequence(std::make_shared<WrestlerItem>("CH_oma_4"),
                                                       EvoSequenceMode::Promote, Listen());
        // The missing prompt proves that the show is still running when the tap comes.
        Play(fmt::format("wait reachable Advance \n wait {} \n expect gone continuePrompt \n tap Advance", seconds));
        // After a skip the end state must be complete. Indexes count from 0, so stars[3] without
        // stars[4] means four stars, and Gain[1] without Gain[2] means two gains.
        Play("wait 0.7 \n expect gone Token \n expect exists starRow/stars[3] \n expect gone starRow/stars[4]");
        Play("expect text wrestlerName \"Oma Avalanche\" \n expect exists Gain[1] \n expect gone Gain[2]");
        // The music stays silent while the finished show is still open and returns when it closes.
        EXPECT_EQ(music->GetVolume(), 0);
        // The Back key follows right on the closing tap. Two ways out in a row must still give a
        // single outcome.
        Play("tap Advance \n key Back \n wait gone frontEnd_evoSequence \n wait 1");
        EXPECT_THAT(outcomes, ElementsAre(Outcome::Done)) << seconds;
        EXPECT_EQ(music->GetVolume(), 1);
        EXPECT_FALSE(InputLock::IsLocked());
    }

    // The list is not cleared here, so it still holds the Done of the last round. Clearing the
    // screen stack in the middle of the show must add Dropped and still bring the music back.
    EvoSequenceController::StartEvoEnhanceSequence(std::make_shared<WrestlerItem>("CH_yeti"), EvoSequenceMode::Activate,
                                                   Listen());
    RunSeconds(1);
    UIManager::Instance()->ClearStackImmediate(UIManager::NextScene::Other);
    RunSeconds(1);
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Done, Outcome::Dropped));
    EXPECT_EQ(music->GetVolume(), 1);
}

TEST_F(RewardsTest, TheBackKeyLeadsOutOfEveryOtherShowAtAnyMoment) {
    const Ref<AudioSource> music = Instantiate<QelMusicController>("audio/Music")->GetMusicSource();
    // The seconds say how far into each show the key is tried, in steps of 0.45: for 1.0 that is
    // 0, 0.45 and 0.9.
    for (const auto& [show, seconds] : {std::pair("frontEnd_evoSequence", 3.0),
                                        {"frontEnd_recruitSequence", 4.0},
                                        {"frontend_characterunlock", 1.0},
                                        {"frontEnd_upgradeSequence", 3.0}}) {
        for (double moment = 0; moment < seconds; moment += 0.45) {
            SCOPED_TRACE(fmt::format("{} after {} s", show, moment));
            outcomes.clear();
            ScreenInfo info;
            // One set of values serves all four shows, so it carries the keys of each of them.
            info.Add("wrestler", std::make_shared<WrestlerItem>("CH_owl"))
                .Add("mode", EvoSequenceMode::Activate)
                .Add("poster", PosterDataManager::Instance().GetData("Poster_owl"))
                .Add("characterData", CharacterRewardItem::CharacterData{"Shard_owl"})
                .Add("CURRENCY_ID_1", "Gear_Tape_1")
                .Add("callback", Listen());
            UIManager::Instance()->QueuePush(show, info, true);
            Play(fmt::format("wait reachable Advance \n wait {} \n key Back \n wait 0.4", moment));
            // The name is compared as a string_view because two plain char pointers would compare
            // by address. In the other three shows the first Back jumps to the finished picture
            // and a second one closes it; the upgrade show closes on the first.
            if (show != std::string_view("frontEnd_upgradeSequence"))
                Play("expect exists headline \n expect exists continuePrompt \n expect gone darkness \n key Back");
            RunSeconds(1.5);
            EXPECT_FALSE(UIManager::Instance()->IsOpen(show));
            EXPECT_THAT(outcomes, ElementsAre(Outcome::Done));
            EXPECT_EQ(music->GetVolume(), 1);
            EXPECT_FALSE(InputLock::IsLocked());
        }
    }
}

TEST_F(RewardsTest, TheGearShowEndsByItselfEvenWithPiecesMissing) {
    ScreenInfo info;
    // The first slot is absent and the third names an unknown item, so one card remains. No key is
    // pressed: the show has to run to its end and close alone.
    info.Add("wrestler", std::make_shared<WrestlerItem>("CH_yeti")).Add("CURRENCY_ID_2", "Gear_Tape_1");
    UIManager::Instance()->QueuePush("frontEnd_upgradeSequence", info.Add("CURRENCY_ID_3", "Nothing"));
    Play("wait exists Card \n expect gone Card[1] \n wait exists headline \n wait gone frontEnd_upgradeSequence");
}

TEST_F(RewardsTest, AnOfferThatNoLongerAppliesDoesNotHoldUpTheQueue) {
    // The roster is already past each offer below: the comet is owned in a later form, and the
    // promotable yeti is in the fight card. Such a notice must step aside within a few frames, or
    // those behind it would never come up.
    ReceiveRoster({"CH_comet_2", "CH_yeti_2"});
    inventory.GetWrestler("CH_yeti_2")->InFightCard = true;
    using enum ActivatePromoteMode;
    for (const auto& [mode, id] : {std::pair(Activate, "CH_comet"), {Promote, "CH_comet"}, {Promote, "CH_yeti_2"}}) {
        std::make_shared<ActivatePromoteNoticeNode>(mode, id)->Queue(GameNoticeTriggerContext::Immediately);
        RunFrames(5);
        EXPECT_FALSE(GameNoticeManager::Instance()->IsShowingNotification()) << id;
    }
}

TEST_F(RewardsTest, ThePreviewOfAPromotionCountsGearAndLeavesTheWrestlerAlone) {
    ReceiveRoster({"CH_comet"});
    WrestlerItem& comet = *inventory.Wrestlers[0];
    // The preview is compared with the next form made by CreateNextSS(false). Its HP must be
    // higher, which shows that the gear is counted, while the wrestler himself keeps his form.
    comet.GearLevel = 3;
    const WrestlerPtr preview = Promotion::Preview(comet);
    EXPECT_EQ(comet.Form->ID, "CH_comet");
    EXPECT_GT(preview->HP(), comet.CreateNextSS(false)->HP());
}

TEST_F(RewardsTest, DuringTheFirstTimeFlowAnActivationNeedsNoServer) {
    screen->AddComponent<FirstTimeFlow>();
    Build(R"({"components": ["StoreEntrance"]})");
    // The amounts show the price: 31 shards leave 1, so it takes 30, and 1400 + 200 coins leave
    // 100, so it takes 1500. With 1400 the first tap therefore leads to the shop instead.
    Give("Shard_lobster", 31);
    Give("SoftCurrency", 1400);
    std::make_shared<ActivatePromoteNoticeNode>(ActivatePromoteMode::Activate, "CH_lobster")
        ->Queue(GameNoticeTriggerContext::Immediately);
    bool hasNewsCome = false;
    // Queued behind the activation, this notice tells whether the queue moves on too early.
    FunctionNoticeNode::CreateGenericFunctionNotice("News", [&] { hasNewsCome = true; });
    Play("tap actionButton \n wait reachable Buy \n key Back \n wait reachable actionButton");
    // Going to the shop and back must neither activate anyone nor lose the notice.
    EXPECT_TRUE(inventory.Wrestlers.empty());

    Give("SoftCurrency", 200);
    Play("tap actionButton \n wait exists frontEnd_evoSequence");
    EXPECT_TRUE(inventory.GetWrestler("CH_lobster"));
    EXPECT_EQ(inventory.GetCurrencyAmount("Shard_lobster"), 1);
    EXPECT_EQ(inventory.SoftCurrency(), 100);
    EXPECT_FALSE(hasNewsCome) << "news wait until the ceremony is over";
}

TEST_F(RewardsTest, AFightsRewardsAreSplitAndItsStarsCounted) {
    // A win with three zeros still earns one star, and a defeat earns none whatever its numbers
    // are.
    EXPECT_EQ(RewardManager::GetStarCount(true, std::array{5, 1, 9}), 3);
    EXPECT_EQ(RewardManager::GetStarCount(true, std::array{0, 0, 0}), 1);
    EXPECT_EQ(RewardManager::GetStarCount(false, std::array{5}), 0);

    const std::vector<RewardEntry> won(4, RewardEntry("HardCurrency", 1));
    // Four rewards are split at the base count, which is held between 0 and 4: 3 gives 3 and 1, 9
    // gives 4 and 0, and -1 counts as 0 and gives 0 and 4.
    for (const auto& [baseCount, fromBoxes] : {std::pair{3, 1}, {0, 4}, {9, 0}, {-1, 4}}) {
        const QuestRewards rewards{.ItemLooted = won, .BaseRewardsCount = baseCount};
        EXPECT_EQ(rewards.GetBaseRewardsOnly().size(), 4 - fromBoxes) << baseCount;
        EXPECT_EQ(rewards.GetLootBoxRewardsOnly().size(), fromBoxes) << baseCount;
    }

    // The reward carries the size of the change without its sign, so -12 and 12 both read as 12.
    for (const int change : {-12, 12}) {
        const QuestRewards moved = RewardManager::GetPVPOpponentRankReward({.rankpointdeltaopponent = change});
        EXPECT_THAT(DescribeRewards(moved.ItemLooted), ElementsAre("PVPRankPoint:12"));
    }
}

}  // namespace
