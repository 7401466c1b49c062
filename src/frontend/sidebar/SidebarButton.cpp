#include "frontend/sidebar/SidebarButton.h"

#include "core/gates/FeatureSwitches.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/bags/GrabBagPopup.h"
#include "profile/account/GRPlayerData.h"
#include "profile/rules/CountdownTexts.h"
#include "resources/loading/ShowPicture.h"
#include "store/StoreConfirmModals.h"
#include "store/contracts/CashContracts.h"
#include "store/tables/CashContractData.h"

COMPONENT(SidebarContractButton);

void SidebarButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, label, progressText, progressBar, sparkle, spriteImage);
}

void SidebarButton::LoadButtonImage(const std::string& path) {
    if (path.empty() || path == loadedButtonImagePath) return;
    loadedButtonImagePath = path;
    ShowPicture(path, spriteImage);
}

void SidebarContractButton::Describe(Fields& f) {
    SidebarButton::Describe(f);
    ACTIONS(f, OnClickContractBag);
}

bool SidebarContractButton::IsContractRunning() {
    const std::optional<GRCashContract>& contract = GRPlayerData::Current().CashContract;
    return FeatureSwitches::HCContracts_Active() && contract && !contract->IsContractFinished();
}

void SidebarContractButton::UpdateCashContract() {
    const auto* offer = GRCashContractOffers::Current().FindAnyValidOffer();
    const bool isRunning = IsContractRunning();
    const bool isOffered = FeatureSwitches::HCContracts_Active() && offer;
    GetObject().SetActive(isRunning || isOffered);
    if (isRunning) return ShowBag(*GRPlayerData::Current().CashContract);
    if (!isOffered) return;
    const int seconds = offer->GetTimeLeft();
    const bool isUnlimited = seconds == std::numeric_limits<int>::max();
    label->SetTemplateText("!!HOME_CONTRACT");
    progressText->SetText(isUnlimited ? "" : CountdownTexts::BuildSeasonDaysString(seconds));
    sparkle->SetActive(false);
    LoadButtonImage(offer->GetContractData()->SideBarAttractIcon);
}

void SidebarContractButton::ShowBag(const GRCashContract& contract) {
    const bool isDue = contract.IsBagReadyToOpen();
    label->SetTemplateText(isDue ? "!!BUTTON_COLLECT" : "!!HOME_CONTRACT");
    progressText->SetText(isDue ? "" : CountdownTexts::BuildSeasonDaysString(contract.GetNextBagAvailableTime()));
    sparkle->SetActive(isDue);
    if (const CashContractData* row = CashContractDataManager::Instance().GetData(contract.CashContractID, AllowNull))
        LoadButtonImage(row->DetailsBagImage);
}

void SidebarContractButton::OnClickContractBag() {
    if (IsContractRunning()) {
        const bool isDue = GRPlayerData::Current().CashContract->IsBagReadyToOpen();
        return isDue ? GrabBagPopup::ShowContractBag() : StoreConfirmModals::ShowActiveContract();
    }
    if (const auto* offer = GRCashContractOffers::Current().FindAnyValidOffer())
        StoreConfirmModals::Show(StoreOrder::Of(offer->findActiveOfferData()), {},
                                 {{ProposalLocationType::home, "contract"}});
}
