#pragma once

#include <string>
#include <string_view>
#include <vector>

class MapNodeTemplateData;

// Says which map a league shows at a difficulty. Where the league names a weighted list of templates, one is drawn
// when it is first asked for, and kept while the game runs.
namespace LeagueManager {

/// Gives null for an unknown league or difficulty, and where the league has no map.
const MapNodeTemplateData* GetLeagueMapTemplateData(std::string_view leagueId, int difficulty);
/// Gives an empty text where there is no template.
std::string GetLeagueMapTemplateID(std::string_view leagueId, int difficulty);

/// Draws from "Town;3|Beach;1" by weight. A text without "|" is an id already. An entry that cannot be read is
/// reported and left out, and a list without any weight gives an empty id.
std::string DrawTemplateID(std::string_view list);
/// All ids among which `DrawTemplateID` may choose.
std::vector<std::string> ListTemplateIDs(std::string_view list);

}  // namespace LeagueManager
