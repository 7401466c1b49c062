#pragma once

#include <optional>
#include <string>

#include "core/json/Json.h"
#include "engine/base/Event.h"
#include "frontend/links/rules/ReturnLocation.h"
#include "ui/framework/screens/UIScreen.h"

class WrestlerItem;

/// What is known of the result of the latest fight. The server's replies fill it, and the result screens read it.
struct FightResult {
    bool resultReceived = false;
    bool resultWin = false;
    int starCount = 0;
    /// The player's wrestler who stood in the ring at the end.
    std::shared_ptr<const WrestlerItem> lastInRing = {};
    /// What would have helped, after a defeat.
    std::string advice = {};
    /// What a PVP match has won or lost.
    int fameChange = 0;
    // Only a fight of a faction feud has these.
    std::optional<int> matchWarScore = {};
    JsonObject scoreBreakdown = {};
    int factionFeudPlayerHPDelta = 0;
};

/// Leads from the end of a fight to the front end: it opens the result screen, records the result, and chooses where
/// the player returns to. A level has screens of its own and does not come through here.
namespace PostMatchUtils {

/// What only the fight itself knows.
struct FightSummary {
    int starCount = 0;
    int lootGemCount = 0;
    /// The rank experience of a PVP match.
    int xp = 0;
    /// The health with which the player's first wrestler has ended the fight.
    int firstHP = 0;
};

struct Titles {
    std::string title;
    std::string subtitle;

    bool operator==(const Titles&) const = default;
};

FightResult& Result();
/// Raised when a result has been recorded.
Event<>& OnMatchResultReceived();

/// Every fight begins with this, so that nothing of an earlier one is reported again.
void ResetEndMatchResult();
void StartPostMatch(bool win);
/// Returns the fight's victory or defeat screen, if one is on the stack.
Ref<UIScreen> GetScreen();
Titles GetTitles();

/// Records `Result()`: achievements, unlocks, rewards, analytics and the save. Call it once for each fight.
void MatchResultReceived(const FightSummary& summary);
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
