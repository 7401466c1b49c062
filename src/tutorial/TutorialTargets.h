#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Ref.h"

class SceneObject;

/// The things that a lesson points at. Lists build only the cells in view and recycle them, so whoever follows a thing
/// calls `Get` in each frame: it searches the scene again only once a thing has gone.
class TutorialTargets {
public:
    using Things = std::vector<Ref<SceneObject>>;
    using Search = std::function<Things()>;

    explicit TutorialTargets(Search search) : search(std::move(search)) {}
    /// What the table names: a path as in docs/plays.md ("list/SS_comet"), or a keyword of `TutorialTargetKeywords`
    /// ("Mission:Fight_Win", "<ready_move>"). What follows a comma does not count. Each name must be found, or else
    /// there is nothing.
    explicit TutorialTargets(std::vector<std::string> names);

    /// Those that are switched on now.
    const Things& Get();

private:
    Search search;
    Things found;
};

using TutorialTargetsPtr = std::shared_ptr<TutorialTargets>;

/// What lessons can point at without a name, such as the first move that can be upgraded. Each feature adds its own
/// lines: `const TutorialTargetKeywords mine{{"Mission", FindMissionTile}};`
struct TutorialTargetKeywords {
    struct Line {
        std::string_view keyword;
        /// Gets what stands behind the keyword's colon.
        TutorialTargets::Things (*find)(std::string_view argument);
    };
    TutorialTargetKeywords(std::initializer_list<Line> lines);
};
