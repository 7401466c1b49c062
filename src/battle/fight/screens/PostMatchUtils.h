#pragma once

#include "battle/fight/MatchKind.h"
#include "engine/base/Event.h"
#include "ui/framework/screens/UIScreen.h"

class WrestlerItem;

/// What is known of the result of the latest fight, for its result screens.
struct FightResult {
    bool resultReceived = false;
    bool resultWin = false;
    int starCount = 0;
    /// The player's wrestler who stood in the ring at the end.
    std::shared_ptr<const WrestlerItem> lastInRing = {};
    /// What would have helped, after a defeat.
    std::string advice = {};
};

/// Leads from the end of a fight to the front end: it opens the result screen, and takes the player from there to where
/// he wants, or else where the match's kind says. A level has screens of its own and does not come through here.
namespace PostMatchUtils {

FightResult& Result();
/// Raised when a result has been recorded.
Event<>& OnMatchResultReceived();

/// Every fight begins with this, so that nothing of an earlier one is reported again.
void ResetEndMatchResult();
void StartPostMatch(bool win);
/// Returns the fight's victory or defeat screen, if one is on the stack.
Ref<UIScreen> GetScreen();

/// The server has answered, and the match's kind has recorded what it said. This tells the analytics and saves. Call it
/// once for each fight.
void MatchResultReceived(const GRBattleResult& result, int lootGemCount);
/// Counts the fight in the player's analytics properties, and how often in a row its quest was lost.
void HandleAnalytics(bool win);

/// During the first-time flow, this waits until the tutorial is through with the fight.
void Exit(ReturnLocation returnLocation = ReturnLocation::NotSet);
void LoadFrontEndSceneAfterFade();

}  // namespace PostMatchUtils

/// The base of a fight's victory and defeat screens. The back key leaves once the result is known, and a deep link
/// that arrives meanwhile asks the player whether to leave.
class PostMatchUIScreen : public UIScreen {
public:
    void ManagedUpdate() override;
    void Back() override;

private:
    bool mExitTriggeredByDeepLink = false;
};
