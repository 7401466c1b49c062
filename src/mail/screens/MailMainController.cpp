#include <set>

#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "frontend/navigation/MenuScreens.h"
#include "loot/RewardPresentation.h"
#include "mail/MailManager.h"
#include "mail/SampleMail.h"
#include "mail/tiles/MailAllTileScript.h"
#include "modes/events/EventSamples.h"
#include "modes/events/RBEManager.h"
#include "modes/events/tiles/RBETiles.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The mailbox: all letters in one list, and below them the events that run. The letters that the player has ticked can
/// be emptied, marked as read or deleted together.
class MailMainController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list, ClaimBar, checkObj, SelectAllTextObj, MarkReadButton, deleteButton, ClaimAllButton);
        ACTIONS(f, OnClickTile, OnClickEventTile, OnToggleSelected, OnSelectAll, OnMarkRead, OnDeleteAll, OnClaimAll);
    }

    void Setup() override {
        MailManager::Instance()->changed.Connect(this, &MailMainController::ShowMails);
        if (const Ref<RBEManager> events = RBEManager::Instance())
            events->RBEDataUpdated.Connect(this, &MailMainController::ShowMails);
    }

    Routine PushRoutine(ScreenInfo info) override {
        selectedIds.clear();
        ShowMails();
        co_await UIScreen::PushRoutine(info);
    }

private:
    void ShowMails() {
        MailManager::Instance()->FetchAll();
        mails = MailManager::Instance()->GetMails();
        std::erase_if(selectedIds,
                      [&](const std::string& id) { return std::ranges::count(mails, id, &MailData::id) == 0; });
        const auto fill = [this](MailAllTileScript& tile, const MailPtr& mail) {
            tile.Populate(mail, selectedIds.contains(mail->id));
        };
        list->Show<MailAllTileScript>(mails, fill);
        ShowEvents();
        ClaimBar->SetActive(!mails.empty());
        UpdateMultiSelectionButtons();
    }

    /// The row of an event's card tells how its tile looks.
    void ShowEvents() {
        const Ref<RBEManager> events = RBEManager::Instance();
        if (!events) return;
        const EventCarouselData usualLook;
        std::string title = mails.empty() ? "!!MAIL_EMPTY" : "!!MAIL_EVENTS";
        for (const RBEEventPtr& event : events->GetAllCurrentRBEs()) {
            const auto* row = EventCarouselDataManager::Instance().GetData(event->EventCarouselID, AllowNull);
            const EventCarouselData& look = row ? *row : usualLook;
            const bool isKnown(UITemplates::GetTemplateComponent<RBEEventListTileScript>(look.MiniTemplate));
            const auto fill = [picture = look.InboxTexture](RBEEventListTileScript& tile, const RBEEventPtr& shown) {
                tile.Populate(shown);
                if (!picture.empty()) tile.ShowBanner(picture);
            };
            list->Add<RBEEventListTileScript>(
                std::vector{event}, fill,
                {.title = std::exchange(title, ""), .tile = isKnown ? look.MiniTemplate : usualLook.MiniTemplate});
        }
    }

    std::vector<MailPtr> GetSelectedMails() const {
        std::vector<MailPtr> selected;
        std::ranges::copy_if(mails, std::back_inserter(selected),
                             [this](const MailPtr& mail) { return selectedIds.contains(mail->id); });
        return selected;
    }

    /// Without a selection, all letters are meant.
    std::vector<MailPtr> GetMailsToClaim() const { return selectedIds.empty() ? mails : GetSelectedMails(); }

    void UpdateMultiSelectionButtons() {
        const std::vector<MailPtr> selected = GetSelectedMails();
        const bool canClaim =
            std::ranges::any_of(GetMailsToClaim(), [](const MailPtr& mail) { return mail->HoldsReward(); });
        const bool hasUnread = std::ranges::any_of(selected, [](const MailPtr& mail) { return !mail->isRead; });
        const bool areAllSelected = !mails.empty() && selected.size() == mails.size();
        checkObj->SetActive(areAllSelected);
        SelectAllTextObj->SetActive(selected.empty());
        ClaimAllButton->SetActive(canClaim);
        MarkReadButton->SetActive(!canClaim && hasUnread);
        deleteButton->SetActive(!selected.empty());
    }

    void OnClickTile(Ref<MailAllTileScript> tile) {
        const MailPtr mail = tile->mail;
        UIManager::Instance()->QueuePush(mail->HasReward() ? "frontend_mail_claim" : "frontEnd_mailReveal",
                                         ScreenInfo().Add("Mail", mail));
    }

    void OnClickEventTile(Ref<RBEEventListTileScript> tile) {
        Neighbour<ILiveEvents>().OpenEventDetails(tile->GetEvent()->ID);
    }

    void OnToggleSelected(Ref<MailAllTileScript> tile) {
        const std::string& id = tile->mail->id;
        if (selectedIds.erase(id) == 0) selectedIds.insert(id);
        RefreshSelection();
    }

    void OnSelectAll() {
        const bool isOn = selectedIds.size() < mails.size();
        selectedIds.clear();
        for (const MailPtr& mail : mails) {
            if (isOn) selectedIds.insert(mail->id);
        }
        RefreshSelection();
    }

    void RefreshSelection() {
        list->Refresh();
        UpdateMultiSelectionButtons();
    }

    void OnMarkRead() {
        for (const MailPtr& mail : GetSelectedMails()) MailManager::Instance()->ReadMail(*mail);
    }

    void OnDeleteAll() {
        const std::vector<MailPtr> selected = GetSelectedMails();
        const bool doesSomeStay =
            std::ranges::any_of(selected, [](const MailPtr& mail) { return mail->HoldsReward(); });
        MailManager::Instance()->DeleteMails(selected);
        if (doesSomeStay)
            SimplePopupController::Instance()->ShowMessage("!!MAIL_DELETE_CONFIRM", "!!MAIL_DELETE_CONFIRM_BODY");
    }

    Routine OnClaimAll() {
        const auto taken = std::make_shared<std::vector<RewardEntry>>();
        const std::vector<MailPtr> claimed = GetMailsToClaim();
        co_await MailManager::Instance()->ClaimRewards(claimed, taken);
        if (!taken->empty())
            RewardPresentation::StartWithPopup("frontEnd_mailRewardEarned", ScreenInfo().Add("Rewards", *taken));
    }

    Ref<TileList> list;
    Ref<SceneObject> ClaimBar;
    Ref<SceneObject> checkObj;
    Ref<SceneObject> SelectAllTextObj;
    Ref<SceneObject> MarkReadButton;
    Ref<SceneObject> deleteButton;
    Ref<SceneObject> ClaimAllButton;

    std::vector<MailPtr> mails;
    std::set<std::string> selectedIds;
};

ScreenInfo MakeMailMainSample() {
    MakeSampleEvent();
    SampleMail::Fill();
    return {};
}

}  // namespace

SCREEN("frontEnd_mail_main", MailMainController, MakeMailMainSample);
MENU(Mailbox, "frontEnd_mail_main");
