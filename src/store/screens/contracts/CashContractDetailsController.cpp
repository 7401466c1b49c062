#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/tables/GrabBagData.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "store/SampleStore.h"
#include "store/contracts/CashContracts.h"
#include "store/offers/OffersDataManager.h"
#include "store/purchase/GRIAPManager.h"
#include "store/screens/confirm/StoreDialog.h"
#include "store/tables/CashContractData.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

namespace {

/// What one pool of a bag yields: the item of which it gives least, and the highest amount of that.
struct Yield {
    RewardEntry least;
    int most = 0;

    std::string GetName(int amount) const { return least.HasItem() ? least.ItemRewarded.GetItemName(amount) : "?"; }
};

/// The texts of a contract name two pools. One that its first bag lacks has no item.
std::array<Yield, 2> ListYields(const CashContractData& contract) {
    std::array<Yield, 2> yields;
    const GrabBagData* bag = contract.RewardsSchedule.front().BaseBagData;
    for (size_t i = 0; bag && i < std::min(yields.size(), bag->BagPoolIDs.size()); ++i) {
        Yield& yield = yields[i];
        for (const auto& [item, weight] :
             GrabBagPoolDataManager::Instance().GetPoolDataListByWeightID(bag->BagPoolIDs[i])) {
            if (yield.least.HasItem() && yield.least.GetItemID() != item->GetItemID()) continue;
            if (!yield.least.HasItem() || item->GetAmount() < yield.least.Amount)
                yield.least = RewardEntry(item->GenerateInventoryItem(), item->GetAmount());
            yield.most = std::max(yield.most, item->GetAmount());
        }
    }
    return yields;
}

/// One of a contract's promises: every bag, the first or the last.
class ContractClause : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, picture, title, proposition, items, earnedMark, earnedTween);
    }

    void Show(const std::string& image, std::string_view titleKey, const std::string& text,
              std::span<const RewardEntry> rewards) {
        if (!image.empty()) ShowPicture(image, picture, {.fadeInTime = 0.1f});
        title->SetText(FillText(titleKey, {""}));
        proposition->SetText(text);
        // The template has two columns of them.
        while (items.size() < rewards.size())
            items.push_back(Instantiate(*items[0], items[items.size() % 2]->GetObject().GetParent()));
        for (size_t i = 0; i < items.size(); ++i) {
            const bool isUsed = i < rewards.size() && rewards[i].HasItem();
            items[i]->GetObject().SetActive(isUsed);
            items[i]->noRedirect = true;
            if (isUsed)
                items[i]->Populate(rewards[i], ItemNumberOrientation::Below,
                                   {.itemCountOverride = rewards[i].Amount,
                                    .onClick = GrabBagPopup::MakeInfoClick(*this, rewards[i], text)});
        }
    }

    void ShowRange(size_t index, const Yield& yield) {
        if (yield.most > yield.least.Amount)
            items[index]->OverrideCountDisplay(
                FillText("!!GRAB_BAG_POOL_ITEM_GENERIC", {yield.least.Amount, yield.most}));
    }

    void SetEarned(bool isEarned) {
        if (isEarned && !earnedMark->IsActiveSelf()) earnedTween->Play();
        earnedMark->SetActive(isEarned);
    }

private:
    Ref<Image> picture;
    Ref<Label> title, proposition;
    std::vector<Ref<ItemTileScript>> items;
    Ref<SceneObject> earnedMark;
    Ref<UITweenController> earnedTween;
};

/// Explains a cash contract. With an "order" it sells that one. Without, it shows how far the running one has got, and
/// leads to its bag when that is due.
class CashContractDetailsController : public StoreDialog {
public:
    void Describe(Fields& f) override {
        StoreDialog::Describe(f);
        FIELDS(f, HostIcon, speechText, everyBag, firstBag, lastBag, bagsOpenedText, discountText, timer, claimButton);
        ACTIONS(f, OnClickClaim);
    }

private:
    void Populate(const ScreenInfo& info) override {
        if (info.KeyExists("order")) {
            orders = {info.Get<StoreOrder>("order")};
            const auto* offer = GRCashContractOffers::Current().GetOffer(*orders[0].offer);
            contract = offer ? offer->GetContractData() : nullptr;
        } else if (const std::optional<GRCashContract>& running = GRPlayerData::Current().CashContract) {
            contract = CashContractDataManager::Instance().GetData(running->CashContractID, AllowNull);
            progress = *running;
            CashContracts::Changed().Connect(this, &CashContractDetailsController::OnContractChanged);
        }
        // The contract may have ended while this push waited for its turn.
        if (!contract || contract->NumDrops() == 0) {
            orders.clear();
            return Close();
        }
        SetTitle(contract->ContractName);
        if (!contract->HostIcon.empty()) ShowPicture(contract->HostIcon, HostIcon, {.fadeInTime = 0.1f});
        ShowClauses();
        orders.empty() ? ShowProgress() : ShowSale();
    }

    void ShowClauses() {
        const auto [first, second] = ListYields(*contract);
        const int count = contract->NumDrops();
        const int firstTotal = count * first.least.Amount;
        const int secondTotal = count * second.least.Amount;
        const std::string everyText =
            FillText(contract->DescriptionEveryDrop,
                     {firstTotal, first.GetName(firstTotal), secondTotal, second.GetName(secondTotal), count});
        everyBag->Show(contract->DetailsBagImage, contract->TitleEveryDrop, everyText,
                       std::array{first.least, second.least});
        everyBag->ShowRange(0, first);
        everyBag->ShowRange(1, second);
        firstBag->Show({}, contract->TitleFirstDrop, QelLocalization::Get(contract->DescriptionFirstDrop),
                       contract->RewardsSchedule.front().BonusItems);
        lastBag->Show(contract->LastBonusTexture, contract->TitleLastDrop,
                      QelLocalization::Get(contract->DescriptionLastDrop), contract->RewardsSchedule.back().BonusItems);
    }

    void ShowSale() {
        bagsOpenedText->SetText(FillText(contract->TotalBagCountText, {contract->NumDrops()}));
        const bool isDiscount = !contract->DiscountText.empty() && contract->DiscountText != "0%";
        discountText->GetObject().GetParent()->SetActive(isDiscount);
        discountText->SetText(QelLocalization::Get(contract->DiscountText));
        ShowTimer("!!STORE_OFFER_ENDS", isDiscount ? GRCashContractOffers::Current().GetRenewalTimeLeft() : 0, {});
    }

    // The host names the price.
    void ShowPrice() override {
        StoreDialog::ShowPrice();
        if (orders.empty()) return;
        const auto [first, second] = ListYields(*contract);
        speechText->SetText(FillText(
            contract->SpeechTextDescription,
            {GRIAPManager::Instance()->GetPriceText(*orders[0].package), contract->NumDrops(), first.least.Amount,
             first.GetName(first.least.Amount), second.least.Amount, second.GetName(second.least.Amount)}));
    }

    void ShowProgress() {
        const int claimed = progress.BagCountAlreadyClaimed;
        const bool isOver = claimed >= contract->NumDrops();
        const bool isDue = progress.IsBagReadyToOpen();
        const std::string waiting = isOver ? contract->SpeechTextFinal : contract->SpeechTextDropComing;
        speechText->SetText(FillText(isDue ? "!!CONTRACT_SPEECH_DUE" : waiting, {claimed + 1}));
        bagsOpenedText->SetText(FillText(contract->DropReceivedText, {claimed, contract->NumDrops()}));
        firstBag->SetEarned(claimed > 0);
        lastBag->SetEarned(isOver);
        claimButton->SetActive(isDue);
        ShowTimer("!!CONTRACT_NEXT_BAG", progress.GetNextBagAvailableTime(),
                  {this, &CashContractDetailsController::ShowProgress});
    }

    void OnContractChanged() {
        if (const std::optional<GRCashContract>& running = GRPlayerData::Current().CashContract) progress = *running;
        ShowProgress();
    }

    void ShowTimer(std::string pattern, int seconds, Callback<> onEnd) {
        const bool isShown = seconds > 0 && seconds < std::numeric_limits<int>::max();
        timer->GetObject().GetParent()->SetActive(isShown);
        timer->pattern = std::move(pattern);
        if (isShown) timer->Start(QZUtils::ServerTimeUtc() + std::chrono::seconds(seconds), std::move(onEnd));
    }

    void OnClickClaim() { GrabBagPopup::ShowContractBag(); }

    Ref<Image> HostIcon;
    Ref<Label> speechText;
    Ref<ContractClause> everyBag, firstBag, lastBag;
    Ref<Label> bagsOpenedText, discountText;
    Ref<Countdown> timer;
    Ref<SceneObject> claimButton;

    const CashContractData* contract = nullptr;
    /// It is a copy, because the profile forgets a contract after its last bag.
    GRCashContract progress;
};

ScreenInfo MakeCashContractDetailsSample() {
    SampleStore::Ensure();
    return ScreenInfo().Add("order", StoreOrder::Of(OffersDataManager::Instance()->FindOffer("Month")));
}

}  // namespace

COMPONENT(ContractClause);
SCREEN("frontEnd_cash_contract_details", CashContractDetailsController, MakeCashContractDetailsSample);
