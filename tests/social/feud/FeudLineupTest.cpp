#include "social/feud/FeudLineup.h"

#include "core/language/Language.h"
#include "core/time/ServerClock.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "roster/LineupHost.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/UIManager.h"

namespace {

using FeudLineupTest = ProfileTest;

TEST_F(FeudLineupTest, WhoeverIsBookedElsewhereIsReplacedAndTheOthersKeepTheirPlaces) {
    Language::SwitchLanguage(LanguageCode::EN);
    Build(R"({"class": "BoostController", "children": [{"use": "audio/Sound"}, {"use": "ui/services"}]})");
    ReceiveRoster({"CH_comet", "CH_diva", "CH_oma", "CH_chef"});
    const WrestlerPtr booked = inventory.GetWrestler("CH_diva");
    booked->InFightCard = true;
    FeudLineup feud{.feudName = "Feud", .memberName = "Me", .logo = "UI/Misc/feud-trophy"};
    for (const char* id : {"Slots_Lunch_1", "Slots_Lunch_2", "Slots_Lunch_3"})
        feud.slots.push_back(FightCardSlotTemplateDataManager::Instance().GetData(id));
    feud.wrestlers = {nullptr, booked, nullptr, nullptr, inventory.GetWrestler("CH_comet")};
    feud.MinSuperstarsRequired = 2;
    feud.startTime = feud.endTime = QZUtils::EpochToDateTime(now + 3600);
    std::vector<WrestlerPtr> saved;
    feud.save = [&](std::vector<WrestlerPtr> lineup, Completion done) {
        saved = std::move(lineup);
        done.Done();
    };
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_fightcard", ScreenInfo().Add("FeudLineup", feud));
    Play("wait value Save interactable true \n expect text headCountText contains Ready");
    inventory.GetWrestler("CH_comet")->SetCurrentHP(inventory.GetWrestler("CH_comet")->HP() - 1);
    LineupHost::Find()->OnLineupChanged();
    Play("expect text headCountText contains hurt");
    Play("tap Save \n wait gone frontEnd_factionfeud_fightcard");
    ASSERT_EQ(saved.size(), 5u);
    EXPECT_EQ(std::ranges::count(saved, booked), 0);
    EXPECT_EQ(std::ranges::count(saved, nullptr), 2);
    EXPECT_EQ(saved[4], inventory.GetWrestler("CH_comet"));
}

TEST_F(FeudLineupTest, EveryPlaceOfALargeBucketCanBeReached) {
    Build(R"({"class": "BoostController", "children": [{"use": "audio/Sound"}, {"use": "ui/services"}]})");
    FightCardSlotTemplateData small, large;
    small.Populate({{"SlotID", "Small"}, {"Tier", 1}, {"Slots", 3}});
    large.Populate({{"SlotID", "Large"}, {"Tier", 2}, {"Slots", 9}});
    FeudLineup feud{.feudName = "Feud", .memberName = "Me", .slots = {&small, &large}};
    feud.save = [](const std::vector<WrestlerPtr>&, const Completion&) {};
    for (const char* screen : {"frontEnd_factionfeud_fightcard", "frontEnd_factionfeud_fightcard_alt"}) {
        UIManager::Instance()->QueuePush(screen, ScreenInfo().Add("FeudLineup", feud));
        for (int place = 0; place < 9; ++place) Play(fmt::format("wait reachable Bucket[1]/Card[{}]", place));
        UIManager::Instance()->QueuePopToClearStack();
        Play("wait gone Bucket");
    }
}

}  // namespace
