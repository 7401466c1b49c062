#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "inventory/tiles/ItemTileSimple.h"
#include "loot/flights/ItemTravelManager.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "loot/tiles/RewardList.h"
#include "loot/tiles/RewardTileScript.h"
#include "profile/ItemManager.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/tables/XPLevelData.h"

namespace {

/// The tiles of items and rewards in all their modes, and coins that fly to a counter.
class RewardsPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, coins, shelf);
        ACTIONS(f, Fly, Unlock);
    }

    void OnCreate() override { Tables::LoadAll(ContentFolder::Demo()); }

    void OnFirstFrame() override {
        MakeSamplePlayer().TrackCurrentShardAmounts();
        AddItemTiles();
        AddRewardTiles();
        AddLines();
    }

private:
    template <class Tile>
    Ref<Tile> Add(std::string_view shortName) {
        return Instantiate<Tile>(fmt::format("screens/{}", shortName), shelf);
    }

    void AddItemTiles() {
        using enum ItemNumberOrientation;
        const auto add = [this](const char* reward, ItemNumberOrientation orientation) {
            const Ref<ItemTileScript> tile = ItemTileScript::CreateItemTile(shelf);
            tile->Populate(RewardEntry(reward), orientation);
            return tile;
        };
        for (const ItemNumberOrientation orientation : {None, Below, Above, InStack, Overlapping, XP})
            add("HardCurrency:25", orientation);
        add("Gear_Boots_2:3", OnRight);
        add("Poster_owl", Overlapping);
        add("Gear_Tape_1:3", OnLeft);
        add("Shard_diva:10", Overlapping)->ShowXtra(5);
        add("SoftCurrency:250000", Overlapping)->ShowLootCrates({true, false, false});
        add("Gear_Pads_3", None)->OverrideImageColor(Color::White(), PictureEffect::Grey);
    }

    void AddRewardTiles() {
        ItemTileSimple::CreateItemTileSimple(shelf)->Populate(RewardEntry("SoftCurrency:1200"), true, true);
        ItemTileSimple::CreateItemTileSimple(shelf)->Populate(RewardEntry("HealthPack:2"), false, false);
        for (const char* reward : {"HardCurrency:250", "Poster_oma", "Skin_diva_Gala"})
            ItemManager::Instance()->PopulateItemPanel(shelf, RewardEntry(reward));
        ItemManager::Instance()->PopulateItemPanel(shelf, RewardEntry("SoftCurrency:50"),
                                                   {.currencyMode = CurrencyTileMode::WithoutAmount});
        ItemTileScript::CreateItemTile(Add<SimRewardTileScript>("reward_drop_tile")->rewardAttachNode)
            ->Populate(RewardEntry("Shard_owl:3"), ItemNumberOrientation::Overlapping);
        for (const bool isCollected : {false, true}) {
            const Ref<AwardTokenTile> token = Add<AwardTokenTile>("reward_token_tile");
            token->Populate(RewardEntry("HardCurrency:5"));
            token->SetCollected(isCollected);
        }
        for (const char* reward : {"Shard_yeti:6", "Shard_comet:3", "SoftCurrency:10"}) {
            CharacterRewardItem::CreateCharacterRewardItemTile(shelf, CharacterRewardItem::CreatedStatus::EndLevel)
                ->Populate(RewardEntry(reward));
        }
        for (const char* reward : {"SoftCurrency:12000", "Shard_owl:3", "Poster_chef"}) {
            const Ref<RewardListItem> item = Add<RewardListItem>("reward_list_item");
            item->Set(RewardEntry(reward));
            item->SetCheck(item->GetReward().IsCharacterShard());
        }
    }

    void AddLines() {
        using enum RewardTileMode;
        const auto add = [this](RewardTileMode mode, const char* reward) {
            const Ref<RewardTileScript> line = Add<RewardTileScript>("reward_line_tile");
            line->TileMode = mode;
            line->Populate(RewardEntry(reward), true);
            return line;
        };
        add(Looted, "Poster_diva");
        add(PrepDisplay, "Gear_Boots_2");
        add(PostMatchRankPoint, "PVPRankPoint:24");
        add(PostMatchFamePoint, "PVPFamePoint:150");
        add(Currency, "SoftCurrency:1200");

        const Ref<RewardTileScript> gems = add(LootGemCounter, "BagToken_Common");
        gems->MaxLootGemCount = 12;
        gems->RewardAdded = 7;
        gems->UpdateFillBar();
        gems->SetMilestoneTicks({3, 6, 10});

        const Ref<RewardTileScript> rank = add(Currency, "PlayerRankXP:3");
        rank->mLevelData = XPLevelData::Measure(130, 4, 50, [](int level) { return level * 30; });
        rank->RewardAdded = 3;
        rank->UpdateFillBar();
    }

    void Fly() {
        const Vec3 counter = coins->FindByName("icon")->GetTransform().GetPosition();
        ItemTravelManager::Instance()->AddRewards("SoftCurrency", 2350, Vec3(0), counter,
                                                  {this, &RewardsPage::OnCollect});
    }

    void OnCollect(bool isOver, int amount) {
        if (!isOver) coins->GetComponentInChildren<Label>()->SetText(std::to_string(landed += amount));
    }

    void Unlock() {
        GRResourceData::Current().LastShardCurrencies["Shard_yeti"] = 15;
        CharacterRewardItem::CreateCharacterRewardItemTile({}, CharacterRewardItem::CreatedStatus::Store)
            ->Populate(RewardEntry("Shard_yeti:5"), {}, true);
    }

    Ref<SceneObject> coins;
    Ref<SceneObject> shelf;

    int landed = 0;
};
COMPONENT(RewardsPage);

}  // namespace
