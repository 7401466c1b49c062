#include "battle/level/screens/CharacterSelect.h"

#include "battle/board/tables/LevelData.h"
#include "battle/level/rules/tables/PowerData.h"
#include "battle/level/screens/LevelScreens.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/tiles/Portraits.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UiBadgeImage.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

/// One superstar of the drawer, with the picture of his power.
class CharacterSelectItem : public Component {
public:
    WrestlerPtr wrestler;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, charImage, powerImage, lockImage, checkImage, badgeGroup);
    }

    void Show(const WrestlerPtr& shown, bool isBlocked, bool isPicked) {
        wrestler = shown;
        const WrestlerData& form = *wrestler->Form;
        const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(form.SSGroupID);
        const PowerData* power = PowerDataManager::Instance().GetData(form.PowerID, AllowNull);
        GetObject().SetName(form.SSGroupID);
        ShowPortrait(charImage, poster ? poster->PortraitTexture : "shapes/nobody");
        charImage->SetEffect(isBlocked ? PictureEffect::Grey : PictureEffect::None);
        powerImage->GetObject().SetActive(power);
        if (power) ShowPortrait(powerImage, power->Icon);
        lockImage->SetActive(isBlocked);
        checkImage->SetActive(isPicked);
        badgeGroup->SetActive(Neighbour<ICompendiumBadges>().HasNeverUsedFriendBadge(form.SSGroupID));
    }

    bool IsBlocked() const { return lockImage->IsActiveSelf(); }

private:
    Ref<Image> charImage, powerImage;
    Ref<SceneObject> lockImage, checkImage, badgeGroup;
};

namespace {

void FillSample(CharacterSelectItem& item) {
    item.Show(MakeSamplePlayer().Wrestlers[1], false, true);
}

}  // namespace

COMPONENT(CharacterSelect);
SCREEN("battle_character_select_item", CharacterSelectItem, FillSample);

void CharacterSelect::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, panel, list, removeButton, openTween);
    ACTIONS(f, OnSelectChar, OnClickRemove, Close);
}

void CharacterSelect::Open(std::vector<WrestlerPtr> wrestlers, const LevelData& level, WrestlerPtr picked) {
    panel->SetActive(true);
    removeButton->SetActive(picked != nullptr);
    list->Show<CharacterSelectItem>(
        std::move(wrestlers), [&level, picked](CharacterSelectItem& item, const WrestlerPtr& wrestler) {
            item.Show(wrestler, LevelScreens::IsBlocked(level, *wrestler), wrestler == picked);
        });
    openTween->Play();
}

void CharacterSelect::Close() {
    panel->SetActive(false);
}

bool CharacterSelect::IsOpen() const {
    return panel->IsActiveSelf();
}

void CharacterSelect::OnSelectChar(Ref<CharacterSelectItem> item) {
    if (item->IsBlocked()) return SimplePopupController::PlayErrorSound();
    const WrestlerPtr wrestler = item->wrestler;
    Close();
    chosen.Raise(wrestler);
}

void CharacterSelect::OnClickRemove() {
    Close();
    cleared.Raise();
}
