#pragma once

#include "engine/base/Completion.h"
#include "engine/base/Ref.h"
#include "modes/events/rules/RBEUser.h"

class SceneObject;

// The ways to the screens of the live events.
namespace EventScreens {

enum class Mode { RBE, Tournament };
enum class Panel { Milestone, Leaderboard };
/// The lists of the missions' screen, in the order of its tabs. The last is there while the server has odd jobs.
enum class MissionTab { Missions, Achievements, Jobs };

inline constexpr std::string_view listName = "frontEnd_rbe_event_list";

/// The small popup of one event, which also comes by itself.
std::string_view GetSimpleName(const RBEEventData& event);
void OpenSimple(const RBEEventPtr& event);
void OpenDetails(Mode mode, const std::vector<RBEEventPtr>& events);
/// Lists all rewards of the player's segment.
void OpenRewards(Mode mode, const RBEEventPtr& event, Panel panel);
void OpenMissions(MissionTab tab);
/// Asks a player without a name for one first, as whoever joins a faction is seen by others.
void OpenFactionSearch();
/// Closes what lies above an event's details, and returns false if nothing does.
bool ReturnToDetails();

/// Tells that the event is over, and that the rewards that wait come by mail.
void TellEnd(const RBEEventData& event);
/// The rewards that the next request brings fly from here to the counters of the top bar.
void LetRewardsFlyFrom(Ref<SceneObject> source);
/// Claims the event's next milestone and shows its rewards, which start at `source`. `claimed` fails if the server has
/// refused it.
void Claim(const RBEUserPtr& user, Ref<SceneObject> source, Completion claimed);

}  // namespace EventScreens
