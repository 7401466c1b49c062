#pragma once

#include "engine/templates/TemplateRef.h"
#include "roster/screens/hub/RosterSuperstarDetailStatTileController.h"
#include "superstars/rules/IWrestlerOwner.h"
#include "ui/framework/menus/UITabScreen.h"

class LevelUpArea;
class RectTransform;

/// The hub's first tab: a wrestler's stats with what the chosen level-up would add, and the `LevelUpArea`. A drawer
/// between them holds his trainer skills and the pickers. After a level-up or a promotion the stats count up.
class RosterSuperstarDetailsController : public UITabScreen {
public:
    void Describe(Fields& f) override;
    void Setup() override;
    void Populate(const ScreenInfo& info) override;

    /// The height that the page needs beyond the usual, for its open drawer.
    float GetDrawerHeight() const;

private:
    using StatTile = RosterSuperstarDetailStatTileController;

    void ShowStats();
    /// Shows the stats as they are now, counting up from these.
    void AnimateStats(std::vector<int> from);
    void OnLeveledUp();
    void OnInventoryChanged(bool isPartial);
    void OnClickDrawer();
    void ShowMovesInfo(SceneObject& target);

    TemplateRef<StatTile> statTileTemplate;
    Ref<SceneObject> statTileGroup;
    Ref<SceneObject> skillTileGroup;
    Ref<RectTransform> drawer;
    Ref<LevelUpArea> levelUpArea;
    float levelUpDuration = 0.6f;
    float delayBetweenStatAnimation = 0.2f;

    WrestlerPtr wrestler;
    /// The eight stats, then his moves, and then one tile for each trainer skill.
    std::vector<Ref<StatTile>> tiles;
    std::vector<int> shownValues;
};
