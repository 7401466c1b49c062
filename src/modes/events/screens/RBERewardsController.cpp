#include "engine/templates/Fields.h"
#include "modes/events/EventSamples.h"
#include "modes/events/EventScreens.h"
#include "modes/events/RBEManager.h"
#include "modes/events/tiles/RBETiles.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using EventScreens::Panel;

/// All milestones of an event, or all bands of its leaderboard, for the player's segment. The one that he has reached,
/// or can claim, stands in view.
class RBERewardsController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, list);
    }

    Routine PushRoutine(ScreenInfo info) override {
        mEvent = info.Get<RBEEventPtr>("Event");
        panel = info.Get<Panel>("PanelMode");
        SetTitle(panel == Panel::Milestone ? "!!RBE_MILESTONE_REWARD_SECTION_TITLE"
                                           : "!!RBE_LEADERBOARD_REWARD_SECTION_TITLE");
        RBEManager::Instance()->RBEDataUpdated.Connect(this, &RBERewardsController::ShowRewards);
        ShowRewards();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void ShowRewards() {
        const RBEUserPtr user = RBEManager::Instance()->GetRBEUser(mEvent->ID);
        const RBESegmentEntry& segment = mEvent->SegmentData->GetSegment(user ? user->Progress.segment : "");
        // The server may have moved the player to a segment that lacks what he looks at.
        if (panel == Panel::Milestone && segment.MilestoneReward) ShowMilestones(user, *segment.MilestoneReward);
        if (panel == Panel::Leaderboard && segment.LeaderboardReward) ShowBands(user, *segment.LeaderboardReward);
    }

    void ShowMilestones(const RBEUserPtr& user, const RBEMilestoneData& milestones) {
        const RBEGoal goal = RBEGoal::Of(*mEvent, user.get());
        const RBEMilestoneEntry* aim = user && user->HasAllRewards() ? nullptr : goal.milestone;
        std::vector<const RBEMilestoneEntry*> entries;
        for (const RBEMilestoneEntry& entry : milestones.MilestoneEntries) entries.push_back(&entry);
        list->Show<RBERewardsTileScript>(entries,
                                         [user, aim](RBERewardsTileScript& tile, const RBEMilestoneEntry* entry) {
                                             tile.Populate(user, *entry, entry == aim);
                                         });
        if (goal.milestone) list->ScrollTo(std::max(goal.milestone->MilestoneIndex - 2, 0));
    }

    void ShowBands(const RBEUserPtr& user, const RBELeaderboardData& bands) {
        std::vector<const RBELeaderboardEntry*> entries;
        for (const RBELeaderboardEntry& entry : bands.LeaderboardEntries) entries.push_back(&entry);
        list->Show<RBERewardsTileScript>(entries, [user](RBERewardsTileScript& tile, const RBELeaderboardEntry* entry) {
            tile.Populate(user, *entry);
        });
        const RBELeaderboardEntry* current =
            user ? bands.GetCurrentLeaderboardEntry(user->Progress.rank, user->Progress.leaderboardSize) : nullptr;
        if (current) list->ScrollTo(std::max(static_cast<int>(current - bands.LeaderboardEntries.data()) - 1, 0));
    }

    Ref<TileList> list;

    RBEEventPtr mEvent;
    Panel panel = Panel::Milestone;
};

ScreenInfo MakeRewardsSample() {
    return ScreenInfo().Add("Event", MakeSampleEvent()).Add("PanelMode", Panel::Milestone);
}

}  // namespace

SCREEN("frontEnd_rbe_rewards", RBERewardsController, MakeRewardsSample);
SCREEN("frontEnd_tournament_rewards", RBERewardsController, MakeRewardsSample);
