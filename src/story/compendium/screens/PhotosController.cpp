// The photos that the story has given to the player.

#include "core/events/GlobalEvent.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "story/compendium/CompendiumBadges.h"
#include "story/compendium/GRCompendiumData.h"
#include "story/compendium/SampleCompendium.h"
#include "story/compendium/tables/PhotoData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// A small print. A tap opens it.
class PhotosItem : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, photo, badgeGroup);
        ACTIONS(f, OnClick);
    }

    void OnCreate() override {
        GlobalEvent::AddListener("CHECK_BADGES", this, [this](const EventInfo&) { RefreshBadge(); });
    }

    void Show(const PhotoData* newData) {
        data = newData;
        ShowPicture(data->ThumbnailTexture, photo);
        RefreshBadge();
    }

private:
    void RefreshBadge() {
        badgeGroup->SetActive(data && GRCompendiumData::Holds(GRCompendiumData::Current().Badged, data->ID));
    }

    void OnClick() {
        CompendiumBadges::MarkPhotoSeen(data->ID);
        UIManager::Instance()->QueuePush("frontEnd_compendium_photos_photo_popup", ScreenInfo().Add("pData", data));
    }

    Ref<Image> photo;
    Ref<SceneObject> badgeGroup;
    const PhotoData* data = nullptr;
};

/// The latest photos, the newest first.
class PhotosController : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, list);
    }

    void Populate(const ScreenInfo&) override {
        std::vector<const PhotoData*> photos;
        for (const std::string& id : GRCompendiumData::Current().Unlocked.value_or(GRCompendiumData::Ids())) {
            if (const PhotoData* photo = PhotoDataManager::Instance().GetData(id, AllowNull)) photos.push_back(photo);
        }
        std::ranges::reverse(photos);
        if (photos.size() > maxItems) photos.resize(maxItems);
        list->Show<PhotosItem>(photos, &PhotosItem::Show);
        Neighbour<ITutorial>().TipEvent("CompendiumPhoto", 0);
    }

private:
    static constexpr size_t maxItems = 12;

    Ref<TileList> list;
};

/// One photo with its caption: the row "pData", or the picture "pFilename" of a post, which has none.
class PhotosPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, photo, caption);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const auto* data = info.TryGet<const PhotoData*>("pData");
        ShowPicture(data ? data->PhotoTexture : info.Get<std::string>("pFilename"), photo);
        caption->SetTemplateText(data ? data->Description : "");
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<Image> photo;
    Ref<Label> caption;
};

void FillPhotoSample(PhotosItem& tile) {
    MakeCompendiumSample();
    tile.Show(PhotoDataManager::Instance().GetData(0));
}

ScreenInfo MakePhotoSample() {
    MakeCompendiumSample();
    return ScreenInfo().Add("pData", PhotoDataManager::Instance().GetData(0));
}

}  // namespace

SCREEN("compendium_photo_tile", PhotosItem, FillPhotoSample);
SCREEN("frontEnd_compendium_photos", PhotosController, MakeCompendiumSample);
SCREEN("frontEnd_compendium_photos_photo_popup", PhotosPopup, MakePhotoSample);
