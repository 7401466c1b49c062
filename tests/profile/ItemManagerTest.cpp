#include "profile/ItemManager.h"

#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "icons/ItemIcons.h"
#include "icons/SharedSpritesHolder.h"
#include "resources/ResourceTest.h"
#include "superstars/tables/EraAndStableData.h"
#include "support/ItemTables.h"

namespace {

using testing::ElementsAre;

class ItemManagerTest : public ResourceTest {
protected:
    Ref<RewardTile> MakeTile(const char* reward, RewardTileOptions options = {}) {
        return manager->PopulateItemPanel(panel, RewardEntry(reward), options);
    }

    ItemTables tables;
    const Ref<SceneObject> sprites = Instantiate("ui/shared-sprites");
    const Ref<ItemManager> manager = Instantiate<ItemManager>("singletons/ItemManager");
    const Ref<SceneObject> panel = Build(R"({"canvas": 0})");
};

TEST_F(ItemManagerTest, ATileShowsAnAmountOnlyWhereItIsWanted) {
    const auto amountOf = [](Ref<RewardTile> tile) {
        const auto labels = tile->GetObject().GetComponentsInChildren<Label>(Inactive::Skip);
        return labels.empty() ? std::string() : std::string(labels[0]->GetText());
    };
    EXPECT_EQ(amountOf(MakeTile("SoftCurrency:12000")), "x12,000");
    EXPECT_EQ(amountOf(MakeTile("SoftCurrency:5", {.currencyMode = CurrencyTileMode::WithoutAmount})), "");
    for (const char* single : {"Poster_oma", "Skin"}) EXPECT_EQ(amountOf(MakeTile(single)), "") << single;
    for (const char* tileless : {"Chair", "Pool"}) EXPECT_FALSE(MakeTile(tileless)) << tileless;
}

TEST_F(ItemManagerTest, ATileCanBeTappedExceptDuringAReveal) {
    const auto canBeTapped = [&](const char* reward, RewardTileOptions options) {
        return MakeTile(reward, options)->GetComponent<Button>()->IsEnabled();
    };
    EXPECT_TRUE(canBeTapped("Skin", {}));
    EXPECT_FALSE(canBeTapped("SoftCurrency", {.isGachaReveal = true}));
    EXPECT_TRUE(canBeTapped("HardCurrency", {.isGachaReveal = true, .showInvPopup = true}));
}

TEST_F(ItemManagerTest, TheLastIconThatWasAskedForStaysAndEveryAskerIsAnswered) {
    const Ref<Image> image = Build(R"({"image": "icons/lock"})")->GetComponent<Image>();
    const auto load = [&](RewardEntry reward) { ItemIcons::LoadItemTextureToImage(image, reward, Listen()); };
    load(RewardEntry("SoftCurrency"));
    load(RewardEntry("HardCurrency", {.icon = "no/such-picture"}));
    RunFrames(5);
    load(RewardEntry("HardCurrency"));
    load(RewardEntry("SoftCurrency"));
    load(RewardEntry("Pool"));
    load(RewardEntry("SoftCurrency"));
    load(RewardEntry("SoftCurrency", {.icon = "icons/heart"}));
    RunFrames(5);
    EXPECT_THAT(heard, ElementsAre("currency/diamond", "currency/diamond", "none", "icons/heart"));
    EXPECT_EQ(image->GetSprite()->GetName(), "icons/heart");
    EXPECT_TRUE(image->IsEnabled());
}

TEST_F(ItemManagerTest, PricesAndClassesFindTheirIconsInTheTables) {
    EXPECT_EQ(Neighbour<ICurrencyIcons>().GetIconTexture("HardCurrency"), "currency/diamond");
    EXPECT_EQ(Neighbour<ICurrencyIcons>().GetIconTexture("Rope"), "");

    tables.Load<EraAndStableDataManager>(
        R"([{"ID": "Color_Blue", "LogoTexture": "boot"}, {"ID": "Color_White", "LogoTexture": "tooth"}])");
    EXPECT_EQ(SharedSpritesHolder::GetClassIconNameFromEra(2), "boot");
    EXPECT_EQ(SharedSpritesHolder::GetClassIconNameFromEra(2, "Aggressive"), "boot_A");
    EXPECT_EQ(SharedSpritesHolder::GetClassIconNameFromEra(6), "");
}

}  // namespace
