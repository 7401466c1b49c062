#pragma once

#include <map>
#include <vector>

#include "battle/fight/rules/combat/StatusLine.h"

class PlayerState;
struct Fight;

/// Tells the stage of status effects, so that those who change them need not.
class StatusWatcher {
public:
    explicit StatusWatcher(Fight& fight) : fight(fight) {}

    /// Tells of every combatant whose effects have changed since the last call.
    void TellChanges();
    /// The opponents are about to be replaced.
    void ForgetOpponents();

private:
    Fight& fight;
    std::map<const PlayerState*, std::vector<StatusLine>> told;
};
