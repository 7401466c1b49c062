#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileSimple.h"
#include "modes/events/EventMemory.h"
#include "modes/events/EventSamples.h"
#include "modes/events/EventScreens.h"
#include "modes/events/RBEManager.h"
#include "resources/loading/ShowPicture.h"
#include "social/factions/IFactions.h"
#include "ui/framework/layout/PackCards.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

/// One event at a glance: what it is about, how far the next reward is, and what that is. It comes by itself when an
/// event is new and when a reward waits.
class RBESimpleEventDetailsController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, eventIcon, eventDescription, timer, rewardTileParent, ProgressBarArea, currentScoreFill);
        FIELDS(f, currentScoreText, claimButtonObject, joinFactionButtonObject);
        ACTIONS(f, OnClickClaim, OnClickJoinFaction, OnClickDetails);
    }

    Routine PushRoutine(ScreenInfo info) override {
        mEvent = info.Get<RBEEventPtr>("Event");
        EventMemory::MarkAsLookedAt(*mEvent);
        SetTitle(mEvent->EventName);
        eventDescription->SetTemplateText(mEvent->Description);
        timer->Start(mEvent->EndTime);
        ShowPicture(mEvent->EventIcon, eventIcon);
        RBEManager::Instance()->RBEDataUpdated.Connect(this, &RBESimpleEventDetailsController::RefreshUI);
        RefreshUI();
        co_await PopupContentScreen::PushRoutine(info);
    }

    // A reward that waits is taken here.
    void Back() override {
        if (!claimButtonObject->IsActiveSelf()) PopupContentScreen::Back();
    }

private:
    void RefreshUI() {
        const RBEUserPtr user = RBEManager::Instance()->GetRBEUser(mEvent->ID);
        const RBEGoal goal = RBEGoal::Of(*mEvent, user.get());
        const int shown = std::min(goal.score, goal.needed);
        currentScoreText->SetText(FillText("{0} / {1}", {shown, goal.needed}));
        currentScoreFill->SetFillAmount(goal.needed > 0 ? static_cast<float>(shown) / static_cast<float>(goal.needed)
                                                        : 0);
        const bool isClaimable = user && user->GetNextClaimable();
        ProgressBarArea->SetActive(goal.milestone && !isClaimable);
        rewardTileParent->SetActive(goal.milestone != nullptr);
        claimButtonObject->SetActive(isClaimable);
        showCloseButton = !isClaimable;
        if (popupFrame) popupFrame->SetShowCloseButton(showCloseButton);
        const bool isFaction = mEvent->EventType == RBEEventType::Faction;
        joinFactionButtonObject->SetActive(isFaction && Neighbour<IFactions>().GetPlayerAllianceName().empty());
        if (goal.milestone != shownMilestone) ShowRewards(goal.milestone);
    }

    void ShowRewards(const RBEMilestoneEntry* milestone) {
        shownMilestone = milestone;
        rewardTileParent->DestroyChildren();
        if (!milestone) return;
        for (const RewardEntry& reward : milestone->RewardEntries)
            ItemTileSimple::CreateItemTileSimple(rewardTileParent)->Populate(reward, true, true);
        PackCards(*rewardTileParent, 14, 0.5f);
    }

    // One that is refused now, as the event has just ended, comes by mail.
    void OnClickClaim() {
        EventScreens::Claim(RBEManager::Instance()->GetRBEUser(mEvent->ID), rewardTileParent,
                            Completion(this, [this](Outcome) { CloseScreen(); }));
    }

    void OnClickJoinFaction() { EventScreens::OpenFactionSearch(); }

    void OnClickDetails() {
        CloseScreen();
        const Ref<RBEManager> manager = RBEManager::Instance();
        const bool isRegular = mEvent->EventPlacement == RBEEventData::valueRegularRBEPlacement;
        isRegular ? manager->OpenEventDetails(mEvent->ID) : manager->OpenCategoryEvents(mEvent->EventPlacement);
    }

    Ref<Image> eventIcon, currentScoreFill;
    Ref<Label> eventDescription, currentScoreText;
    Ref<Countdown> timer;
    Ref<SceneObject> rewardTileParent, ProgressBarArea, claimButtonObject, joinFactionButtonObject;

    RBEEventPtr mEvent;
    const RBEMilestoneEntry* shownMilestone = nullptr;
};

ScreenInfo MakeSimpleSample() {
    return ScreenInfo().Add("Event", MakeSampleEvent());
}

}  // namespace

SCREEN("frontEnd_rbe_simple_event", RBESimpleEventDetailsController, MakeSimpleSample);
SCREEN("frontEnd_rbe_simple_event_faction", RBESimpleEventDetailsController, MakeSimpleSample);
