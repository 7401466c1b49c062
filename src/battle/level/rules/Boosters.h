#pragma once

#include <functional>
#include <map>
#include <optional>

#include "battle/board/rules/core/CellSet.h"
#include "battle/level/rules/Booster.h"
#include "engine/base/Completion.h"
#include "engine/base/Event.h"

class LevelRun;

/// The boosters that the player uses during a level, one at a time: choose it, choose its target if it has one, pay,
/// and let it act. None of this costs a move, and nothing changes before the payment is done.
class Boosters {
public:
    /// Spends one. A payment that fails or is dropped gives the player the turn back.
    using Payment = std::function<void(const Booster&, Completion paid)>;

    /// The boosters that were paid for and used, by `Booster::id`.
    std::map<std::string, int> powerupUseTally;

    /// Raised when a booster starts to act: with its target or `noCell`, and the seconds until the board changes.
    Event<const Booster&, CellIndex, float> used;
    /// Raised for each booster that was chosen before the level, when it acts.
    Event<const Booster&> usedBeforeGame;

    Boosters(LevelRun& run, Payment payment) : run(run), payment(std::move(payment)) {}

    /// Leads to `ChoosingTarget`, or straight to the payment. False when it is not the player's turn, or the booster
    /// names no operation.
    bool UsePowerup(Booster booster);
    /// The booster that is being aimed or paid for; null when there is none.
    const Booster* GetCurrent() const { return current ? &*current : nullptr; }
    /// What the current booster would reach from that cell; empty when it cannot be aimed there.
    CellSet GetReach(CellIndex cell) const;
    /// In `ChoosingTarget`. A cell without reach is ignored, and `noCell` cancels.
    void ChooseTarget(CellIndex cell);

private:
    void Pay(CellIndex target);
    void OnPaid(Outcome outcome, CellIndex target);
    void Cancel();

    LevelRun& run;
    Payment payment;
    /// It owns the wait for the payment.
    Object listener;
    std::optional<Booster> current;
};
