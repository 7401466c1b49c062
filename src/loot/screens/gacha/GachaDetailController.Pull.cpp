#include "loot/screens/gacha/GachaDetailController.h"
#include "core/Neighbour.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/routines/PlayersAnswer.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/gacha/GachaManager.h"
#include "loot/gacha/GachaSequenceController.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "store/Upsell.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

void ReportRewards(const GachaManager& pull) {
    const std::string transactionId = pull.LastAnalyticsTransaction ? pull.LastAnalyticsTransaction->id : "unknown";
    for (const RewardEntry& reward : pull.RewardEntries)
        Analytics::TrackGacha(pull.GachaEvent.Event->ID, reward, pull.Amount, pull.UseToken, transactionId);
}

/// The first tutorial's pull is scripted, and the server does not hear of it.
std::vector<RewardEntry> PullForTutorial(const GachaEventStatus& status, const PullOffer& offer) {
    const auto transaction = GRAnalyticsTransaction::CreateGachaGameTransaction(status.Event->ID, status.Event->Name,
                                                                                status.LimitedTimeGacha, offer.pulls);
    GRResourceData& inventory = GRResourceData::Current();
    inventory.ConsumeCurrencyFromInventoryLocal(CurrencyIds::HardCurrency, static_cast<int>(offer.price.amount),
                                                transaction);
    const PosterData* poster = PosterDataManager::Instance().GetPosterByWrestlerID(MiscParams::FtueCharacter2());
    if (!poster) return {};
    inventory.AddPosterLocal(*poster, 1);
    return {RewardEntry(poster->ID, 1)};
}

}  // namespace

void GachaDetailController::OnCurrencyGachaGetClicked(int index) {
    if (!pulling.IsActive()) pulling = StartRoutine(Pull(offers.at(index)));
}

void GachaDetailController::OnPullRefused(int index) {
    const bool isOver = status.Event->GetRun().end < QZUtils::ServerTimeUtc();
    if (!status.Active) return ToastController::ShowSimpleText(isOver ? "!!GACHA_OVER" : "!!GACHA_NOT_OPEN_YET");
    if (status.Event->Cost > 1) return OnClickMacGuffinButton();
    const CurrencyData& currency = *offers.at(index).price.currency;
    SimplePopupController::Instance()->ShowMessage(
        FillText("!!GACHA_NOT_ENOUGH_CURRENCY", {{"currency", currency.CurrencyName()}}), currency.Description);
}

// The routine ends with the screen, and then lets go of the counters.
Routine GachaDetailController::Pull(PullOffer offer) {
    const UpsellJob price{.currencyId = offer.price.currency->ID,
                          .amountCost = static_cast<int>(offer.price.amount),
                          .actionText = "!!CURRENCY_CASH_OPEN_LOOT",
                          .analytics = {ProposalLocationType::loot, "loot"}};
    Outcome payable = Outcome::Failed;
    co_await PlayersAnswer([&](Completion held) { price.Start(held); }, &payable);
    if (payable != Outcome::Done) co_return;

    const Hold counters = TopMenuController::Instance()->HoldCounters();
    std::vector<RewardEntry> rewards;
    if (Neighbour<ITutorial>().IsFTUEComplete()) {
        const Ref<GachaManager> manager = GachaManager::Instance();
        Outcome opened = Outcome::Failed;
        co_await Answer(
            [&](Completion done) {
                manager->OpenGacha(status, offer.isClaim, offer.pulls, offer.price.guaranteedPulls, false, done);
            },
            &opened);
        // The player has been told why.
        if (opened != Outcome::Done) co_return Refresh();
        ReportRewards(*manager);
        rewards = manager->RewardEntries;
        GachaManager::ArrangeRewardOrder(rewards);
        PlayerInfoScript::SaveGR();
    } else {
        rewards = PullForTutorial(status, offer);
    }
    co_await PlayersAnswer([&](Completion closed) { GachaSequenceController::Show(rewards, status, closed); });
    Refresh();
}
