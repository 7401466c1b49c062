#pragma once

#include "engine/templates/TemplateRef.h"
#include "frontend/sidebar/SidebarLinkButton.h"

/// A column with one button for each link that is active at its place. It fills itself whenever it is switched on,
/// and drops the buttons whose time is over. At home, each kind of link has a column, and so a fixed place, of its own.
///
///     {"use": "frontend/sidebar", "location": "Map"}
class Sidebar : public Component {
public:
    void Describe(Fields& f) override;
    void OnEnable() override;

    /// A feature calls this when its offers, events or adverts have changed. Buttons that stay keep their places.
    void LoadSidebarLinkButtons();
    /// With more links than that, they take turns.
    void SetMaxCount(int count) { sidebarLinkMaxCount = count; }
    /// Only the links whose requirements he meets are shown from now on.
    void SetWrestler(std::shared_ptr<const WrestlerItem> shown);

private:
    using Binding = SidebarLinkButton::Binding;

    bool Takes(SidebarLinkType type) const;
    std::vector<const SidebarLinkData*> FindLinks() const;
    std::vector<Binding> FindBindings() const;
    Routine UpdateEverySecond();
    void UpdateSidebarLinks();
    Routine MoveToEnd(Ref<SidebarLinkButton> button);
    Routine AwaitVideo();

    SidebarLinkLocation location = SidebarLinkLocation::Home;
    /// Only links of these types are shown; all if it is empty.
    std::vector<SidebarLinkType> types;
    TemplateRef<SidebarLinkButton> buttonTemplate;
    Ref<SceneObject> grid;
    /// Any further links wait for their turn.
    int sidebarLinkMaxCount = 3;
    /// At home, the links give way to this while a contract runs.
    Ref<SidebarContractButton> contractBagButton;

    std::shared_ptr<const WrestlerItem> wrestler;
    std::vector<Ref<SidebarLinkButton>> buttons;
    RoutineHandle rotation;
    RoutineHandle videoWait;
};
