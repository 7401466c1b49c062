#pragma once

#include "core/Singleton.h"
#include "ui/framework/menus/MenuType.h"

class MenuButton;
class UITweenController;

/// The row of tabs at the foot of the front end. The tab of the menu that the player is in is the golden one. It also
/// keeps those badge counts up to date that change with time alone.
class TabBar : public Singleton<TabBar> {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnEnable() override;
    void OnLateFrame() override;

    bool IsShown() const { return isShown; }
    void SetShown(bool show);
    /// Icons that fly to a tab land on this object. It is empty for a menu without a tab.
    Ref<MenuButton> FindTab(MenuType type) const;
    void DisplayFactionFeudNotification(bool show);

private:
    MenuType FindCurrentMenu() const;
    Routine KeepCounts();
    void ApplyFactionGates();

    std::vector<Ref<MenuButton>> tabs;
    Ref<UITweenController> ShowTween;
    Ref<UITweenController> HideTween;

    bool isShown = true;
    MenuType chosen = MenuType::None;
};
