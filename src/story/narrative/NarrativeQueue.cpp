/*
 * Works off lists of scenes in the order in which Play received them. Play appends a run and
 * starts PlayAll unless it is active; that routine takes ids from the front run, opens each
 * scene's screen and waits for it to close. A run without ids left is removed and reported as
 * done, which also answers a request that had nothing to play.
 */
#include "story/narrative/NarrativeQueue.h"

#include "core/util/Strings.h"
#include "engine/base/Log.h"
#include "engine/routines/PlayersAnswer.h"
#include "story/narrative/tables/NarrativeData.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(NarrativeQueue);

namespace {

constexpr char pauseName[] = "general_blackout";

std::deque<std::string> FindNarratives(std::string_view eventIDs) {
    std::deque<std::string> found;
    for (const std::string& id : SplitTrimmed(eventIDs, ',')) {
        if (NarrativeDataManager::Instance().GetData(id, AllowNull)) found.push_back(id);
    }
    return found;
}

}  // namespace

void NarrativeQueue::Play(std::string_view eventIDs, Completion finished) {
    runs.push_back({FindNarratives(eventIDs), std::move(finished)});
    // A single routine serves all runs, so a call made during a scene only joins the queue.
    if (!player.IsActive()) player = StartRoutine(PlayAll());
}

Routine NarrativeQueue::PlayAll() {
    bool needsPause = false;
    while (!runs.empty()) {
        if (runs.front().narrativeIDs.empty()) {
            // Removing the run destroys its Completion, so a copy is taken first. The callback may
            // call Play again and then finds this run gone.
            const Completion finished = runs.front().finished;
            runs.pop_front();
            finished.Done();
            continue;
        }
        const std::string narrativeID = runs.front().narrativeIDs.front();
        // Taken off before the screen is checked, so that a scene without a screen is skipped
        // rather than tried forever.
        runs.front().narrativeIDs.pop_front();
        const std::string screenName = NarrativeDataManager::Instance().GetData(narrativeID)->Template;
        if (UITemplates::GetPath(screenName).empty()) {
            Log::Error("The scene {} is for a screen that does not exist: \"{}\"", narrativeID, screenName);
            continue;
        }

        Outcome outcome = Outcome::Done;
        // False only before the first scene that has a screen. Scenes A, B, C give A, pause, B,
        // pause, C, even if they come from different runs.
        if (std::exchange(needsPause, true)) {
            co_await Answer([](Completion closed) { Show(pauseName, {}, std::move(closed)); }, &outcome);
        }
        if (outcome == Outcome::Done) {
            co_await PlayersAnswer([&](Completion closed) { Show(screenName, narrativeID, std::move(closed)); },
                                   &outcome);
        }
        // The scene change that has dropped the screen also ends what was to follow it.
        if (outcome != Outcome::Done) runs.clear();
    }
}

void NarrativeQueue::Show(std::string_view shortName, std::string_view narrativeID, Completion closed) {
    ScreenInfo info = ScreenInfo().Add("NarrativeID", narrativeID);
    // The callback keeps its own copy of the Completion, as it runs when the screen is popped,
    // after this call has returned.
    UIManager::Instance()->QueuePush(shortName, info.AddPopRoutineCallback([closed] { closed.Done(); }));
}
