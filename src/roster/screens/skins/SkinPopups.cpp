// The popups and the presentation that the skin screen opens.

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "loot/gacha/GachaManager.h"
#include "loot/tables/GachaEventData.h"
#include "modes/pve/tiles/RewardRedirectList.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/SkinAvailability.h"
#include "roster/UpgradePrompts.h"
#include "roster/UpgradeRequests.h"
#include "roster/tiles/moves/MoveTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/PricePlate.h"

namespace {

/// Shows the new skins "skinIDs" on their wrestler, one after another. A tap ends it; however it ends, each skin
/// counts as presented.
class SkinUnlockPresentationController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, figure, skinName, fireworkRoot, startUnlockTween);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // The ids are turned into table rows before the base push, so the list is complete when
        // Present walks it and when PopRoutine marks it.
        for (const std::string& id : info.Get<std::vector<std::string>>("skinIDs"))
            skins.push_back(SkinDataManager::Instance().GetData(id));
        co_await UIScreen::PushRoutine(info);
        // The show is started and not awaited, so the push can finish while it runs.
        StartRoutine(Present(info.TryGet<bool>("isAuto") ? 0.3f : 0.1f));
    }

    Routine PopRoutine() override {
        // Marking the skins here, not in Present, covers those that the show had not reached when
        // a tap ended it. The skin screen asks for unpresented skins on focus, so a skin left
        // unmarked could be presented again.
        for (const SkinData* skin : skins) UnlockSkin(*skin);
        co_await UIScreen::PopRoutine();
    }

private:
    /// The show goes on without a figure that takes longer than this to arrive.
    static constexpr float longestLoad = 3;
    // Counted from the reveal, without the loading time: two skins whose figures are ready at once
    // take about 6 seconds after the first delay.
    static constexpr float secondsPerSkin = 3;

    Routine Present(float delay) {
        co_await Seconds(delay);
        for (const SkinData* skin : skins) {
            figure->LoadLook(skin->SkinVisual);
            // Loading is polled in steps of 0.1 seconds, so a figure that needs 0.25 seconds is
            // revealed after about 0.3. The name, pose and confetti wait for this, so they do not
            // accompany the previous figure.
            for (float waited = 0; figure->IsLoading() && waited < longestLoad; waited += 0.1f) co_await Seconds(0.1f);
            skinName->SetText(QelLocalization::Get(skin->SkinVisual->SkinName.GetKey()));
            figure->SetTrigger("Flex");
            startUnlockTween->Play();
            Effect::Spawn("confetti", fireworkRoot, fireworkRoot->GetTransform().GetPosition());
            co_await Seconds(secondsPerSkin);
        }
        CloseScreen();
    }

    static void UnlockSkin(const SkinData& skin) {
        NewSkinsStackManager::Instance()->SetUnlockPresentationPlayed(skin.ID);
        const WrestlerPtr wrestler = GRResourceData::Current().GetWrestlerBySSGroupID(skin.SSGroupID);
        // A skin that is already worn stops counting as new at once; the others stay new until the
        // skin screen puts them on. The wrestler is tested first because the player may have none
        // of this group.
        if (wrestler && wrestler->EquipedSkinVisual == skin.SkinVisual)
            NewSkinsStackManager::Instance()->Remove(skin.ID);
    }

    Ref<CharacterLoader> figure;
    Ref<Label> skinName;
    Ref<SceneObject> fireworkRoot;
    Ref<UITweenController> startUnlockTween;

    std::vector<const SkinData*> skins;
};

/// About the look "skinVisual" of "wrestler", which the player lacks: it sells the skin, or says where it is won.
class SkinModalController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, skinIcon, wrestlerName, wrestlerTagline, skinDesc, purchaseButton, lootButton);
        ACTIONS(f, OnClickPurchase, OnClickLoot);
    }

    Routine PushRoutine(ScreenInfo info) override {
        Populate(*info.Get<WrestlerPtr>("wrestler"), *info.Get<const SkinVisualData*>("skinVisual"));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void Populate(const WrestlerItem& wrestler, const SkinVisualData& look) {
        // Taken once and kept: the texts, both buttons and their click handlers all work from this
        // one result.
        availability = SkinAvailability::Of(look);
        SetTitle(look.SkinName.GetKey());
        ShowPicture(look.SkinIcon, skinIcon);
        wrestlerName->SetText(wrestler.Form->Name());
        wrestlerTagline->SetText(wrestler.Form->SSGroup->Title);
        wrestlerTagline->SetColor(GetGemColorForText(wrestler.Form->GetCharacterClass()));
        skinDesc->SetText(DescribeSource());

        purchaseButton->GetObject().SetActive(IsForSale());
        // The price is read only when the skin is for sale, the case in which the skin row and its
        // currency are relied on.
        if (IsForSale()) purchaseButton->SetPrice(availability.skin->Currency->ID, availability.skin->Cost);
        // This depends on the event alone, so a skin that is for sale and also in a loot event
        // shows both buttons.
        lootButton->SetActive(availability.lootEvent);
    }

    // A look with a store offer is not sold here, in line with the skin screen, which sends such
    // offers to the store's confirmation.
    bool IsForSale() const { return availability.state == SkinAvailability::State::Purchasable && !availability.offer; }

    std::string DescribeSource() const {
        // The order matters: a skin for sale gets no hint about its source even if a loot event
        // has it, and the event's name is read only once the event is known to exist.
        if (IsForSale()) return "";
        if (!availability.lootEvent) return QelLocalization::Get("!!SKINS_UNAVAILABLE");
        return FillText("!!SKINS_LOOT_REDIRECT", {{"gacha", QelLocalization::Get(availability.lootEvent->Name)}});
    }

    Routine OnClickPurchase() {
        // The skin screen opens this popup for a purchasable skin only through WhenAffordable, so
        // the amount is not compared again here.
        const ServerOp op = UpgradeRequests::PurchaseSkin(*availability.skin);
        co_await op->SendAndBlock();
        // After a refusal the popup stays open, and the player can try again or leave.
        if (!op->succeeded) co_return;
        // The popup shrinks away before the show that presents the outfit.
        outroTween = popupFrame->shrinkHidePopupTween;
        CloseScreen();
    }

    // The event is dereferenced without a test, because the button is active only when there is
    // one.
    void OnClickLoot() { GachaManager::Instance()->OpenGachaDetailMenu(availability.lootEvent->ID); }

    Ref<Image> skinIcon;
    Ref<Label> wrestlerName, wrestlerTagline, skinDesc;
    Ref<PricePlate> purchaseButton;
    Ref<SceneObject> lootButton;

    // Filled by Populate before the base push, and only read after that.
    SkinAvailability availability;
};

/// Tells a player who has fewer than "cost" skin shards, plain or "isPremium", how far he is.
class SkinUpsellController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, shardIcon, amounts, descriptionText, redirectList);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // This one id picks the icon, the held amount and the list of sources, so they agree.
        // "isPremium" may be left out, as the sample does, while "cost" is required.
        const char* shardId = info.TryGet<bool>("isPremium") ? "SkinShardPremium" : CurrencyIds::SkinShardToken;
        // The row is dereferenced directly, so both shard ids must exist in the currency table.
        const CurrencyData& shard = *CurrencyDataManager::Instance().GetData(shardId);
        ItemIcons::LoadTextureToImage(shardIcon, shard);
        amounts->SetText(
            UpgradePrompts::FormatHeld(GRResourceData::Current().GetCurrencyAmount(shardId), info.Get<int>("cost")));
        descriptionText->SetText(QelLocalization::Get(shard.Description));
        redirectList->Populate(shardId);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<Image> shardIcon;
    Ref<Label> amounts, descriptionText;
    Ref<RewardRedirectList> redirectList;
};

ScreenInfo MakePresentationSample() {
    // Called for its effect on the profile, since the result is dropped; the screen looks up the
    // owned wrestler there when it closes.
    MakeSamplePlayer();
    return ScreenInfo().Add("skinIDs", std::vector<std::string>{"Skin_oma_Gala"});
}

ScreenInfo MakeModalSample() {
    const WrestlerPtr oma = MakeSamplePlayer().GetWrestler("CH_oma");
    // Takes the last look of the group, so the sample wrestler's group must have at least one.
    return ScreenInfo().Add("wrestler", oma).Add("skinVisual", oma->Form->SSGroup->SkinVisuals.back());
}

ScreenInfo MakeUpsellSample() {
    MakeSamplePlayer();
    return ScreenInfo().Add("cost", 100);
}

}  // namespace

SCREEN("frontEnd_skin_unlock_presentation", SkinUnlockPresentationController, MakePresentationSample);
SCREEN("frontEnd_skin_modal", SkinModalController, MakeModalSample);
SCREEN("frontEnd_skin_upsell", SkinUpsellController, MakeUpsellSample);
