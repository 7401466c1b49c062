/*
 * Announces an unlocked superstar on the stage, or shows a picture if the reward leads to no
 * superstar. PushRoutine prepares the text, the model and the power before the show begins.
 * Perform then reveals them step by step, and ShowEnd brings the screen to the same final state,
 * whether the show ran out or was skipped.
 */
#include "battle/level/rules/tables/PowerData.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/rules/ShardUnlocks.h"
#include "loot/screens/PresentationScreen.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/loading/ShowPicture.h"
#include "store/SeasonStore.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// A superstar with a fee does not belong to the player yet. The offer to pay it follows at home.
const char* GetAnnouncementKey(const PosterData* poster) {
    // Three things must hold: the poster recruits someone, he has a fee, and the player does not
    // own him. Otherwise the reward counts as unlocked, which includes an item without a poster.
    const bool awaitsFee = poster && poster->WrestlerToRecruit && !ShardUnlocks::RecruitsByItself(*poster) &&
                           !GRResourceData::Current().OwnsWrestlerOf(*poster);
    return awaitsFee ? "!!CHARACTER_READY" : "!!CHARACTER_UNLOCKED";
}

/// Announces the superstar whom a reward has unlocked, with his power. Its parameter "characterData" may also stand
/// for another item, whose picture then takes the stage.
class CharacterUnlockScreen : public PresentationScreen {
public:
    void Describe(Fields& f) override {
        PresentationScreen::Describe(f);
        FIELDS(f, characterImage, abilityImage, abilityTitle, abilityText, showAbilityTween);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const auto data = info.Get<CharacterRewardItem::CharacterData>("characterData");
        const PosterData* poster = data.FindPoster();
        announcement = FillText(GetAnnouncementKey(poster), {QelLocalization::Get(data.Name)});
        const WrestlerData* form = poster ? poster->WrestlerToRecruit : nullptr;
        // Without a form the power stays null too, so ShowPower later does nothing.
        if (form) {
            stage->SpawnWrestlerModel(std::make_shared<WrestlerItem>(*form));
            unshownPower = form->MossbedPower;
        } else {
            characterImage->GetObject().SetActive(true);
            ShowPicture(data.Portrait_ODLPath, characterImage);
        }
        co_await PresentationScreen::PushRoutine(info);
    }

private:
    Routine Perform() override {
        Flash();
        Announce(announcement);
        stage->PlayWrestlerFuseEvoAnim("Cheer");
        co_await Seconds(0.7f);
        ShowPower();
        co_await Seconds(0.5f);
    }

    void ShowEnd() override {
        // After a full show this repeats what Perform did. Announce ignores a headline that is
        // already visible, and ShowPower has nothing left to show. After a skip, they fill in what
        // is still missing.
        Announce(announcement);
        ShowPower();
        FireConfetti();
    }

    void OnAdvance() override {
        if (FeatureSwitches::SeasonStoreV2()) SeasonStore::ScheduleDelayedRefreshSeasonStoreItems(2);
    }

    void ShowPower() {
        // Taking the pointer and clearing it in one step makes sure that the tween plays once,
        // though both Perform and ShowEnd call this.
        const PowerData* power = std::exchange(unshownPower, nullptr);
        if (!power) return;
        showAbilityTween->Play();
        abilityTitle->SetText(QelLocalization::Get(power->Name));
        abilityText->SetText(QelLocalization::Get(power->Description));
        ShowPicture(power->Icon, abilityImage, {.fadeInTime = 0});
    }

    Ref<Image> characterImage;
    Ref<Image> abilityImage;
    Ref<Label> abilityTitle;
    Ref<Label> abilityText;
    Ref<UITweenController> showAbilityTween;

    std::string announcement;
    // Null when there is no power, or once it has been shown.
    const PowerData* unshownPower = nullptr;
};

ScreenInfo MakeCharacterUnlockSample() {
    return ScreenInfo().Add("characterData", CharacterRewardItem::CharacterData{"Shard_oma", "!!WRESTLER_OMA"});
}

}  // namespace

SCREEN("frontend_characterunlock", CharacterUnlockScreen, MakeCharacterUnlockSample);
