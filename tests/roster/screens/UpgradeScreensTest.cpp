/*
 * Drives the upgrade tabs, the weapon cache and the skin screen against a server and compares the
 * profile before and after. The fixture logs a player in, grants items by server commands and
 * opens one page at a time for Kid Comet. A table of request cases runs through one shared test,
 * which refuses each request, loses its reply, repeats it and finally loads the player again. The
 * other tests look at single rules of the screens, and some of them edit wrestlers or table rows
 * in memory first, before the page that reads them is opened.
 */
#include <gmock/gmock.h>

#include <regex>

#include "core/language/Language.h"
#include "core/params/MiscParams.h"
#include "engine/input/Things.h"
#include "engine/scene/Transform.h"
#include "engine/text/Label.h"
#include "frontend/home/LaterScreenList.h"
#include "inventory/WeaponRequests.h"
#include "net/api/YKMultiplayer.h"
#include "net/transport/Session.h"
#include "profile/PlayerLoader.h"
#include "profile/tables/RecipeData.h"
#include "roster/UpgradeRequests.h"
#include "roster/screens/trainers/RosterSuperstarTrainersController.h"
#include "roster/screens/trainers/RosterSuperstarTrainersSelectController.h"
#include "roster/tiles/SkinTileScript.h"
#include "roster/tiles/TrainerTiles.h"
#include "social/factions/IFactions.h"
#include "social/factions/protocol/TrainerBuildsChatEntry.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/tables/upgrades/VornGearData.h"
#include "support/OnlineTest.h"
#include "support/ProfileTest.h"
#include "ui/framework/input/QelTouchInputModule.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Stands in for the features that these screens lead to, and notes what it is asked to open or to publish.
class OtherFeatures : public Component, public IFactions {
public:
    // As long as this is empty the player belongs to no faction, and sharing must publish nothing.
    std::string faction;
    std::vector<std::string> asked;

    std::string GetPlayerAllianceName() const override { return faction; }
    // Keeps the entry in its serialised form, so that a test can read it back the way a receiver
    // would.
    void PublishToFaction(const ChatEntryInfo& entry) override { asked.push_back(entry.Serialize()); }
};

// Reports just the block about setting a trainer as active, which is what moves the tutorial's
// trainers to the head of the list.
class TrainerLesson : public Component, public ITutorial {
public:
    bool IsBlockActive(std::string_view blockId) const override { return blockId == "Trainer_Set"; }
};

/// The tabs and screens against the real server. The player has Kid Comet at level 20, 1,000 coins and 50 diamonds.
class UpgradeScreensTest : WantedDemoTables, public OnlineTest {
protected:
    // The services have to stand before the player is loaded, and the first grant waits until the
    // profile is saved.
    UpgradeScreensTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"use": "audio/Sound"})");
        Build(R"({"use": "ui/services"})");
        LoadPlayer();
        Play("wait saved");
        Give("Level_CH_comet 20");
    }

    // Looked up at each use, because LoadPlayer builds the managers anew and a reference kept from
    // before would belong to the earlier login.
    static GRResourceData& Inventory() { return GRResourceData::Current(); }
    static WrestlerPtr Comet() { return Inventory().GetWrestler("CH_comet"); }

    // Serves for the first login and for a fresh one later. The old managers and the request
    // dispatcher, which lives in an object of its own, are destroyed before new ones are built, so
    // whatever the profile shows afterwards was loaded again and not left over.
    void LoadPlayer() {
        if (managers) Destroy(managers);
        if (const auto dispatcher = YKMultiplayer::FindInstance()) Destroy(dispatcher->GetObject());
        managers = Build(ProfileTest::managers);
        LogIn();
        Finish(loader.Run());
    }

    /// Takes a list such as "CH_diva, SoftCurrency 50".
    void Give(std::string_view gifts) {
        for (const std::string& gift : SplitTrimmed(gifts, ',')) {
            // A case without gifts passes an empty text, for which no command may be sent.
            if (!gift.empty()) Play("server give " + gift);
        }
        RunFrames(2);
    }

    /// Shows a tab page or a screen about Kid Comet.
    void Open(std::string_view shortName) {
        // Clears away the page before, so that names in a script cannot match something on an
        // older one.
        CloseAll();
        const ScreenInfo info = ScreenInfo().Add("wrestler", Comet());
        SceneObject& prototype = UITemplates::RequireTemplate(shortName);
        // A template with a UIScreen goes through the screen manager. Anything else is a tab page,
        // which is placed directly under the test's screen and has to be populated and started by
        // hand, since no hub does it here.
        if (prototype.GetComponent<UIScreen>()) return UIManager::Instance()->QueuePush(shortName, info);
        tab = Instantiate(prototype, screen)->GetComponent<UITabScreen>();
        tab->Populate(info);
        tab->Intro();
    }

    // ASSERT_TRUE leaves the function it stands in, which is why this one returns nothing. The
    // wait is needed because the pop is only queued.
    void CloseAll() {
        if (tab) Destroy(tab->GetObject());
        UIManager::Instance()->QueuePopToClearStack();
        ASSERT_TRUE(RunUntil([] { return UIManager::Instance()->GetScreenCount() == 0; }));
    }

    /// Gives Kid Comet the first so many gear slots of his track, and pays for the tiers that he leaves on the way.
    void FillGearSlots(int count) {
        // A finished tier is left only at the start of the next pass. With six slots to a tier, a
        // count of 6 therefore ends on a full tier that is still to be upgraded, while 13 passes
        // two tiers and fills the first slot of the third.
        for (int filled = 0; filled < count; ++filled) {
            if (WrestlerGear::CanUpgradeGear(*Comet())) {
                // Grants exactly the price, so the coins that the test started with are not used
                // up.
                Give(fmt::format("SoftCurrency {}", WrestlerGear::GetTier(*Comet())->UpgradeCost.CurrencyAmount));
                Finish(UpgradeRequests::UpgradeGear(*Comet())->Send());
            }
            const int slot = filled % GetGearSlotCount();
            const ItemDataStrings& item = WrestlerGear::GetTier(*Comet())->GetSlot(slot)->GearCurrency;
            // The grant is just what the slot takes, so equipping leaves nothing over that could
            // disturb a later count.
            Give(fmt::format("{} {}", item.CurrencyID, item.CurrencyAmount));
            Finish(UpgradeRequests::EquipGear(*Comet(), slot)->Send());
        }
    }

    /// All that these requests may change.
    static std::string DescribeProfile() {
        JsonArray parts{Inventory().WeaponInventorySpace};
        for (const auto& [id, amount] : Inventory().CurrencyInventory) {
            // A currency that has dropped to zero must read the same as one that was never held.
            if (amount > 0) parts.push_back(JsonArray{id, amount});
        }
        for (const auto& [id, weapon] : Inventory().Weapons) parts.push_back(weapon->ToDict(true));
        for (const WrestlerPtr& wrestler : Inventory().Wrestlers) {
            JsonObject record = wrestler->ToServerRecord();
            // Health and its time stamp are left out, so that recovery between two snapshots does
            // not count as a change.
            for (const char* key : {"CurrentHP", "HPUpdatedTime"}) record.erase(key);
            parts.push_back(record);
        }
        return WriteJson(parts);
    }

    // Lets two frames pass before asking, so that the answer is not taken before the screen has
    // reacted, and then waits until the block is lifted.
    static bool IsInputFreed() {
        RunFrames(2);
        return RunUntil(std::not_fn(QelTouchInputModule::IsInputBlocked));
    }

    Ref<SceneObject> managers;
    PlayerLoader loader;
    // Holds the tab page that Open made, if any. Full screens are left to the screen manager
    // instead.
    Ref<UITabScreen> tab;
};

// One request and the way to provoke it. The table fills these fields by position, so a new one
// belongs at the end, with a default, or the existing rows would shift.
struct RequestCase {
    // Becomes part of the test's name, so it must be unique and made of letters and digits.
    const char* name;
    /// A part of the request's path.
    const char* path;
    // Granted after the gear slots are filled and before the screen opens, so the filling cannot
    // use them up.
    const char* gifts;
    const char* screen;
    /// The last of these lines sends the request.
    const char* taps;
    // The balance that is compared before and after the request. It need not be money: equipping
    // gear counts the item itself.
    const char* currency = "SoftCurrency";
    // With 0 the balance must stay as it was.
    int price = 0;
    int filledGearSlots = 0;
    /// These lines are played once, beforehand.
    const char* preparation = "";
};

// GoogleTest finds this function through the namespace of the type, and the suite below takes its
// test names from it.
void PrintTo(const RequestCase& request, std::ostream* out) {
    *out << request.name;
}

constexpr char gearTab[] = "frontEnd_roster_gear";
constexpr char movesTab[] = "frontEnd_roster_moveTabScreen";
constexpr char trainersTab[] = "frontEnd_ss_trainers";
constexpr char weaponTab[] = "frontEnd_roster_weapon";
constexpr char skins[] = "frontEnd_roster_skin_select";
constexpr char weaponCache[] = "frontEnd_weapon_cache";
// Used in three places: as the taps that set a trainer, as the preparation for unsetting him, and
// in the test about sharing.
constexpr char setBoogie[] =
    "tap emptySlotButton \n tap \"list/text:Doctor Boogie\" \n tap setButton \n tap Modal/buttonYes";
constexpr char buyGala[] = "tap list/plate \n tap purchaseButton";

// The gifts are chosen to leave a visible remainder. Equipping gear starts with 2 tapes and costs
// 1, so paying twice would leave 0 instead of 1; the skin costs 400 out of 500 tokens. Crafting
// fills 13 slots first, to reach the tier whose item can be made from the boots.
const RequestCase requestCases[] = {
    {"EquipGear", "vx_gear/equip", "Gear_Tape_1 2", gearTab, "tap GearSlot \n tap btnEquip", "Gear_Tape_1", 1},
    {"Craft", "create_from_recipe", "Gear_Boots_1 7", gearTab, "tap GearSlot/text:Craft \n tap btnCraft",
     "SoftCurrency", 200, 13},
    {"UpgradeGear", "vx_gear/upgrade", "", gearTab, "tap goUpgradeButton \n tap levelUpButton", "SoftCurrency", 300, 6},
    {"SwapMove", "assign_active_moves", "", movesTab, "tap Move_comet_3 \n tap equipButton \n tap Move_comet_2"},
    {"SwapMoveInPopup", "assign_active_moves", "", "frontEnd_roster_move_default",
     "tap \"list/text:Sugar Rush Lv. 1\" \n tap btnEquip \n tap \"text:Orbital Noogie\""},
    {"UpgradeMove", "upgrade_move", "", movesTab, "tap upgradeButton", "SoftCurrency", 200},
    {"SetTrainer", "update_trainers", "CH_boogie", trainersTab, setBoogie},
    {"UnsetTrainer", "update_trainers", "CH_boogie", trainersTab, "tap unsetButton \n tap Modal/text:Dismiss",
     "SoftCurrency", 250, 0, setBoogie},
    {"BuySkin", "purchase_item", "SkinShardToken 500", skins, buyGala, "SkinShardToken", 400},
    {"WearSkin", "set_skin", "Skin_comet_Gala", skins, "tap Picture/stackIcon", "SoftCurrency", 0, 0, "tap Continue"},
    {"EquipWeapon", "weapons/equip", "Weapon_Guitar_1", weaponTab, "tap WeaponTile"},
    {"DropWeapon", "weapons/drop", "Weapon_Guitar_1 2", weaponCache, "tap Drop \n tap Modal/text:Drop"},
    {"ImproveWeapon", "weapons/upgrade", "Weapon_Guitar_1 3", weaponCache,
     "tap impButton \n tap WeaponTile \n wait text improveButton contains 150 \n tap improveButton \n tap "
     "upgradeButton",
     "SoftCurrency", 150},
    {"ExpandCache", "increase_limit", "", weaponCache, "tap expandButton \n tap Modal/text:Expand", "HardCurrency", 20},
};

class UpgradeRequestTest : public UpgradeScreensTest, public testing::WithParamInterface<RequestCase> {};

// Runs each case three ways: refused, with the reply lost, and read back after a new login. The
// first two must leave the local profile alone, and the retry must take effect exactly once.
TEST_P(UpgradeRequestTest, ARefusalChangesNothingAndALostReplyIsPaidOnce) {
    const RequestCase& request = GetParam();
    FillGearSlots(request.filledGearSlots);
    Give(request.gifts);
    Open(request.screen);
    Play(request.preparation);
    ASSERT_TRUE(IsInputFreed());
    // The preparation may have sent a request of its own, whose answer has to be in before the
    // snapshot is taken.
    Play("wait answered");
    const std::string before = DescribeProfile();
    const int held = Inventory().GetCurrencyAmount(request.currency);

    // The refusal is put in place ahead of the taps, because the last of them sends the request.
    Play(fmt::format("server refuse -6 at {} \n {}", request.path, request.taps));
    Play("wait text Modal contains \"not the right time\" \n tap Modal/text:OK \n wait gone Modal");
    EXPECT_TRUE(IsInputFreed());
    EXPECT_EQ(DescribeProfile(), before);

    // The refused attempt may have left the page in the middle of a choice, so the same taps need
    // a fresh one.
    Open(request.screen);
    Play(fmt::format("server lose at {} \n {} \n wait exists text:Retry", request.path, request.taps));
    // Without a reply the client does not know the outcome and must not show any change yet.
    EXPECT_EQ(DescribeProfile(), before);
    // The five seconds and the second wait leave room for a further sending, which would then show
    // in the balance.
    Play("tap text:Retry \n wait answered \n wait 5 \n wait answered");
    EXPECT_TRUE(IsInputFreed());
    const std::string after = DescribeProfile();
    // Needed for the cases with price 0, where the balance alone would also fit a request that did
    // nothing.
    EXPECT_NE(after, before);
    EXPECT_EQ(Inventory().GetCurrencyAmount(request.currency), held - request.price);

    CloseAll();
    LoadPlayer();
    // The profile as the client worked it out must equal the one that a new login brings from the
    // server.
    EXPECT_EQ(DescribeProfile(), after);
}

INSTANTIATE_TEST_SUITE_P(Requests, UpgradeRequestTest, testing::ValuesIn(requestCases),
                         testing::PrintToStringParamName());

// The slot wants Gear_Tape_3, which takes three of Gear_Tape_2, and the player has two. The script
// goes into the recipe for the missing piece, crafts it from the three Gear_Tape_1 and must come
// back to the first recipe, now at 3 of 3, with nothing equipped yet.
TEST_F(UpgradeScreensTest, CraftingAMissingInputLeadsBackToTheSlotsItem) {
    Give("Gear_Tape_2 2, Gear_Tape_1 3");
    while (WrestlerGear::GetTier(*Comet())->GetSlot(0)->GearCurrency.CurrencyID != "Gear_Tape_3") ++Comet()->GearLevel;
    Open(gearTab);
    Play(R"(tap GearSlot
            tap recipeGrid/item
            wait exists gearListRoot
            tap btnCraft
            wait gone gearListRoot
            expect text recipeGrid contains "3</color> / 3"
            expect gone btnEquip)");
}

TEST_F(UpgradeScreensTest, TheFirstCurrencyOfARecipeIsItsPriceAndAnyOtherAMaterial) {
    const auto recipe = const_cast<RecipeData*>(RecipeDataManager::Instance().GetData("Craft_Gear_Boots_2"));
    // Adds a second currency to the loaded recipe. The button must go on showing the 200 coins,
    // while the 5 diamonds appear in the grid among the materials.
    recipe->Input.emplace_back(*recipe, "HardCurrency:5");
    Give("Gear_Boots_1 3");
    Comet()->GearLevel = 3;
    Open(gearTab);
    Play("tap GearSlot[1] \n wait text btnCraft 200 \n expect text recipeGrid contains \" / 5\"");
}

TEST_F(UpgradeScreensTest, ATierMayHaveMoreOrFewerSlotsThanSix) {
    // The parameter and the tier are changed together, since the page needs both to reach eight
    // slots. The places added to the tier are copies of its first slot.
    const_cast<int&>(MiscParams::VornGearSlotCount()) = 8;
    auto& slots = const_cast<VornGearData*>(WrestlerGear::GetTier(*Comet()))->Slots;
    slots.resize(8, slots[0]);
    Open(gearTab);
    Play("wait reachable GearSlot[7] \n expect text textProgress contains \"0 of 8\"");
    // An empty place counts neither in the total nor as a visible slot, which leaves 0 of 1.
    for (int slot = 1; slot < 8; ++slot) slots[slot].reset();
    Open(gearTab);
    Play("wait text textProgress contains \"0 of 1\" \n expect gone GearSlot[1]");
    // Marks slot 0 as filled on the local wrestler. As it is the only one left, the tier is
    // complete and the upgrade must be offered.
    Comet()->GearSlotState.set(0);
    Open(gearTab);
    Play("wait reachable goUpgradeButton");
}

TEST_F(UpgradeScreensTest, AMoveThatComesWithALaterLevelSaysSoInPlaceOfBeingEquipped) {
    // Comet is at level 20, so 21 puts the move just one level out of his reach.
    const_cast<WrestlerData*>(Comet()->Form)->InnateCardUnlockLevels[3] = 21;
    Open(movesTab);
    Play("tap Move_comet_3 \n tap equipButton \n wait text TipText contains 21 \n expect gone cancelButton");
}

TEST_F(UpgradeScreensTest, TheTrainersTabHasRoomForManySlots) {
    // Raised before the player is loaded again, so that the new limit holds from the login on. The
    // ninth slot then has index 8.
    const_cast<int&>(MiscParams::TrainerSlotsMax()) = 9;
    LoadPlayer();
    Open(trainersTab);
    Play("wait reachable emptySlotButton \n expect reachable emptySlotButton[8]");
}

TEST_F(UpgradeScreensTest, TheLastGearTierHasNoSlotsAndSomebodyMayHaveNoGearAtAll) {
    // A level equal to the number of tiers stands for a finished track. It has to be read before
    // the table is emptied below, because afterwards there is no track to ask.
    Comet()->GearLevel = WrestlerGear::GetTrack(*Comet())->TierCount();
    Open(gearTab);
    Play("expect exists maxNotice \n expect gone GearSlot \n expect gone goUpgradeButton");
    VornGearDataDataManager::Instance().LoadText("[]");
    Open(gearTab);
    Play("expect exists noGearNotice \n expect gone maxNotice \n expect gone GearSlot \n expect gone tierPanel");
}

TEST_F(UpgradeScreensTest, ASlotForAnotherWrestlerNamesHim) {
    // Replaces the condition of the first slot with one that only Oma's group meets, so the page
    // has to name her and not Comet.
    const_cast<VornGearData*>(WrestlerGear::GetTier(*Comet()))->Slots[0]->Unlock = UnlockCondition("SS_oma");
    Open(gearTab);
    Play(
        "expect text GearSlot \"Oma Avalanche\" \n tap GearSlot \n wait text textRequirement \"Needs: Oma Avalanche\"");
}

TEST_F(UpgradeScreensTest, TakingAnotherWrestlersWeaponAsksFirst) {
    Give("CH_boogie, Weapon_Guitar_1");
    const WrestlerPtr boogie = Inventory().GetWrestler("CH_boogie");
    // The weapon is put into Boogie's hands through a real request, so that server and client
    // agree on who holds it.
    Finish(WeaponRequests::EquipWeapon(*boogie, Inventory().GetFirstWeapon("Weapon_Guitar_1"))->Send());
    Open(weaponTab);
    // After Cancel the test waits for any request to be answered, so a transfer sent by mistake
    // would be seen in the next check.
    Play("tap WeaponTile \n tap Modal/text:Cancel \n wait gone Modal \n wait answered");
    EXPECT_TRUE(boogie->GetEquippedWeapon());
    Play("tap WeaponTile \n tap Modal/text:Equip \n wait exists improveButton");
    EXPECT_FALSE(boogie->GetEquippedWeapon());
}

// The label must show the trainer's bonus of 6 on top of the plain value, while the profile stays
// as it was. CloseScreen returns false because the choice is still unconfirmed.
TEST_F(UpgradeScreensTest, AChosenTrainerIsOnlyAPreviewAndKeepsTheTabOpen) {
    Give("CH_boogie");
    Open(trainersTab);
    const std::string before = DescribeProfile();
    const int plain = Comet()->GetStatForGemType(GemType::Yellow);
    Play("tap emptySlotButton \n tap \"list/text:Doctor Boogie\" \n wait exists setButton");
    const auto buffed = tab.As<RosterSuperstarTrainersController>()->GetBuffedObject();
    ASSERT_EQ(buffed.size(), 1);
    EXPECT_THAT(buffed[0]->GetComponent<Label>()->GetText(), testing::HasSubstr(std::to_string(plain + 6)));
    EXPECT_FALSE(tab->CloseScreen());
    EXPECT_EQ(DescribeProfile(), before);
}

TEST_F(UpgradeScreensTest, TheTalentThatAScreenPromisesIsWhatTheWrestlerGains) {
    // Reads the number after the plus sign in front of the talent icon, buys, and compares. If the
    // label promises 12, the wrestler's talent must be exactly 12 higher once the answer is in.
    const auto expectGain = [this](const char* label, const char* buy) {
        Play(fmt::format("wait reachable {}", buy));
        std::smatch gain;
        const std::string promise = FindThings(label).at(0)->GetComponent<Label>()->GetText();
        ASSERT_TRUE(std::regex_search(promise, gain, std::regex(R"(\+(\d+) <sprite="icons/talent">)"))) << promise;
        const int before = Comet()->Talent();
        Play(fmt::format("tap {} \n wait answered", buy));
        EXPECT_EQ(Comet()->Talent(), before + std::stoi(gain[1])) << label;
    };
    Open(movesTab);
    expectGain("talentGain", "upgradeButton");

    // Five slots are filled beforehand, so equipping the cape in the sixth completes the tier and
    // makes the upgrade at the end possible. The coins suffice: 1,000 less 200 for the move leaves
    // 800, and the tier costs 300.
    FillGearSlots(5);
    Give("Gear_Cape_1");
    Open(gearTab);
    Play("tap GearSlot[5]");
    expectGain("gearStats", "btnEquip");
    Play("tap goUpgradeButton");
    expectGain("levelUpBonus", "levelUpButton");
}

// Follows three ways out of a shortage: a gear item and a move's tokens lead to the find popup,
// the button for more tokens to a grab bag, and a trainer who is not owned to the details of a
// gacha.
TEST_F(UpgradeScreensTest, WhatIsLackingLeadsToWhereItIsFound) {
    Open(gearTab);
    Play("tap GearSlot \n tap btnFind \n wait exists frontEnd_find_item/Place");
    Play("wait exists Locked \n tap frontEnd_find_item/buttonClose \n wait gone frontEnd_find_item");
    Open(movesTab);
    Play("tap upgradeButton \n tap tokenGrid/item \n wait reachable frontEnd_find_item/Tab");
    Play("key Back \n wait gone frontEnd_find_item \n tap getMoreButton");
    Play("wait reachable frontEnd_grabBag/Buy \n key Back \n wait gone frontEnd_grabBag");
    Open(trainersTab);
    Play("tap emptySlotButton \n tap list/text:Mothwing \n wait exists frontEnd_gacha_details");
}

// LaterScreenList comes first among the bases, so it is constructed before the fixture builds the
// services and logs in.
struct ChatScreensTest : LaterScreenList, UpgradeScreensTest {};

TEST_F(ChatScreensTest, TrainersAreSharedWithTheFactionOnceForEachChange) {
    const auto features = screen->AddComponent<OtherFeatures>();
    Give("CH_boogie");
    Open(trainersTab);
    // With no trainer set there is nothing to share, and the player gets a tip instead.
    Play("tap btnShare \n wait text TipText contains first");
    Open(trainersTab);
    Play(setBoogie);
    Play("wait exists unsetButton \n tap btnShare \n frames 2");
    EXPECT_TRUE(features->asked.empty());

    // Once a faction is named the first tap publishes. The second finds the same trainers as
    // before and brings only a tip, so a single entry is expected.
    features->faction = "Night Shift";
    Play("tap btnShare \n frames 2 \n tap btnShare \n wait text TipText contains again");
    ASSERT_EQ(features->asked.size(), 1);
    TrainerBuildsChatEntry entry;
    entry.Deserialize(ParseJsonOrThrow(features->asked[0]).as_object(), Session::Instance()->player.playerId);
    EXPECT_EQ(entry.Type, ChatEntryInfo::EType::TrainerBuilds_v2);
    EXPECT_EQ(entry.SSID, "CH_comet");
    // The message lists each trainer as ID, colon, talent and a closing comma, the comma standing
    // even after the only one.
    EXPECT_EQ(entry.Message, fmt::format("CH_boogie:{},", Inventory().GetWrestler("CH_boogie")->Talent()));

    TrainerBuildsChatEntry other = entry;
    other.timeToken = 7;
    // Two entries are equal in spite of different time tokens, but not for different wrestlers.
    // Copying to the base type cuts off the trainer data, so such an entry does not count as equal
    // either.
    EXPECT_TRUE(entry.Equals(other));
    EXPECT_FALSE(entry.Equals(ChatEntryInfo(other)));
    other.SSID = "CH_diva";
    EXPECT_FALSE(entry.Equals(other));
}

TEST_F(UpgradeScreensTest, ALockedTrainerSlotSaysWhy) {
    // No column of the tuning table raises these ranks.
    const_cast<int&>(MiscParams::TrainerSlotPlayerLevelRequirement().back()) = 5;
    Open(trainersTab);
    Play("tap lockedSlot \n wait text TipText contains stars \n expect gone frontEnd_ss_trainers_select");
}

TEST_F(UpgradeScreensTest, TheTutorialsTrainersLeadTheList) {
    screen->AddComponent<TrainerLesson>();
    // Chef is raised to level 20 so that he would lead a list sorted by talent alone.
    Give("CH_boogie, CH_diva, CH_chef, Level_CH_chef 20");
    Open(trainersTab);
    Play("tap emptySlotButton \n wait reachable list");
    const auto select = FindFirst<RosterSuperstarTrainersSelectController>();
    // A larger y stands higher on the screen. The IDs are alternatives parted by a colon: nobody
    // has a tile for SS_nobody, so the target is Boogie's.
    const auto getHeight = [&](std::string_view groupIds) {
        return select->GetOnBoardingTrainerTarget(groupIds)->GetTransform().GetPosition().y;
    };
    EXPECT_GT(getHeight("SS_nobody:SS_boogie"), getHeight("SS_diva"));
    EXPECT_GT(getHeight("SS_diva"), getHeight("SS_chef")) << "He has the most talent.";
}

TEST_F(UpgradeScreensTest, ASecondCopyOfASkinTurnsOverToWhatItBecame) {
    const auto tile = Instantiate(UITemplates::RequireTemplateComponent<SkinTileScript>("reward_skin_tile"), screen);
    RewardEntry reward("Skin_oma_Gala", 1);
    // The reward is still the skin, and the 25 tokens are what it was turned into. The stamp must
    // come while the skin side is up, and the tokens only after the flip.
    reward.ConvertedToItem = std::make_shared<RewardEntry>("SkinShardToken", 25);
    tile->Populate(reward, {});
    tile->PlayDuplicateTweens();
    Play("wait exists duplicateStamp \n expect gone currencySide");
    tile->PlayDuplicateFlipOverTweens();
    Play("wait gone skinSide \n expect text currencySide contains 25 \n wait 1");
}

// Trying on changes only the picture: no question appears, and the wrestler still wears his
// default skin. The plate then leads to the offer, because the player has none of the 400 tokens
// needed.
TEST_F(UpgradeScreensTest, ASkinThatIsOnlyTriedOnIsNotWorn) {
    Open(skins);
    Play("tap Picture/lockIcon \n wait text currentSkinName contains Trying \n wait answered \n expect gone Modal");
    EXPECT_TRUE(Comet()->IsEquipedSkinVisualDefault());
    Play("tap list/plate \n wait text frontEnd_skin_upsell/amounts contains 400");
}

// The chair is chosen first and then hidden by the filter for stars. It must still count in the
// price of 100 and be used up, which leaves the guitar alone with 100 experience.
TEST_F(UpgradeScreensTest, WeaponsThatAFilterHidesAreStillPaidForAndConsumed) {
    Give("Weapon_Guitar_3, Weapon_Chair_1");
    Open(weaponCache);
    Play(R"(tap impButton
            tap WeaponTile
            tap filterDropDown
            tap text:Star
            key Back
            wait gone WeaponTile
            expect text improveButton contains 100
            tap improveButton
            tap upgradeButton
            wait exists MainBar)");
    ASSERT_EQ(Inventory().Weapons.size(), 1);
    EXPECT_EQ(Inventory().GetFirstWeapon("Weapon_Guitar_3")->Xp, 100);
}

// The gifts make 51 weapons. The first attempt to close only brings a warning; after a single drop
// the warning goes and the same button works.
TEST_F(UpgradeScreensTest, AnOverfullCacheClosesOnlyAfterRoomWasMade) {
    Give("Weapon_Chair_1 26, Weapon_Pan_1 25");
    Open(weaponCache);
    Play(R"(tap frontEnd_weapon_cache/buttonClose
            wait text Modal contains "more weapons than room"
            tap Modal/text:OK
            tap Drop
            tap Modal/text:Drop
            wait gone goWarning
            tap frontEnd_weapon_cache/buttonClose
            wait gone frontEnd_weapon_cache)");
}

}  // namespace
