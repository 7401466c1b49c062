#pragma once

#include <string>

#include "ui/framework/menus/MenuType.h"
#include "ui/framework/scenes/rules/ReturnLocation.h"

/// A place of the front end, and what is opened there.
struct Destination {
    ReturnLocation location = ReturnLocation::NotSet;
    /// The menu to go back to, if the location is `BackFromMap`.
    MenuType menu = MenuType::None;
    /// That of the league, loot event, live event, offer, package, superstar, faction or leaderboard reward.
    std::string id = {};
    std::string questId = {};
    int difficulty = 0;
    bool opensPrepScreen = false;
    int famePoints = -1;
    /// The reward's tier on the fight card, and its quest.
    int tier = -1;
    int questIndex = -1;
};

/// The player's way back into the front end. Whoever begins or ends a battle says where it leads, and the home screen
/// leads him there. See docs/home.md.
namespace Homecoming {

/// The newest call counts, in whichever scene it is made.
void Set(Destination to);
const Destination& Get();
/// Hands the destination over and forgets it. A jump does so when it starts, and the campaign map and the home screen
/// when the player has arrived there.
Destination Take();
/// Returns whether there is no destination left. This is also so if nobody has named one.
bool IsOver();

}  // namespace Homecoming
