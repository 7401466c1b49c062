#include "frontend/sidebar/Sidebar.h"

#include "core/gates/FeatureSwitches.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "frontend/carousel/EventCarousel.h"
#include "frontend/sidebar/SidebarLinks.h"
#include "modes/events/ILiveEvents.h"
#include "profile/account/GRPlayerData.h"
#include "services/platform/IAdverts.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(Sidebar);

namespace {

using Type = SidebarLinkType;
using Location = SidebarLinkLocation;

/// A link that ends sooner than this gets no button.
constexpr std::chrono::seconds shortestShowing(30);
constexpr float secondsBetweenLooks = 0.5f;
constexpr float secondsBetweenVideoRetries = 5;

/// Home leads to the events as long as any of them runs; elsewhere, a finished one has nothing to show.
bool IsWorthShowing(const SidebarLinkButton::Binding& binding, Location location) {
    if (SidebarLinkButton::FindEnd(binding) < QZUtils::ServerTimeUtc() + shortestShowing) return false;
    if (binding.link->Type != Type::RBE || location == Location::Home2) return true;
    return !Neighbour<ILiveEvents>().GetCurrentRBE(binding.eventId)->isFinished;
}

}  // namespace

void Sidebar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, location, types, buttonTemplate, grid, sidebarLinkMaxCount, contractBagButton);
}

void Sidebar::OnEnable() {
    StartRoutine(UpdateEverySecond());
}

void Sidebar::SetWrestler(std::shared_ptr<const WrestlerItem> shown) {
    wrestler = std::move(shown);
    LoadSidebarLinkButtons();
}

bool Sidebar::Takes(Type type) const {
    return types.empty() || std::ranges::count(types, type) > 0;
}

std::vector<const SidebarLinkData*> Sidebar::FindLinks() const {
    if (location == Location::Map || location == Location::Superstar)
        return SidebarLinks::GetActiveLinks(location, Type::All);
    const bool isHome = location == Location::Home;
    std::vector<const SidebarLinkData*> links =
        SidebarLinks::GetActiveLinks(location, isHome ? Type::NonOffer : Type::RBE);
    if (isHome) std::ranges::copy(SidebarLinks::GetActiveLinks(location, Type::Offer), std::back_inserter(links));
    std::erase_if(links, [this](const SidebarLinkData* link) { return !Takes(link->Type); });
    // The picture house shows the video of home too.
    if (std::ranges::count(links, Type::AdsTheater, &SidebarLinkData::Type) > 0)
        std::erase_if(links, [](const SidebarLinkData* link) { return link->Type == Type::RewardedVideo; });
    std::ranges::stable_sort(links, std::greater(), &SidebarLinkData::Subtype);
    return links;
}

std::vector<Sidebar::Binding> Sidebar::FindBindings() const {
    std::vector<Binding> bindings;
    for (const SidebarLinkData* link : FindLinks()) {
        if (wrestler && !link->FulfillsOfferRequirements(*wrestler, location)) continue;
        std::vector<std::string> eventIds{""};
        if (link->Type == Type::RBE) eventIds = Neighbour<ILiveEvents>().GetCurrentRBEIds(link->Subtype);
        std::erase_if(eventIds, [&](const std::string& id) { return !IsWorthShowing({link, id}, location); });
        // In the other places, the first event stands for all.
        if (location != Location::Home2) eventIds.resize(std::min<size_t>(eventIds.size(), 1));
        for (const std::string& eventId : eventIds) bindings.push_back({link, eventId});
    }
    return bindings;
}

void Sidebar::LoadSidebarLinkButtons() {
    if (!IsActiveAndEnabled()) return;
    const std::vector<Binding> bindings = FindBindings();
    for (const Ref<SidebarLinkButton> button : buttons) {
        if (std::ranges::count(bindings, button->GetBinding()) == 0) Destroy(button->GetObject());
    }
    std::erase_if(buttons, std::logical_not());

    for (const Binding& binding : bindings) {
        auto button = std::ranges::find(buttons, binding, &SidebarLinkButton::GetBinding);
        if (button == buttons.end()) button = buttons.insert(button, buttonTemplate.Instantiate(grid));
        (*button)->Populate(binding, location);
    }
    UpdateSidebarLinks();
    if (FeatureSwitches::AdVideo_Active() && Takes(Type::RewardedVideo) && !videoWait.IsActive())
        videoWait = StartRoutine(AwaitVideo());
}

Routine Sidebar::UpdateEverySecond() {
    co_await NextFrame();
    LoadSidebarLinkButtons();
    while (true) {
        co_await Seconds(1);
        UpdateSidebarLinks();
    }
}

void Sidebar::UpdateSidebarLinks() {
    const bool showsContract = location == Location::Home && SidebarContractButton::IsContractRunning();
    if (location == Location::Home && Takes(Type::CashContract)) contractBagButton->UpdateCashContract();
    grid->SetActive(!showsContract && !contractBagButton->GetObject().IsActiveSelf());
    if (showsContract) return;

    for (const Ref<SidebarLinkButton> button : buttons) {
        if (!button->Update()) Destroy(button->GetObject());
    }
    std::erase_if(buttons, std::logical_not());

    for (int i = 0; i < std::ssize(buttons); ++i) {
        if (!buttons[i]->GetObject().IsActiveSelf()) buttons[i]->ResetAdvertTimer();
        buttons[i]->GetObject().SetActive(i < sidebarLinkMaxCount);
    }
    if (std::ssize(buttons) <= sidebarLinkMaxCount || rotation.IsActive()) return;
    const auto due = std::ranges::find_if(buttons, [](const Ref<SidebarLinkButton>& button) {
        return button->GetObject().IsActiveSelf() && button->HasAdvertTimerExpired();
    });
    if (due != buttons.end()) rotation = StartRoutine(MoveToEnd(*due));
}

// Switching a button on plays its entrance.
Routine Sidebar::MoveToEnd(Ref<SidebarLinkButton> button) {
    co_await button->HideButtonTween->PlayAndWait();
    if (!button) co_return;
    std::erase(buttons, button);
    buttons.push_back(button);
    button->ResetAdvertTimer();
    button->GetObject().SetActive(false);
    button->GetObject().SetAsLastSibling();
    UpdateSidebarLinks();
}

/// The links and cards of adverts are listed only once a video is there, so both are looked for again then.
Routine Sidebar::AwaitVideo() {
    if (Neighbour<IAdverts>().IsRewardedVideoAvailable("")) co_return;
    do {
        const float pause = Neighbour<IAdverts>().IsVideoLoading() ? secondsBetweenLooks : secondsBetweenVideoRetries;
        co_await Seconds(pause);
        Neighbour<IAdverts>().LoadRewardedVideo(Neighbour<IAdverts>().GetActiveTheaterPlacement());
    } while (!Neighbour<IAdverts>().IsRewardedVideoAvailable(""));
    LoadSidebarLinkButtons();
    EventCarousel::RefreshEventCarousel();
}
