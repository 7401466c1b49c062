#pragma once

#include "battle/screens/LevelRewards.h"
#include "ui/framework/screens/UIScreen.h"

class PostMatchSimpleVictoryController : public UIScreen {
public:
    static constexpr std::string_view name = "battle_postmatch_simple_victory";

    /// Hands over the rewards of the server's reply. It may be called before the screen has opened.
    static void SetRewardInfo(LevelRewards rewards);
    /// The server has not answered. The screen says that the prizes will follow, and lets the player go on.
    static void ShowPending();
};
