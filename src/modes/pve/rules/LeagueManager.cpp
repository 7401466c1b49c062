#include "modes/pve/rules/LeagueManager.h"

#include <map>

#include "core/util/QelRandom.h"
#include "engine/base/Log.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/MapNodeTemplateData.h"

const MapNodeTemplateData* LeagueManager::GetLeagueMapTemplateData(std::string_view leagueId, int difficulty) {
    const LeagueData* league = LeagueDataManager::Instance().GetData(leagueId, AllowNull);
    if (!league || difficulty < 0 || difficulty >= LeagueDifficulties::count) return nullptr;

    // The list is part of the key, so a reload that changes it brings a new draw.
    static std::map<std::tuple<std::string, int, std::string>, std::string> drawn;
    const std::string& list = league->MapNodeTemplateIDs[difficulty];
    const auto [choice, isNew] = drawn.try_emplace({league->ID, difficulty, list});
    if (isNew) choice->second = DrawTemplateID(list);
    return MapNodeTemplateDataManager::Instance().GetData(choice->second, AllowNull);
}

std::string LeagueManager::GetLeagueMapTemplateID(std::string_view leagueId, int difficulty) {
    const MapNodeTemplateData* map = GetLeagueMapTemplateData(leagueId, difficulty);
    return map ? map->ID : "";
}

std::string LeagueManager::DrawTemplateID(std::string_view list) {
    if (list.find('|') == std::string_view::npos) return std::string(list);
    std::string chosen;
    int total = 0;
    for (const std::string& entry : Split(list, '|')) {
        const std::vector<std::string> parts = SplitTrimmed(entry, ';');
        const std::optional<int> weight = parts.size() == 2 ? QZUtils::TryParseInvariant<int>(parts[1]) : std::nullopt;
        if (!weight) Log::Error("The map template \"{}\" in \"{}\" has no weight", entry, list);
        if (weight.value_or(0) < 1) continue;
        // Each entry replaces the choice so far with its fraction of the weights so far.
        total += *weight;
        if (QelRandom::GetRandomIndex(total) < *weight) chosen = parts[0];
    }
    return chosen;
}

std::vector<std::string> LeagueManager::ListTemplateIDs(std::string_view list) {
    std::vector<std::string> ids = SplitTrimmed(list, '|');
    for (std::string& id : ids) id = SplitTrimmed(id, ';')[0];
    return ids;
}
