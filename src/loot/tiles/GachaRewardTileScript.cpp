#include "loot/tiles/GachaRewardTileScript.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/gacha/GachaManager.h"
#include "loot/rules/GachaDropTable.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using enum GachaRewardType;

std::string DescribeRange(const GachaRewardTileData& data) {
    switch (data.type) {
    case Wrestler: return "";
    case Skin: return data.itemRewarded.Skin->SkinVisual->SkinName.GetLocalized();
    // These stand for several different items.
    case GachaToken: return QelLocalization::Get("!!MYSTERY_TOKEN");
    case Weapon: return QelLocalization::Get("!!MYSTERY_WEAPON");
    case Consumable: return QelLocalization::Get("!!MYSTERY_CONSUMABLE");
    default: break;
    }
    if (data.min == data.max) return QelLocalization::GetFormattedNumber(data.min);
    return FillText(data.type == Shard ? "!!GACHA_REWARD_TP_RANGE" : "!!GACHA_REWARD_DEFAULT_RANGE",
                    {data.min, data.max});
}

/// From a gacha event's own screen, the poster can tell what that event gives of the superstar.
void ShowPoster(const PosterData& poster) {
    UIManager::Instance()->QueuePush("frontEnd_poster_detail",
                                     ScreenInfo()
                                         .Add("wrestler", std::make_shared<WrestlerItem>(*poster.WrestlerToRecruit))
                                         .Add("loot_id", GachaManager::GetOpenDetailEvent()));
}

void FillSample(GachaRewardTileScript& tile) {
    tile.Populate({Shard, InventoryItem("Shard_owl"), 5, 10});
}

}  // namespace

SCREEN("frontEnd_gacha_reward_tile", GachaRewardTileScript, FillSample);

void GachaRewardTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, item, range);
}

void GachaRewardTileScript::Populate(const GachaRewardTileData& data) {
    const bool isWrestler = data.type == Wrestler;
    const PosterData* poster = data.itemRewarded.Poster;
    Callback<Ref<SceneObject>> onClick;
    if (isWrestler) onClick = {this, [poster](Ref<SceneObject>) { ShowPoster(*poster); }};
    item->suppressStars = isWrestler;
    item->Populate(data.itemRewarded, ItemNumberOrientation::None, 0, onClick);
    range->SetText(DescribeRange(data));
}
