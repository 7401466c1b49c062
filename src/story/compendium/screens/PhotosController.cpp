// The photos that the story has given to the player.

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "story/compendium/SampleCompendium.h"
#include "story/compendium/screens/PhotosItem.h"
#include "story/compendium/tables/PhotoData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The latest photos, the newest first.
class PhotosController : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, list);
    }

    void Populate(const ScreenInfo&) override {
        std::vector<const PhotoData*> photos = PhotosItem::CollectAll();
        // CollectAll puts the newest first, so the cut drops the oldest: of 15 photos the last 3
        // go. The check is needed because resize would fill a shorter list up with null pointers,
        // which PhotosItem::Show dereferences.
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
        // A photo from the table wins. The file name is asked for only when there is no row, so a
        // caller that passes "pData" can leave it out.
        const auto* data = info.TryGet<const PhotoData*>("pData");
        ShowPicture(data ? data->PhotoTexture : info.Get<std::string>("pFilename"), photo);
        caption->SetTemplateText(data ? data->Description : "");
        // Comes last, so that the picture has been asked for and the caption set before the base
        // class pushes the popup.
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<Image> photo;
    Ref<Label> caption;
};

// Opens the popup with the table's first photo, the same way as a tap on a tile does.
ScreenInfo MakePhotoSample() {
    MakeCompendiumSample();
    return ScreenInfo().Add("pData", PhotoDataManager::Instance().GetData(0));
}

}  // namespace

SCREEN("frontEnd_compendium_photos", PhotosController, MakeCompendiumSample);
// PhotosItem::OnClick pushes the popup by this name, so the two must change together.
SCREEN("frontEnd_compendium_photos_photo_popup", PhotosPopup, MakePhotoSample);
