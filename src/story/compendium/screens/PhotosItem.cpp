/*
 * Lists the photos that the player has and shows one of them on a tile. Show keeps the table row,
 * which OnClick then marks as seen and hands to the popup. The badge is not stored here:
 * RefreshBadge reads it from the player's data on each Show and each CHECK_BADGES event.
 */
#include "story/compendium/screens/PhotosItem.h"

#include "core/events/GlobalEvent.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "resources/loading/ShowPicture.h"
#include "story/compendium/CompendiumBadges.h"
#include "story/compendium/GRCompendiumData.h"
#include "story/compendium/SampleCompendium.h"
#include "story/compendium/tables/PhotoData.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

void FillPhotoSample(PhotosItem& tile) {
    MakeCompendiumSample();
    tile.Show(PhotoDataManager::Instance().GetData(0));
}

}  // namespace

SCREEN("compendium_photo_tile", PhotosItem, FillPhotoSample);

std::vector<const PhotoData*> PhotosItem::CollectAll() {
    std::vector<const PhotoData*> photos;
    // A player without a list of unlocked photos counts as having none. Ids that the table does
    // not know are passed over.
    for (const std::string& id : GRCompendiumData::Current().Unlocked.value_or(GRCompendiumData::Ids())) {
        if (const PhotoData* photo = PhotoDataManager::Instance().GetData(id, AllowNull)) photos.push_back(photo);
    }
    // Turns the stored order round: a, b, c becomes c, b, a.
    std::ranges::reverse(photos);
    return photos;
}

void PhotosItem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, photo, badgeGroup);
    ACTIONS(f, OnClick);
}

void PhotosItem::OnCreate() {
    GlobalEvent::AddListener("CHECK_BADGES", this, [this](const EventInfo&) { RefreshBadge(); });
}

void PhotosItem::Show(const PhotoData* newData) {
    data = newData;
    ShowPicture(data->ThumbnailTexture, photo);
    RefreshBadge();
}

void PhotosItem::RefreshBadge() {
    // The event can arrive before the first Show, while there is no row yet; the badge is then
    // off.
    badgeGroup->SetActive(data && GRCompendiumData::Holds(GRCompendiumData::Current().Badged, data->ID));
}

void PhotosItem::OnClick() {
    CompendiumBadges::MarkPhotoSeen(data->ID);
    UIManager::Instance()->QueuePush("frontEnd_compendium_photos_photo_popup", ScreenInfo().Add("pData", data));
}
