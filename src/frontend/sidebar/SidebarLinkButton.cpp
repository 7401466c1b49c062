#include "frontend/sidebar/SidebarLinkButton.h"

#include "core/text/FillText.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/TopMenuController.h"
#include "frontend/sidebar/SidebarLinks.h"
#include "loot/bags/GrabBagPopup.h"
#include "modes/events/ILiveEvents.h"
#include "modes/events/IWinStreak.h"
#include "profile/StackCountManager.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/save/Saved.h"
#include "services/adverts/tables/QelAdsTheaterData.h"
#include "services/analytics/CommonEvents.h"
#include "services/platform/IAdverts.h"
#include "store/StoreConfirmModals.h"
#include "store/StoreEvents.h"
#include "store/offers/OffersDataManager.h"
#include "store/rules/StoreSaveData.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/notices/FunctionNoticeNode.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(SidebarLinkButton);

namespace {

using Type = SidebarLinkType;
using Location = SidebarLinkLocation;

constexpr float secondsBeforeProgressFills = 2;

ProposalLocationType GetAnalyticsPlace(Location location) {
    if (location == Location::Map) return ProposalLocationType::map;
    return location == Location::Superstar ? ProposalLocationType::roster : ProposalLocationType::home;
}

bool PaysBag(std::string_view placement) {
    const IAdverts& adverts = Neighbour<IAdverts>();
    const std::string token = adverts.GetRewardBagToken();
    return !token.empty() && adverts.GetRewardCurrency(placement) == token;
}

}  // namespace

void SidebarLinkButton::Describe(Fields& f) {
    SidebarButton::Describe(f);
    FIELDS(f, HideButtonTween, notReadyMark, badge);
    ACTIONS(f, OnClickBtn);
}

std::optional<DateTime> SidebarLinkButton::FindEnd(const Binding& binding) {
    const SidebarLinkData& link = *binding.link;
    if (link.Type == Type::WinStreak) {
        const auto streak = Neighbour<IWinStreak>().GetRunningWinStreak();
        return streak ? std::optional(streak->end) : std::nullopt;
    }
    if (link.Type == Type::RBE) {
        const auto event = Neighbour<ILiveEvents>().GetCurrentRBE(binding.eventId);
        return event ? std::optional(event->end) : std::nullopt;
    }
    const auto offer = link.Type == Type::Offer ? OffersDataManager::Instance()->FindOffer(link.OfferId) : nullptr;
    return offer ? offer->GetExpirationTime() : link.GetActiveEnd(QZUtils::ServerTimeUtc());
}

void SidebarLinkButton::Populate(const Binding& newBinding, Location newLocation) {
    binding = newBinding;
    location = newLocation;
    const SidebarLinkData& link = *binding.link;
    expirationTime = FindEnd(binding);
    ResetAdvertTimer();
    label->SetTemplateText(link.Text);
    sparkle->SetActive(link.Type == Type::Offer);

    if (link.Type == Type::RBE) return PopulateEvent();
    if (link.Type == Type::Offer && !link.OfferId.empty()) return PopulatePiggyBank(link.OfferId);
    LoadButtonImage(link.IconTexture);
    if (link.Type == Type::RewardedVideo) {
        paysBag = PaysBag(SidebarLinks::GetAdvertPlacementType(location));
        Neighbour<IAdverts>().LoadRewardedVideo("Home");
    }
    if (link.Type == Type::AdsTheater)
        Neighbour<IAdverts>().LoadRewardedVideo(Neighbour<IAdverts>().GetActiveTheaterPlacement());
}

void SidebarLinkButton::ShowProgress(int count, int goal) {
    progressBar->GetObject().SetActive(goal > 0);
    if (goal > 0) progressBar->SetFillAmount(std::min(static_cast<float>(count) / goal, 1.f));
}

bool SidebarLinkButton::IsDoorToEvents() const {
    return binding.link->Type == Type::RBE && location == Location::Home2;
}

void SidebarLinkButton::PopulateEvent() {
    const auto event = Neighbour<ILiveEvents>().GetCurrentRBE(binding.eventId);
    LoadButtonImage(event && !event->icon.empty() ? event->icon : binding.link->IconTexture);
    if (!event || collecting.IsActive()) return;
    ShowProgress(std::min(event->progress, event->lastShownProgress), event->progressNeeded);
    const int gain = event->progress - event->lastShownProgress;
    // One that waits for its turn shows its gain the next time.
    if (gain > 0 && IsActiveAndEnabled()) collecting = StartRoutine(CollectEventProgress(gain));
}

Routine SidebarLinkButton::CollectEventProgress(int gain) {
    progressText->SetText(FillText("+{0}", {gain}));
    co_await Seconds(secondsBeforeProgressFills);
    progressText->SetText("");
    const auto event = Neighbour<ILiveEvents>().GetCurrentRBE(binding.eventId);
    if (!event) co_return;
    ShowProgress(event->progress, event->progressNeeded);
    Neighbour<ILiveEvents>().MarkProgressShown(binding.eventId);
}

void SidebarLinkButton::PopulatePiggyBank(const std::string& offerId) {
    const OfferPtr bank = OffersDataManager::Instance()->GetRunningBankOffer();
    const bool isFull = bank && bank->IsOfferFull();
    LoadButtonImage(isFull ? "UI/SidebarLinks/BankFull_Button" : binding.link->IconTexture);
    if (!bank) return;
    ShowProgress(bank->CurrentFill, bank->FullAmount());
    progressText->SetText(TextValue(bank->CurrentFill).text);

    PiggyBankSaveData& saved = Saved<PiggyBankSaveData>();
    if (saved.ShouldForceShow()) {
        FunctionNoticeNode::CreateGenericFunctionNotice("FullPiggyBank",
                                                        [offerId] { StoreConfirmModals::OpenOfferModal(offerId); });
    }
    if (!std::exchange(saved.HasBeenShown, 1)) {
        Analytics::TrackPiggyBankAction("activate");
        PlayerInfoScript::SaveGR();
    }
    if (std::exchange(hasReported, true)) return;
    Analytics::TrackProposal_Offer(
        *bank, {.context = {GetAnalyticsPlace(location)}, .order = location == Location::Home2 ? 1 : 0});
}

bool SidebarLinkButton::Update() {
    return UpdateCountdown() && (!binding.link->IsAdvert() || UpdateAdvert());
}

bool SidebarLinkButton::UpdateCountdown() {
    if (binding.link->Type == Type::WinStreak) expirationTime = FindEnd(binding);
    const int64_t secondsLeft = expirationTime ? QZUtils::EpochTime(*expirationTime) - QZUtils::EpochTime() : 0;
    // What an event has gained stands in the place of the time for a moment.
    if (secondsLeft <= 0 || collecting.IsActive()) return secondsLeft > 0;
    if (IsDoorToEvents()) {
        const DateTime firstEnd = Neighbour<ILiveEvents>().GetFirstEndOfCurrentRBEs();
        progressText->SetText(QZUtils::DurationToString(QZUtils::EpochTime(firstEnd) - QZUtils::EpochTime()));
    } else if (binding.link->ShowTimer) {
        (binding.link->Text.empty() ? label : progressText)->SetText(QZUtils::DurationToString(secondsLeft));
    }
    return true;
}

bool SidebarLinkButton::UpdateAdvert() {
    AdvertCounters& counters = GRPlayerData::Current().Adverts;
    IAdverts& adverts = Neighbour<IAdverts>();
    const bool isTheater = binding.link->Type == Type::AdsTheater;
    const std::string_view placement = SidebarLinks::GetAdvertPlacementType(location);
    int64_t wait = isTheater ? 0 : counters.GetAdvertAvailableRewardTime(placement);
    if (wait == AdvertCounters::never) return false;

    if (isTheater && counters.AdsTheaterExpirationTime != 0) {
        wait = QelAdsTheaterDataManager::GetSecondsLeft(counters.AdsTheaterExpirationTime);
        // A new set of videos begins. The time is forgotten, so that this happens once.
        if (wait <= 0) counters.AdsTheaterLastWatchedIndex = counters.AdsTheaterExpirationTime = 0;
    }
    wait > 0 ? label->SetText(CountdownTexts::BuildSeasonDaysString(static_cast<int>(wait)))
             : label->SetTemplateText(binding.link->Text);

    const bool isReady = isTheater ? counters.AdsTheaterLastWatchedIndex < adverts.GetTheaterVideoCount() : wait <= 0;
    notReadyMark->SetActive(!isReady);
    sparkle->SetActive(isReady);
    GetComponent<Button>()->SetInteractable(isTheater || isReady || paysBag);
    if (isReady && !std::exchange(hasReported, true)) Analytics::TrackAdSurfaced("Incentivized", "Home");
    if (isTheater) {
        const bool isNew = StackCountManager::Instance()->Get(StackCountType::Stack_AdsTheater) > 0;
        badge->SetCount(isNew ? StackBubbleController::attention : 0);
    }
    return true;
}

bool SidebarLinkButton::HasAdvertTimerExpired() const {
    constexpr int usualDuration = 12;
    const int ownDuration = binding.link->Duration;
    const std::chrono::seconds duration(ownDuration > 0 ? ownDuration : usualDuration);
    return QZUtils::ServerTimeUtc() >= advertTimerStart + duration;
}

void SidebarLinkButton::ResetAdvertTimer() {
    advertTimerStart = QZUtils::ServerTimeUtc();
}

void SidebarLinkButton::OnClickBtn() {
    if (OpenFeature()) return;
    const SidebarLinkData& link = *binding.link;
    if (!link.OfferId.empty()) {
        StoreConfirmModals::OpenOfferModal(link.OfferId, {}, {{GetAnalyticsPlace(location)}});
    } else if (link.Type == Type::Offer) {
        UIManager::Instance()->QueuePush("UI_FrontEnd_Rotating_Store");
    } else if (!link.LinkUri.empty()) {
        DeepLinkManager::HandleOnDeepLinkRequested(link.GetUri(), true);
    }
    Neighbour<ITutorial>().AdvanceTutorialState(UIManager::mainMenuRootName);
}

bool SidebarLinkButton::OpenFeature() {
    switch (binding.link->Type) {
    case Type::RewardedVideo: {
        const std::string_view placement = SidebarLinks::GetAdvertPlacementType(location);
        if (paysBag) {
            GrabBagPopup::ShowRewardedVideo(Neighbour<IAdverts>().GetRewardBagToken(), std::string(placement));
            return true;
        }
        const Completion paid(this, [this](Outcome outcome) {
            const Ref<TopMenuController> topBar = TopMenuController::Instance();
            if (outcome == Outcome::Done && topBar) topBar->SetOverrideFromTransform(GetTransform().GetPosition());
        });
        Neighbour<IAdverts>().ShowRewardedVideo(placement, paid);
        return false;
    }
    case Type::AdsTheater:
        UIManager::Instance()->QueuePush("frontEnd_adTheater");
        StackCountManager::Instance()->MarkAsSeenThisSession(StackCountType::Stack_AdsTheater);
        badge->SetCount(0);
        return true;
    case Type::WinStreak: UIManager::Instance()->QueuePush("frontEnd_WinStreaks"); return true;
    case Type::RBE:
        IsDoorToEvents() ? BottomMenuController::Instance()->OnClickRBE()
                         : Neighbour<ILiveEvents>().OpenEvent(binding.eventId);
        return true;
    default: return false;
    }
}
