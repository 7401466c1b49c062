#include "loot/evolution/ActivatePromote.h"

#include "loot/evolution/ActivatePromoteNoticeNode.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr char promotionPopup[] = "frontEnd_activatePromote";

ScreenInfo MakeInfo(ActivatePromoteMode mode, std::string_view wrestlerId) {
    return ScreenInfo().Add("mode", mode).Add("wrestlerID", wrestlerId);
}

}  // namespace

void ActivatePromote::Show(ActivatePromoteMode mode, std::string_view wrestlerId) {
    UIManager::Instance()->QueuePush(promotionPopup, MakeInfo(mode, wrestlerId));
}

void ActivatePromote::CreateActivatePromoteNotice(ActivatePromoteMode mode, std::string_view wrestlerId) {
    const auto notice = std::make_shared<ActivatePromoteNoticeNode>(mode, wrestlerId);
    if (HasNeighbour<IHomeScreen>()) return notice->Queue(GameNoticeTriggerContext::Immediately);
    HeldActivatePromoteOffer::Instance()->notice = notice;
}

bool ActivatePromote::RefuseIfBooked(const WrestlerItem& wrestler) {
    if (wrestler.InFightCard) {
        SimplePopupController::Instance()->ShowMessage("!!WARNINGMESSAGE_CHARACTERLOCKED_FIGHTCARD",
                                                       "!!WARNINGMESSAGE_CHARACTERLOCKED_FIGHTCARD_DESC");
    } else if (wrestler.InFactionFeud) {
        SimplePopupController::Instance()->ShowMessage("!!WARNINGMESSAGE_CHARACTERLOCKED_FACTIONFEUD",
                                                       "!!WARNINGMESSAGE_CHARACTERLOCKED_FACTIONFEUD_DESC");
    }
    return wrestler.InFightCard || wrestler.InFactionFeud;
}

ActivatePromoteNoticeNode::ActivatePromoteNoticeNode(ActivatePromoteMode mode, std::string_view wrestlerId)
    : UIScreenNoticeNode(promotionPopup, MakeInfo(mode, wrestlerId)), mode(mode), wrestlerID(wrestlerId) {}

void ActivatePromoteNoticeNode::Queue(GameNoticeTriggerContext context) {
    PopulateAndContinue({.ID = "ActivatePromote_Display", .triggerContext = context});
}

bool ActivatePromoteNoticeNode::VerifyShowNotice() {
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(wrestlerID, AllowNull);
    if (!form) return false;
    const WrestlerPtr owned = GRResourceData::Current().GetWrestlerBySSGroupID(form->SSGroupID);
    const bool isFree = owned && !owned->InFightCard && !owned->InFactionFeud;
    const bool applies = mode == ActivatePromoteMode::Promote ? isFree && owned->Form == form : !owned;
    return applies && !UIManager::Instance()->IsOpen(promotionPopup) && UIScreenNoticeNode::VerifyShowNotice();
}

void HeldActivatePromoteOffer::OnSceneLoaded() {
    if (notice && HasNeighbour<IHomeScreen>())
        std::exchange(notice, nullptr)->Queue(GameNoticeTriggerContext::MainMenuEnter);
}
