#pragma once

#include <functional>

#include "engine/base/EnumNames.h"

/// The layouts of the feud's popup.
enum class FeudModal {
    Rules,
    /// Asks before the player leaves his team, or joins it.
    QuitConfirm,
    JoinConfirm,
    /// Joining costs more passes than he has.
    BuyConfirm,
    /// Counts down to the begin or the end of the feud.
    NewFeudConfirm,
    /// His line-ups are in, and the feud has yet to begin.
    ReadyConfirm,
    /// The team has too few members to look for an opponent, or has found none.
    MoreMembersConfirm,
    NoOpponentConfirm,
    /// How a brawl has ended.
    MatchSummary
};
ENUM_NAMES(FeudModal, Rules, QuitConfirm, JoinConfirm, BuyConfirm, NewFeudConfirm, ReadyConfirm, MoreMembersConfirm,
           NoOpponentConfirm, MatchSummary);

/// What a layout says beside its text.
struct FeudModalFacts {
    /// Members in the team, and how many it can have.
    int numMembers = 0;
    int numMembersMax = 0;
    /// The passes that are missing.
    int tokenCost = 0;
    bool isMatchVictory = false;
    /// Runs after a tap on the layout's button. Without it, the button only closes the popup.
    std::function<void()> confirmCall = {};
};

void OpenFeudModal(FeudModal mode, FeudModalFacts facts = {});
