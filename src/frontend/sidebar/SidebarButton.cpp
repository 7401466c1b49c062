#include "frontend/sidebar/SidebarButton.h"

#include "core/gates/FeatureSwitches.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/QelResourceManager.h"
#include "store/IStore.h"

COMPONENT(SidebarContractButton);

void SidebarButton::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, label, sparkle, spriteImage);
}

void SidebarButton::LoadButtonImage(const std::string& path) {
    if (path.empty() || std::exchange(loadedButtonImagePath, path) == path) return;
    QelResourceManager::Instance()->LoadOnDemandLooseTextureToImage(path, spriteImage);
}

void SidebarContractButton::Describe(Fields& f) {
    SidebarButton::Describe(f);
    ACTIONS(f, OnClickContractBag);
}

bool SidebarContractButton::IsContractRunning() {
    const std::optional<GRCashContract>& contract = GRPlayerData::Current().CashContract;
    return FeatureSwitches::HCContracts_Active() && contract && !contract->IsContractFinished();
}

void SidebarContractButton::SwitchContractButtonState(bool isReady) {
    LoadButtonImage(Neighbour<IStore>().GetContractIcon(isReady));
    sparkle->SetActive(isReady);
}

void SidebarContractButton::OnClickContractBag() {
    Neighbour<IStore>().OpenContractBag();
}
