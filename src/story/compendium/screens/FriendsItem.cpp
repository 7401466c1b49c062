/*
 * Gathers the wrestlers for the book of friends and draws one of them on a tile. CollectAll joins
 * the group, poster and recipe tables with the player's data into FriendInfo records and sorts
 * them. Show copies one record and sets the widgets from it, so the same tile can later take
 * another wrestler.
 */
#include "story/compendium/screens/FriendsItem.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/RecipeData.h"
#include "resources/loading/ShowPicture.h"
#include "story/compendium/CompendiumBadges.h"
#include "story/compendium/SampleCompendium.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/SSGroupData.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillFriendSample(FriendsItem& tile) {
    // CollectAll reads the current player's data, so the sample must be made first. It has to
    // yield at least one friend, since front() may not be called on an empty list.
    MakeCompendiumSample();
    tile.Show(FriendInfo::CollectAll().front());
}

}  // namespace

SCREEN("compendium_friend_tile", FriendsItem, FillFriendSample);

std::vector<FriendInfo> FriendInfo::CollectAll() {
    const GRResourceData& player = GRResourceData::Current();
    std::vector<FriendInfo> friends;
    for (const SSGroupData* group : SSGroupDataManager::Instance().GetDatabase()) {
        const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(group->ID);
        if (!poster) continue;
        if (player.GetWrestlerBySSGroupID(group->ID)) {
            friends.push_back(
                {.poster = poster, .isUnlocked = true, .isNew = CompendiumBadges::IsNewFriend(poster->ID)});
            continue;
        }
        const std::string shard = poster->ConvertToShardId();
        const int needed = RecipeDataManager::Instance().GetRecipeFromCurrency(shard).shardCount;
        // Whoever the player lacks is listed only if a recipe asks for his shards. This also keeps
        // shardMax above 0 for everyone who is still locked.
        if (needed > 0)
            friends.push_back({.poster = poster, .shardAmount = player.GetCurrencyAmount(shard), .shardMax = needed});
    }
    // False sorts before true, so the key puts owned wrestlers first, then locked ones with
    // shards, then the rest, and the negative rarity puts higher values first. An owned wrestler
    // of rarity 3 gives (false, false, -3) and precedes a locked one of rarity 5 with shards,
    // (true, false, -5). Equal keys keep the table's order.
    std::ranges::stable_sort(friends, {}, [](const FriendInfo& each) {
        return std::tuple(!each.isUnlocked, !each.isUnlocked && each.shardAmount == 0, -each.poster->Rarity);
    });
    return friends;
}

void FriendsItem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, friendName, portrait, shadow, border, shardBar, shardCount, badgeGroup);
}

void FriendsItem::Show(const FriendInfo& newInfo) {
    info = newInfo;
    const bool isKnown = info.isUnlocked || info.shardAmount > 0;
    friendName->SetTemplateText(info.poster->Name);
    portrait->GetObject().SetActive(isKnown);
    portrait->SetEffect(info.isUnlocked ? PictureEffect::None : PictureEffect::Grey);
    shadow->GetObject().SetActive(!isKnown);
    const Ref<Image> picture = isKnown ? portrait : shadow;
    // Holds its own copy of the Ref, since the local variable ends with Show and the callback may
    // come later.
    const auto replaceMissing = [picture](const SpritePtr& found) {
        if (!found) ShowPicture("UI/Portraits/portrait_icon_empty", picture);
    };
    ShowPicture(isKnown ? info.poster->PortraitTexture : info.poster->PosterTexture, picture,
                {.loaded = {this, replaceMissing}});
    border->SetSprite(SharedSpritesHolder::Instance()->GetRarityFrameSprite(info.poster->Rarity));
    shardBar->GetObject().SetActive(isKnown && !info.isUnlocked);
    // An owned wrestler has a shardMax of 0, which must not be divided by; his bar is hidden
    // anyway. With 15 of 60 shards the bar is filled to 0.25.
    if (info.shardMax > 0)
        shardBar->SetFillAmount(static_cast<float>(info.shardAmount) / static_cast<float>(info.shardMax));
    shardCount->SetText(FillText("{0}/{1}", {info.shardAmount, info.shardMax}));
    badgeGroup->SetActive(info.isNew);
}
