#include "battle/level/controller/TrialCharacter.h"

#include "core/time/ServerClock.h"
#include "engine/scene/World.h"
#include "profile/PlayerInfoScript.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "store/offers/OffersDataManager.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// The player may buy the same superstar during the trial, so the lent copy is not found by its id.
struct Loan {
    std::weak_ptr<WrestlerItem> wrestler;
    std::vector<std::string> triedOffers;
};

}  // namespace

void TrialCharacter::Lend(const WrestlerData& form, std::string offerId) {
    GiveBack(false);
    GRResourceData& inventory = GRResourceData::Current();
    const auto wrestler = std::make_shared<WrestlerItem>(form);
    WorldService<Loan>().wrestler = wrestler;
    inventory.PreviouslySelectedWrestler = GRPlayerData::Current().SelectedWrestlerID;
    inventory.TryBeforeYouBuyTrialOffers = {std::move(offerId)};
    inventory.AddWrestlerLocal(wrestler, GRAnalyticsTransaction::IGNORE);
    inventory.SetCurrentWrestler(wrestler, 0);
}

bool TrialCharacter::IsLent() {
    return !GRResourceData::Current().TryBeforeYouBuyTrialOffers.empty();
}

void TrialCharacter::GiveBack(bool wasPlayed) {
    if (!IsLent()) return;
    GRResourceData& inventory = GRResourceData::Current();
    for (const std::string& offerId : std::exchange(inventory.TryBeforeYouBuyTrialOffers, {})) {
        const OfferPtr offer = OffersDataManager::Instance()->FindOffer(offerId);
        if (!offer || !wasPlayed) continue;
        offer->TryBeforeYouBuyUsedDate = QZUtils::ServerTimeUtc();
        GetTriedOffers().push_back(offerId);
    }
    if (const WrestlerPtr lent = WorldService<Loan>().wrestler.lock()) inventory.Wrestlers.Remove(lent);
    GRPlayerData::Current().SelectedWrestlerID = std::exchange(inventory.PreviouslySelectedWrestler, {});
    inventory.SetCurrentWrestler(inventory.GetCurrentWrestler(), 0);
    PlayerInfoScript::SaveGR();
}

std::vector<std::string>& TrialCharacter::GetTriedOffers() {
    return WorldService<Loan>().triedOffers;
}
