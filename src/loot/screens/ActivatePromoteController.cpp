/*
 * Runs the popup in which the player activates or promotes one superstar. PushRoutine fills a
 * RosterOrder from the screen's parameters, and that order then names the token and the fees,
 * finds what is lacking and places the purchase. Inventory updates redraw the price part until an
 * order is on its way. After a success the popup closes first, and a callback on its closing leads
 * on to the recruit sequence or to the roster hub.
 */
#include "core/text/QelLocalization.h"
#include "engine/base/WhenDone.h"
#include "engine/ornaments/Bar.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "icons/SharedSpritesHolder.h"
#include "icons/SharedSpritesHolderDW.h"
#include "loot/evolution/ActivatePromote.h"
#include "loot/evolution/EvoSequenceController.h"
#include "loot/evolution/RosterOrder.h"
#include "loot/rules/Promotion.h"
#include "loot/tiles/RewardList.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "roster/IRosterHub.h"
#include "roster/RosterContext.h"
#include "roster/rules/EnhanceInfo.h"
#include "roster/tiles/EnhanceRewardItemScript.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/PricePlate.h"

namespace {

// The order of these pairs is also the order in which the damage gains appear in the grid.
constexpr std::pair<GemType, const char*> damageKeys[] = {
    {GemType::Red, "!!STATS_RED_GEM_DAMAGE"},       {GemType::Blue, "!!STATS_BLUE_GEM_DAMAGE"},
    {GemType::Black, "!!STATS_BLACK_GEM_DAMAGE"},   {GemType::Green, "!!STATS_GREEN_GEM_DAMAGE"},
    {GemType::Yellow, "!!STATS_YELLOW_GEM_DAMAGE"}, {GemType::Purple, "!!STATS_PURPLE_GEM_DAMAGE"}};

// The enum's number serves as the icon's index, so the values of InfoType and the holder's icons
// must stay in step.
SpritePtr GetGainIcon(EnhanceInfo::InfoType type) {
    return SharedSpritesHolder::Instance()->GetSSEnhanceTypeIcon(static_cast<int>(type));
}

/// An open hub stays, and starts the presentation that waits for it.
void OpenHub(const WrestlerPtr& wrestler) {
    if (!UIManager::Instance()->IsOpen(IRosterHub::screenName)) IRosterHub::OpenCharacterHub(wrestler);
}

/// A poster has a presentation of its own, which takes the place of the hub's.
void PresentRecruit(const WrestlerPtr& wrestler) {
    const Ref<UIManager> screens = UIManager::Instance();
    if (const Ref<UIScreen> details = screens->GetScreen("frontEnd_poster_detail")) details->Close();
    // The hub waits for the sequence to report back through its "callback" parameter. The lambda
    // holds its own pointer to the wrestler, which keeps him alive until then.
    const Completion closed = WhenDone([wrestler] { OpenHub(wrestler); });
    const PosterData* poster = PosterDataManager::Instance().GetPosterByWrestlerID(wrestler->Form->ID);
    screens->QueuePush("frontEnd_recruitSequence", ScreenInfo().Add("poster", poster).Add("callback", closed), true);
}

/// Shows what it takes and brings to activate or promote the superstar "wrestlerID", as its parameter "mode" says,
/// and places that order.
class ActivatePromoteController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, info, wrestlerName, portrait, rarityFrame, classIcon, stars, newStarRays, tokenImage, tokenBar,
               tokenAmount, gainTemplate, gainGrid, costList, actionButton);
        ACTIONS(f, OnClickActivatePromote);
    }

    Routine PushRoutine(ScreenInfo parameters) override {
        // The order must be filled before anything else here, because the title, the texts and the
        // price are all read from it.
        order.mode = parameters.Get<ActivatePromoteMode>("mode");
        order.form = WrestlerDataManager::Instance().GetData(parameters.Get<std::string>("wrestlerID"));
        // Both pointers stay null for an activation. A promotion of a form that the player does
        // not hold, or that has no preview, also ends up without "next", and the popup then shows
        // the plain form without gains.
        const WrestlerPtr owned = order.IsPromotion() ? GRResourceData::Current().GetWrestler(order.form->ID) : nullptr;
        const WrestlerPtr next = owned ? Promotion::Preview(*owned) : nullptr;

        SetTitle(GetActionKey());
        info->SetText(
            QelLocalization::Get(order.IsPromotion() ? "!!PROMOTE_READY_ENHANCE" : "!!PROMOTE_READY_ACTIVATE"));
        // The temporary item lives until the end of this statement, so ShowWrestler may use the
        // reference but must not keep it.
        ShowWrestler(next ? *next : *std::make_shared<WrestlerItem>(*order.form), next != nullptr);
        gainGrid->DestroyChildren();
        if (next) ShowGains(*owned, *next);
        ShowPrice();
        // Connected before the popup's own opening is awaited, so that amounts which change in the
        // meantime are drawn too.
        GRResourceData::Current().onProcessInventoryUpdate.Connect(this, &ActivatePromoteController::OnInventoryUpdate);
        co_await PopupContentScreen::PushRoutine(parameters);
    }

    // Lets the tutorial ask whether this popup deals in a currency, be it as the token or as one
    // of the fees.
    bool AsksFor(std::string_view currencyId) const {
        const std::vector<RewardEntry> fees = order.GetFees();
        return order.GetToken().GetItemID() == currencyId ||
               std::ranges::count(fees, currencyId, &RewardEntry::GetItemID) > 0;
    }

private:
    const char* GetActionKey() const { return order.IsPromotion() ? "!!ROSTER_PROMOTE" : "!!ROSTER_ACTIVATE"; }

    void ShowWrestler(const WrestlerItem& wrestler, bool hasNewStar) {
        const Ref<SharedSpritesHolder> sprites = SharedSpritesHolder::Instance();
        const int rarity = wrestler.Form->Rarity;
        wrestlerName->SetText(wrestler.Form->Name());
        ShowPortrait(portrait, wrestler);
        rarityFrame->SetSprite(sprites->GetRarityFrameSprite(rarity));
        classIcon->SetSprite(sprites->GetClassIcon(wrestler.GetMainGemType()));
        SetRarityStars(*stars, rarity);

        // Puts the rays on the centre of the highest star's cell. If a row held 5 stars, rarity 3
        // would give (2 + 0.5) / 5 = 0.5, and rarity 6 would wrap round to the first cell at 0.1.
        const Vec2 anchor((static_cast<float>((rarity - 1) % rarityRowLength) + 0.5f) / rarityRowLength, 0.5f);
        newStarRays->SetAnchors(anchor, anchor);
        newStarRays->GetObject().SetActive(hasNewStar);
    }

    // Each gain is the next form's value minus the present one, so both items must describe the
    // same superstar.
    void ShowGains(const WrestlerItem& now, const WrestlerItem& next) {
        AddGain(GetGainIcon(EnhanceInfo::InfoType::UpTalent), next.Talent() - now.Talent(), "!!TALENT_TITLE");
        AddGain(GetGainIcon(EnhanceInfo::InfoType::UpHealth), next.HP() - now.HP(), "!!MAX_HEALTH");
        for (const auto& [color, key] : damageKeys) {
            AddGain(SharedSpritesHolderDW::Instance()->GetIconGemSprite(color),
                    next.GetStatForGemType(color) - now.GetStatForGemType(color), key);
        }
        AddGain(GetGainIcon(EnhanceInfo::InfoType::NewMove),
                next.moves.GetUnlockedAbilityCount() - now.moves.GetUnlockedAbilityCount(), "!!PROMOTE_NEW_MOVES");
    }

    void AddGain(SpritePtr icon, int gain, std::string_view key) {
        // A value that stays the same or drops gets no tile, so the grid lists improvements alone.
        if (gain < 1) return;
        gainTemplate.Instantiate(gainGrid)->Populate(std::move(icon), "+" + QelLocalization::GetFormattedNumber(gain),
                                                     QelLocalization::Get(key));
    }

    /// The plate bears a single fee. Several are listed above it.
    void ShowPrice() {
        // This runs again on inventory updates, so each part must be set anew or cleared here,
        // whatever the last call left behind.
        const RewardEntry token = order.GetToken();
        const int held = RosterOrder::CountHeld(token);
        // The bar's parent is switched, so that the whole token block vanishes when the order
        // needs no token.
        tokenBar->GetObject().GetParent()->SetActive(token.HasItem());
        ItemIcons::LoadTileIcon(tokenImage, token);
        // Holding 18 of 30 fills the bar to 0.6, and 45 of 30 stops at 1. The lower bound of 1
        // prevents a division by zero when the amount is 0.
        tokenBar->SetFillAmount(
            std::min(static_cast<float>(held) / static_cast<float>(std::max(token.Amount, 1)), 1.f));
        tokenAmount->SetText(fmt::format("{}/{}", QelLocalization::GetFormattedNumber(held),
                                         QelLocalization::GetFormattedNumber(token.Amount)));

        const std::vector<RewardEntry> fees = order.GetFees();
        actionButton->SetRank(order.IsPromotion() ? UIButtonAction::Positive : UIButtonAction::Progress);
        actionButton->SetCaption(GetActionKey());
        costList->Clear();
        // The list has just been cleared, so a single fee shows on the plate alone.
        if (fees.size() == 1)
            return actionButton->SetPrice(fees[0].GetItemID(), fees[0].Amount, RosterOrder::IsHeld(fees[0]));
        // Removes a price that an earlier call may have put on the plate. Without any fee, both
        // the plate and the list stay empty.
        actionButton->SetPriceText("");
        for (const RewardEntry& fee : fees) costList->Add(fee);
    }

    // The reply to the order brings the new amounts too, and those must not show on the closing popup.
    void OnInventoryUpdate(bool) {
        if (!isOrdering) ShowPrice();
    }

    void OnClickActivatePromote() {
        // Once the offer is done, the click runs again from the start. A second shortfall thus
        // brings a second offer, and the order is placed when nothing is lacking any more.
        if (const std::optional<RewardEntry> lacking = order.FindShortfall()) {
            return order.OfferWhatIsLacking(*lacking, WhenDone(this, [this] { OnClickActivatePromote(); }));
        }
        // Must be set before the order is placed, since the inventory update may come before the
        // completion does.
        isOrdering = true;
        order.Place(Completion(this, [this](Outcome outcome) {
            // A failure lets the price follow the inventory again. After a success the flag stays
            // set while the popup closes.
            isOrdering = outcome == Outcome::Done;
            if (outcome == Outcome::Done) OnSucceeded();
        }));
    }

    void OnSucceeded() {
        // Looked up by group and not by form, because a promotion replaces the form by another one
        // of the same group.
        const WrestlerPtr wrestler = GRResourceData::Current().GetWrestlerBySSGroupID(order.form->SSGroupID);
        const bool isRecruit = order.mode == ActivatePromoteMode::PosterActivate;
        if (isRecruit) EvoSequenceController::RemoveActivate(order.form->SSGroupID);
        Neighbour<RosterContext>().FlagForFullRefresh();

        const Ref<UIManager> screens = UIManager::Instance();
        // The popup's notice goes on until the next screen is asked for.
        const auto notice = std::make_shared<Hold>(GameNoticeManager::Instance()->ClaimScreen(GetTemplateShortName()));
        // It captures copies and does not touch the popup, which has closed by the time it runs.
        // The hold is shared, so that copies of this lambda release the same one.
        const auto leadOn = [=] {
            isRecruit ? PresentRecruit(wrestler) : OpenHub(wrestler);
            notice->Release();
        };
        // Registered before CloseScreen, or else the closing could go by without the callback.
        screens->SetCallbackWhenMenuClosed(GetTemplateShortName(), {screens.Get(), leadOn});
        CloseScreen();
    }

    Ref<Label> info;
    Ref<Label> wrestlerName;
    Ref<Image> portrait;
    Ref<Image> rarityFrame;
    Ref<Image> classIcon;
    Ref<Stars> stars;
    Ref<RectTransform> newStarRays;
    Ref<Image> tokenImage;
    Ref<Bar> tokenBar;
    Ref<Label> tokenAmount;
    TemplateRef<EnhanceRewardItemScript> gainTemplate;
    Ref<SceneObject> gainGrid;
    Ref<RewardList> costList;
    Ref<PricePlate> actionButton;

    RosterOrder order;
    // True from the placing of an order until it fails.
    bool isOrdering = false;
};

ScreenInfo MakeActivatePromoteSample() {
    GRResourceData& inventory = MakeSamplePlayer();
    inventory.CurrencyInventory["Shard_comet"] = 18;
    // A promotion compares against an owned superstar, so the sample takes one from the sample
    // player.
    const WrestlerPtr wrestler = inventory.GetWrestlerBySSGroupID("SS_comet");
    return ScreenInfo().Add("mode", ActivatePromoteMode::Promote).Add("wrestlerID", wrestler->Form->ID);
}

// True while this popup is the top screen and asks for the currency that the first argument names.
bool ItemInfoDisplay(const TutorialArguments& arguments) {
    const auto popup = UIManager::Instance()->TopScreen().As<ActivatePromoteController>();
    return popup && popup->AsksFor(arguments.GetString(0));
}

const TutorialTriggers activatePromoteTriggers{{"ItemInfoDisplay", ItemInfoDisplay}};

}  // namespace

SCREEN("frontEnd_activatePromote", ActivatePromoteController, MakeActivatePromoteSample);
