#include "battle/level/rules/tables/PowerData.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/loading/ShowPicture.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "story/compendium/SampleCompendium.h"
#include "story/compendium/screens/PhotosItem.h"
#include "story/compendium/tables/FriendData.h"
#include "story/compendium/tables/PhotoData.h"
#include "story/narrative/NarrativeQueue.h"
#include "story/narrative/tables/NarrativeData.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// A wrestler's page in the book of friends: the "posterData", and how many shards the player has of how many, unless
/// he has the wrestler.
class FriendsDetailController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, background, characterLoader, stars, quote, job, homeCity, birthday, zodiacSign, zodiacIcon, bio,
               likes, dislikes);
        FIELDS(f, abilityIcon, abilityName, abilityDesc, abilityGemTypeIcon, abilityGemMatchCost);
        FIELDS(f, lockedStateRoot, unlockTips, unlockProgressBar, unlockProgressText);
        FIELDS(f, outfitsButton, messagesButton, photos, photoTemplate);
        ACTIONS(f, OnClickOutfits, OnClickMessages);
    }

    Routine PushRoutine(ScreenInfo info) override {
        poster = info.Get<const PosterData*>("posterData");
        screenTitle = poster->Name;
        ShowProfile();
        ShowAbility();
        ShowProgress(info.TryGet<int>("shardAmount"), info.TryGet<int>("shardMax"));
        characterLoader->LoadWrestler(poster->WrestlerID);
        outfitsButton->SetActive(poster->SkinVisuals.size() > 1);
        const bool isFriend = info.TryGet<int>("shardMax") == 0;
        messagesButton->SetActive(isFriend && NarrativeDataManager::Instance().ContainsKey(GetMessagesId()));
        ShowPhotos();
        co_await UIScreen::PushRoutine(info);
    }

private:
    void ShowProfile() {
        if (!poster->Background.empty()) ShowPortrait(background, poster->Background);
        SetEarnedStars(*stars, poster->Rarity);
        quote->SetTemplateText(poster->Quote);
        job->SetTemplateText(poster->Job);
        homeCity->SetTemplateText(poster->Home);
        birthday->SetTemplateText(poster->Birthday);
        zodiacSign->SetTemplateText(poster->Zodiac);
        ShowPicture(poster->ZodiacTexture, zodiacIcon);
        bio->SetTemplateText(poster->Bio);
        const FriendData* facts =
            FriendDataManager::Instance().GetData(poster->WrestlerToRecruit->SSGroupID, AllowNull);
        likes->SetTemplateText(facts ? facts->Likes : "");
        dislikes->SetTemplateText(facts ? facts->Dislikes : "");
    }

    void ShowAbility() {
        const PowerData* power = poster->WrestlerToRecruit->MossbedPower;
        if (!power) return;
        ShowPicture(power->Icon, abilityIcon);
        abilityName->SetTemplateText(power->Name);
        abilityDesc->SetTemplateText(power->Description);
        abilityGemTypeIcon->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(power->ChargeGemType));
        abilityGemMatchCost->SetText(std::to_string(power->Cost));
    }

    void ShowProgress(int shardAmount, int shardMax) {
        lockedStateRoot->SetActive(shardMax > 0);
        if (shardMax <= 0) return;
        unlockTips->SetTemplateText(poster->LockedTip);
        unlockProgressBar->SetFillAmount(static_cast<float>(shardAmount) / static_cast<float>(shardMax));
        unlockProgressText->SetText(FillText("{0}/{1}", {shardAmount, shardMax}));
    }

    /// The latest photos with him in them.
    void ShowPhotos() {
        size_t left = 3;
        for (const PhotoData* photo : PhotosItem::CollectAll()) {
            if (std::ranges::count(photo->People, poster->WrestlerToRecruit->SSGroupID) == 0 || left == 0) continue;
            photoTemplate.Instantiate(photos)->Show(photo);
            --left;
        }
    }

    /// What he has written to the player is a scene of the story.
    std::string GetMessagesId() const { return "M_" + poster->WrestlerToRecruit->SSGroupID; }

    void OnClickMessages() { NarrativeQueue::Instance()->Play(GetMessagesId()); }

    /// The next outfit of his wardrobe.
    void OnClickOutfits() {
        outfit = (outfit + 1) % poster->SkinVisuals.size();
        characterLoader->LoadLook(poster->SkinVisuals[outfit]);
    }

    Ref<CharacterLoader> characterLoader;
    Ref<Stars> stars;
    Ref<Label> quote, job, homeCity, birthday, zodiacSign, bio, likes, dislikes;
    Ref<Label> abilityName, abilityDesc, abilityGemMatchCost, unlockTips, unlockProgressText;
    Ref<Image> background, zodiacIcon, abilityIcon, abilityGemTypeIcon, unlockProgressBar;
    Ref<SceneObject> lockedStateRoot, outfitsButton, messagesButton, photos;
    TemplateRef<PhotosItem> photoTemplate;

    const PosterData* poster = nullptr;
    size_t outfit = 0;
};

ScreenInfo MakeFriendDetailSample() {
    MakeCompendiumSample();
    return ScreenInfo()
        .Add("posterData", PosterDataManager::Instance().GetData("Poster_gardener"))
        .Add("shardAmount", 3)
        .Add("shardMax", 10);
}

}  // namespace

SCREEN("frontEnd_compendium_friends_details", FriendsDetailController, MakeFriendDetailSample);
