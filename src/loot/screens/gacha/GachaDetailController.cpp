#include "loot/screens/gacha/GachaDetailController.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/gacha/GachaManager.h"
#include "loot/preview/SSPreviewController.h"
#include "loot/screens/gacha/GachaBonusItems.h"
#include "loot/screens/gacha/GachaLootTable.h"
#include "loot/screens/gacha/GachaPullButton.h"
#include "loot/tiles/GachaTileScript.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "services/segmentation/SegmentationEvents.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

ScreenInfo MakeGachaDetailSample() {
    MakeSamplePlayer();
    const GachaEventData* event = GachaEventDataManager::Instance().GetData("MidnightMatinee");
    GachaDetailInfo info{.ID = event->ID, .isAvailable = true, .requiredSpins = 5, .claimed = 2};
    info.rewardList = {{"HardCurrency", 50}, {"SkinShardPremium", 15}};
    GachaManager::Instance()->GachaInfo = {info};
    return ScreenInfo().Add("eventStatus", GachaEventStatus{event, true, true});
}

/// It is 0 for any other event, and once the player has the token.
int GetSecondsToFreeToken(const GachaEventData& event) {
    const bool isWaiting =
        GachaManager::IsFreeBox(event) && GRResourceData::Current().GetCurrencyAmount(event.Currency->ID) == 0;
    return isWaiting ? GRPlayerData::Current().GetDailyGachaTokenAvailableTime() : 0;
}

}  // namespace

SCREEN("frontEnd_gacha_details", GachaDetailController, MakeGachaDetailSample);

void GachaDetailController::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, preview, illustration, countdown, rarityRange, bonusItems, stock, stockIcon, stockText, pullButtons,
           lootTable);
    ACTIONS(f, OnCurrencyGachaGetClicked, OnPullRefused, OnClickInfoButton, OnClickMacGuffinButton);
}

Routine GachaDetailController::PushRoutine(ScreenInfo info) {
    status = info.Get<GachaEventStatus>("eventStatus");
    Populate();
    Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_gacha_detail");
    co_await UIScreen::PushRoutine(info);
}

void GachaDetailController::Populate() {
    const GachaEventData& event = *status.Event;
    screenTitle = event.Name;
    const bool hasFeatured = preview->ShowFeatured(event);
    preview->GetObject().GetParent()->SetActive(hasFeatured);
    illustration->GetObject().GetParent()->GetParent()->SetActive(!hasFeatured);
    const std::string& picture = event.DetailArt.empty() ? event.DetailTopBannerArt : event.DetailArt;
    ShowPicture(picture, illustration);
    GachaTileScript::ShowStarRange(*rarityRange, event);
    lootTable->Populate(event);
    Refresh();
}

void GachaDetailController::Refresh() {
    status.Active = GachaEventDataManager::IsEventActive(status.Event);
    const GachaEventData::Run run = status.Event->GetRun();
    DateTime change = status.Active ? run.end : run.start;
    bool showsTime = status.LimitedTimeGacha && !status.Event->HideTimer && QZUtils::ServerTimeUtc() <= change;
    if (const int seconds = GetSecondsToFreeToken(*status.Event)) {
        change = QZUtils::ServerTimeUtc() + std::chrono::seconds(seconds);
        showsTime = true;
    }
    countdown->GetObject().GetParent()->SetActive(showsTime);
    if (showsTime) countdown->Start(change, {this, &GachaDetailController::OnTimeIsUp});

    const GachaDetailInfo* info = GachaManager::Instance()->Exist(status.Event->ID);
    bonusItems->Populate(*status.Event, info ? *info : GachaDetailInfo());
    ShowStock();
    ShowPullButtons();
}

// An event that repeats goes on with its next run and a new bonus, and the free box with its next token.
void GachaDetailController::OnTimeIsUp() {
    if (GachaManager::IsFreeBox(*status.Event)) {
        GRPlayerData::Current().ClaimDailyGachaToken();
    } else if (!status.Event->RepeatsWeekly) {
        return Refresh();
    }
    GachaManager::Instance()->GetGachaDetails(Completion(this, [this](Outcome) { Refresh(); }));
}

void GachaDetailController::ShowStock() {
    const CurrencyData* currency = status.Event->Currency;
    stock->SetActive(currency && status.Event->Cost > 1);
    if (!stock->IsActiveSelf()) return;
    ShowPicture(currency->IconTexture, stockIcon);
    stockText->SetText(QelLocalization::GetFormattedNumber(GRResourceData::Current().GetCurrencyAmount(currency->ID)));
}

void GachaDetailController::ShowPullButtons() {
    const CurrencyData* currency = status.Event->Currency;
    offers = PullOffer::List(*status.Event, currency ? GRResourceData::Current().GetCurrencyAmount(currency->ID) : 0);
    for (size_t i = 0; i < pullButtons.size(); ++i) {
        pullButtons[i]->GetObject().SetActive(i < offers.size());
        if (i < offers.size()) pullButtons[i]->Show(offers[i], i == 0, status.Active);
    }
}

void GachaDetailController::OnClickInfoButton() {
    UIManager::Instance()->QueuePush("frontEnd_gacha_table", ScreenInfo().Add("gachaEvent", status));
}

void GachaDetailController::OnClickMacGuffinButton() {
    ToolTip::Show(*stock, FillText("!!EVENT_MACGAFFIN_DETAIL", {{"currency", status.Event->Currency->CurrencyName()},
                                                                {"amount", status.Event->Cost},
                                                                {"spincount", 1}}));
}
