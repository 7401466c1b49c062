#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "ui/framework/menus/IBottomBar.h"

namespace {

/// Lets the column of a screen, which ends above the tabs at the foot, reach further down while they are away.
class ColumnAboveTabs : public Component {
public:
    /// The distance between the column and the foot of the screen while there are no tabs.
    float footWithoutTabs = 0;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, footWithoutTabs);
    }

    void OnCreate() override { footWithTabs = GetRect().GetOffsetMin().y; }

    void OnLateFrame() override {
        RectTransform& column = GetRect();
        const float foot = Neighbour<IBottomBar>().AreTabsShown() ? footWithTabs : footWithoutTabs;
        if (column.GetOffsetMin().y != foot) column.SetOffsets({column.GetOffsetMin().x, foot}, column.GetOffsetMax());
    }

private:
    float footWithTabs = 0;
};

COMPONENT(ColumnAboveTabs);

}  // namespace
