#pragma once

#include "server/events/EventProgress.h"

class Call;
class WrestlerItem;

/// What the asking player has scored in the running events, achievements and missions. Whatever a handler lets him do
/// counts with one line:
///
///     PlayerEvents::Of(call).Count("gacha", {event.ID}, pulls);
///
/// The name is the `CompletionCondition` of the point methods that ask for it. The reply then tells the new progress.
class PlayerEvents {
public:
    static PlayerEvents& Of(Call& call);
    explicit PlayerEvents(Call& call);

    /// `types` say what it was done with, such as an item or a fact: "difficulty:hard".
    void Count(std::string_view condition, const std::vector<std::string>& types = {}, int count = 1);
    /// For what is done to a wrestler. It is narrowed by his class and rarity.
    void CountWrestler(std::string_view condition, const WrestlerItem& wrestler, int count = 1);
    void Count(const PlayerAction& action);

    /// The frame calls this after the handler.
    void Finish();

private:
    /// Without a point yet, it is not stored.
    EventProgress GetProgress(const RunningEvent& running) const;

    Call& call;
    std::vector<RunningEvent> runningEvents;
    std::set<std::string> changedEvents;
};
