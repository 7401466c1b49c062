#pragma once

#include "frontend/sidebar/SidebarButton.h"
#include "frontend/sidebar/tables/SidebarLinkData.h"

class StackBubbleSpawner;
class UITweenController;

/// The plate of one sidebar link. It shows the link's picture, its time left and its progress, and opens what the link
/// stands for. Its `Sidebar` binds it, and calls `Update` once a second.
class SidebarLinkButton : public SidebarButton {
public:
    /// A link of live events has one button for each running event of its kind.
    struct Binding {
        const SidebarLinkData* link = nullptr;
        std::string eventId = {};

        bool operator==(const Binding&) const = default;
    };

    Ref<UITweenController> HideButtonTween;

    void Describe(Fields& f) override;

    /// Returns when the link, or what it stands for, ends.
    static std::optional<DateTime> FindEnd(const Binding& binding);

    const Binding& GetBinding() const { return binding; }
    void Populate(const Binding& newBinding, SidebarLinkLocation newLocation);
    /// Returns false once the button has nothing more to show.
    bool Update();

    /// Returns whether the button has stood for its link's `Duration`, or for the usual one if the link has none.
    bool HasAdvertTimerExpired() const;
    void ResetAdvertTimer();

private:
    /// At home, the plate of an event leads to the list of all that run, and tells when the first of them ends.
    bool IsDoorToEvents() const;
    void PopulateEvent();
    Routine CollectEventProgress(int gain);
    void PopulatePiggyBank(const std::string& offerId);
    void ShowProgress(int count, int goal);

    bool UpdateCountdown();
    bool UpdateAdvert();
    void OnClickBtn();
    /// Returns false if the tap is to go on to the link.
    bool OpenFeature();

    Ref<SceneObject> notReadyMark;
    Ref<StackBubbleSpawner> badge;

    Binding binding;
    SidebarLinkLocation location = SidebarLinkLocation::Home;
    std::optional<DateTime> expirationTime;
    DateTime advertTimerStart;
    /// Whoever has to wait for the next video can buy the bag whose token it pays.
    bool paysBag = false;
    /// The analytics have heard that the player sees its video or its offer.
    bool hasReported = false;
    RoutineHandle collecting;
};
