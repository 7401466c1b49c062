#include "modes/pve/tiles/PVESidebarController.h"

#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "frontend/sidebar/Sidebar.h"
#include "modes/pve/tiles/MapExperienceController.h"
#include "store/offers/OffersDataManager.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(PVESidebarController);

namespace {

/// The column stands this much lower while a fight card is played.
constexpr float fightCardOffset = 28;

}  // namespace

void PVESidebarController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, links);
}

void PVESidebarController::OnEnable() {
    if (const Ref<OffersDataManager> offers = OffersDataManager::Instance())
        offers->offersChanged.Connect(this, &PVESidebarController::ResetLinkData);
    const bool isOnFightCard = static_cast<bool>(UIManager::Instance()->GetScreen("frontEnd_fight_card_hub"));
    links->GetRect().SetAnchoredPosition({0, isOnFightCard ? -fightCardOffset : 0});
}

void PVESidebarController::ResetLinkData() {
    links->LoadSidebarLinkButtons();
}

void PVESidebarController::OnPopupClose(int rewardAmount) {
    MapExperienceController::CreateMapExpPresentation(0, rewardAmount,
                                                      MapExperienceController::RewardType::HardCurrency);
}
