#pragma once

#include <deque>

#include "battle/fight/rules/FightStage.h"

/// What has been decided and waits to be shown. It hands the stage one record after the other. Without a stage it
/// keeps nothing and is always idle.
class FightCues {
public:
    void SetStage(FightStage* newStage) { stage = newStage; }
    /// A record that is costly to make need not be made without one.
    bool HasStage() const { return stage != nullptr; }

    /// `Tell(&FightStage::ShowBlow, blow)`. It never calls the stage itself, so the rules may tell at any moment.
    template <class Record>
    void Tell(void (FightStage::*show)(const Record&, Completion), std::type_identity_t<Record> record) {
        if (!stage) return;
        waiting.push_back([show, record = std::move(record)](FightStage& on, Completion done) {
            (on.*show)(record, std::move(done));
        });
    }

    /// Shows records until the stage takes its time over one. Tells whether it has got any further.
    bool Show();
    /// All has been shown and answered.
    bool IsIdle() const { return waiting.empty(); }
    /// Forgets what has not been shown, and stops waiting for what is being shown.
    void Clear();

private:
    using Cue = std::function<void(FightStage&, Completion)>;

    FightStage* stage = nullptr;
    /// While the first is being shown, `isAnswered` is not null.
    std::deque<Cue> waiting;
    std::shared_ptr<bool> isAnswered;
    /// They were cut off, but the stage may still be reading their records.
    std::deque<Cue> abandoned;
};
