#pragma once

#include <memory>
#include <optional>

#include "battle/rules/fight/FightStage.h"
#include "core/Singleton.h"
#include "engine/base/Callback.h"
#include "engine/base/Event.h"

class FightDirector;

/// The stage of a fight, and the root of the template battle/fight-stage.
class FightShow : public Singleton<FightShow>, public FightStage {
public:
    struct Options {
        /// A quest's `BattleBG`, and its league's `Arena` picture.
        std::string arena = {};
        std::string screenPicture = {};
        bool playsEntrance = true;
        /// Called once the first wrestlers are loaded, to uncover the scene. The show goes on at its answer.
        Callback<Completion> uncover = {};
    };

    /// By the pause plate or the back key, from the entrance's end until the fight is decided.
    Event<> pauseTapped;
    /// The plate below a side's partners was tapped in the player's turn.
    Event<PlayerType> teamTapped;
    /// The director waits for `Revive` or `DeclineRevival`.
    Event<> revivalOffered;
    /// The last record has come, and its show begins. The director's `IsOver` tells when that has ended.
    Event<const EndRecord&> decided;

    /// Shows the board and starts the director on this stage. Its owner calls `Update` every frame.
    void Begin(std::shared_ptr<FightDirector> fight, Options options);
};
