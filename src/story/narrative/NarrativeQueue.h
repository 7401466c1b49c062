#pragma once

#include <deque>

#include "core/QelSingleton.h"
#include "engine/routines/Routine.h"

/// Plays scenes of the story, each on a screen of its own, with a dark pause between two of them.
class NarrativeQueue : public QelSingleton<NarrativeQueue> {
public:
    /// Plays the scenes among these ids, which stand between commas, after those that wait. Others are passed over.
    /// `finished` is told once: done when the last of them has closed, watched or skipped, or when there is nothing to
    /// play; and dropped when the game leaves for another place before that.
    void Play(std::string_view eventIDs, Completion finished = {});

private:
    /// One list of scenes that a caller has asked for.
    struct Run {
        std::deque<std::string> narrativeIDs;
        Completion finished;
    };

    Routine PlayAll();
    static void Show(std::string_view shortName, std::string_view narrativeID, Completion closed);

    std::deque<Run> runs;
    RoutineHandle player;
};
