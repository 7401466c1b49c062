#pragma once

#include "engine/base/Event.h"
#include "net/features/GameFeature.h"
#include "net/protocol/LevelRecords.h"
#include "net/transport/QZServerOp.h"

/// Gets the report of a level's end to the server, whatever happens to either side. The report lies on the disk until
/// the server has answered it, and is sent again by itself, before the next level and at the next launch. There is at
/// most one, because no level starts before it is answered.
class LevelReporter : public GameFeature {
public:
    /// Raised when the server has taken a report.
    Event<const LevelEndedMessage&> answered;
    /// Raised with the error code when the server has refused a report, which is then given up.
    Event<int> refused;

    /// The session has one from the loading of the feature gates on.
    static Ref<LevelReporter> Instance();

    std::string_view GetFeatureId() const override { return "levels"; }
    /// They deliver a report of an earlier run, and then take over the server's level.
    std::vector<LoadStep> GetServerLoadSteps() override;

    /// Stores the report in place of an earlier one without sending it.
    static void Keep(const EndLevelRequest& report);
    static bool HasReport();
    static void Forget();
    /// Sends the stored report now. `done` fails if no answer comes, and the report is then tried again later.
    void Deliver(Completion done = {});
    static void FetchLevel(Completion done = {});

private:
    Routine Send(EndLevelRequest report);
    Routine RetryLater();
    Routine TellWhenSent(Completion done);

    /// Sent again as it was, the request brings the server's first answer again, with all that the player has won.
    OpOf<EndLevelRequest> unanswered;
    RoutineHandle sending;
    RoutineHandle retrying;
    int failures = 0;
};
