#pragma once

#include <string>
#include <vector>

#include "roster/rules/TrainerCandidates.h"
#include "ui/framework/popups/PopupContentScreen.h"

class DropDownControllerScript;
class TileList;
class TrainerTileController;

/// Lists who could train "wrestler" in the slot that shows "trainer" now. The callback "onSelected" gets the player's
/// choice as the popup closes. Filter and order last as long as the program runs.
class RosterSuperstarTrainersSelectController : public PopupContentScreen {
public:
    void Describe(Fields& f) override;
    Routine PushRoutine(ScreenInfo info) override;
    void OnFrame() override;

    /// For the tutorial: the tile in view of the first of these groups, which ":" separates.
    Ref<TrainerTileController> GetOnBoardingTrainerTarget(std::string_view groupIds) const;

private:
    void RefreshTrainerList();
    void OnClickSortType(int index);
    void OnClickOrder();
    void OnClickTrainerTile(Ref<TrainerTileController> tile);
    void Choose(const WrestlerPtr& trainer);

    static inline TrainerFilter filterType = TrainerFilter::All;
    static inline bool reverseSort = false;

    Ref<TileList> list;
    Ref<DropDownControllerScript> filterDropDown;
    Ref<Transform> sortArrow;
    /// While the tutorial explains trainers, these groups lead the list, the last one first.
    std::vector<std::string> onboardingGroups;

    TrainerCandidates candidates;
    Callback<WrestlerPtr> onSelected;
};
