/*
 * Checks how the two sprite holders turn gem types, rarities and names into shipped art, and what
 * they give when there is none. Further tests cover the default arena picture, the table of fixed
 * pictures, and the preloader that fetches battle icons over several frames. Lookups are compared
 * by sprite name where they can be, so a failure tells which picture came instead.
 */
#include "core/tables/ContentFolder.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "icons/SharedSpritesHolder.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/ResourceTest.h"
#include "resources/bundles/BattleIconPreloader.h"
#include "resources/bundles/ODLMiscData.h"
#include "support/TextTables.h"

namespace {

using enum GemType;
using SharedSpritesTest = ResourceTest;

TEST_F(SharedSpritesTest, TheTwoHoldersCountGemsDifferently) {
    // Each row holds the type, its index in SharedSpritesHolder with the flag set, and its index
    // in SharedSpritesHolderDW. Loot and Rainbow are 7 in the first and 6 in the second, so an
    // index from one holder must not be used with the other.
    const std::tuple<GemType, int, int> cases[] = {
        {Black, 0, 0},
        {White, 6, 6},
        {Power_ClearVertical, 7, 7},
        {Power_ClearWhite, 16, 16},
        {Loot, 7, 6},
        {Rainbow, 7, 6},
        {Item, -1, 17},
        {Chest, -1, 18},
        {Obstacle, -1, 6},
        {None, -1, 6},
    };
    for (const auto& [type, holderWide, board] : cases) {
        EXPECT_EQ(SharedSpritesHolder::GetGemTypeIndex(type, true), holderWide) << GetEnumName(type);
        // Without the flag, a type that has no index falls back to 7 instead of -1: Chest gives -1
        // above, 7 here and 18 on the board.
        EXPECT_EQ(SharedSpritesHolder::GetGemTypeIndex(type), holderWide < 0 ? 7 : holderWide);
        EXPECT_EQ(SharedSpritesHolderDW::GetGemTypeIndex(type), board) << GetEnumName(type);
    }
}

TEST_F(SharedSpritesTest, LookUpsFindTheShippedArtOrNothing) {
    Build(R"({"use": "ui/shared-sprites"})");
    SharedSpritesHolder& shared = *SharedSpritesHolder::Instance();
    const SharedSpritesHolderDW& gems = *SharedSpritesHolderDW::Instance();
    // The first icon set for a name stays: the lock comes second, yet the lookup below still gives
    // the craft icon.
    shared.SetPowerupIcon("Hammer", Sprite::Load("icons/craft"));
    shared.SetPowerupIcon("Hammer", Sprite::Load("icons/lock"));
    // Out of range means different things here. Rarity frames are held within their limits, so 9
    // gives frame-5 and 0 gives frame-1, whereas gear state 7 and section -1 find nothing.
    const std::pair<SpritePtr, const char*> cases[] = {
        {shared.GetClassIcon(Red), "gems/red"},
        {shared.GetClassIcon(White), ""},
        {shared.GetCardFrame(Red), "shapes/card#red"},
        {shared.GetCardFrame(Purple), "shapes/card#purple"},
        {shared.GetCardFrame(Loot), ""},
        {shared.GetRarityStarSprite(1), "shapes/star-ruby"},
        {shared.GetRarityFrameSprite(0), "shapes/frame-1"},
        {shared.GetRarityFrameSprite(2), "shapes/frame-2"},
        {shared.GetRarityFrameSprite(9), "shapes/frame-5"},
        {shared.GetGearStateIcon(6), "icons/check"},
        {shared.GetGearStateIcon(7), ""},
        {shared.GetInventorySectionIcon(-1), ""},
        {shared.GetPowerupIcon("Hammer"), "icons/craft"},
        {gems.GetGemSprite(Purple), "gems/purple"},
        {gems.GetGemOutlineIconSprite(Yellow), "gems/yellow#outline"},
        {gems.GetGemFillIconSprite(Loot), "gems/rainbow#fill"},
        {gems.GetIconGemSprite(Blue, IconGemSpriteType::ColorClear), "gems/power-color-blue"},
        {gems.GetIconGemSprite(Chest, IconGemSpriteType::LineClear), "loot/trunk"},
    };
    // A null sprite counts as an empty name, so hits and misses fit in one table.
    for (const auto& [sprite, name] : cases) EXPECT_EQ(sprite ? sprite->GetName() : "", name);
    EXPECT_EQ(gems.GetGemColor(White), Color::White());
    EXPECT_NE(gems.GetGemColor(Rainbow), Color::White());
    EXPECT_TRUE(shared.GetGemModifierInitiateFXTemplate(GemModifier::Submission));
}

TEST_F(SharedSpritesTest, AnArenaWithoutAPictureOfItsOwnGetsTheDefault) {
    const auto screens = std::make_shared<Material>(nullptr);
    SharedSpritesHolder::LoadArenaTexture("", screens);
    // The picture is looked for two frames after the call, so it need not be on the material when
    // LoadArenaTexture returns.
    RunFrames(2);
    EXPECT_EQ(screens->Get<std::shared_ptr<Texture>>("mainTexture")->GetSize(), Int2(512, 256));
}

TEST_F(SharedSpritesTest, EveryFixedPictureOfTheDemoExists) {
    const TextTables tables;
    ODLMiscDataManager& table = ODLMiscDataManager::Instance();
    Tables::Load(table, ContentFolder::Demo());
    for (const char* id :
         {"rpsWheel", "Mystery", "GenericFactionFeudTrophy", "PVPLeague_03", "PVPLeague_06", "PVPLeague_07"}) {
        EXPECT_TRUE(Sprite::Find(table.GetODLPath(id))) << id;
    }
    EXPECT_EQ(table.GetODLPath("Unknown"), "");
}

TEST_F(SharedSpritesTest, ABattleIconThatWasGivenUpCanBeAskedForAgain) {
    BattleIconPreloader& preloader = *BattleIconPreloader::Instance();
    // Clear ends the wait for an icon that is still loading. The same path must then load afresh
    // and not count as already requested.
    preloader.CacheRewardEntrySprite("currency/coin");
    EXPECT_TRUE(preloader.IsLoading());
    preloader.Clear();
    EXPECT_FALSE(preloader.IsLoading());

    preloader.CacheRewardEntrySprite("currency/coin");
    preloader.CacheRewardEntrySprite("currency/missing");
    // The missing icon has to end its loading too, or this wait would fail. It is then told from
    // the found one by its null sprite.
    ASSERT_TRUE(RunUntil([&] { return !preloader.IsLoading(); }));
    EXPECT_EQ(preloader.GetCachedRewardEntrySprite("currency/coin"), Sprite::Load("currency/coin"));
    EXPECT_FALSE(preloader.GetCachedRewardEntrySprite("currency/missing"));
}

}  // namespace
