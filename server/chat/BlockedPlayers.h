#pragma once

#include <set>
#include <string>

#include "core/json/Json.h"

class Call;
class Database;

/// Whom the players do not want to hear. Each player's list is part of his save.
namespace BlockedPlayers {

/// Takes over the list of the player's new save.
void Update(Call& call, const JsonValue& save);

/// Those who have blocked this player.
std::set<std::string> FindBlockers(Database& db, const std::string& playerId);
/// Those who do not get this message, because they have blocked its author. Notices are for everybody, also those that
/// name somebody blocked.
std::set<std::string> FindDeaf(Database& db, const std::string& payload);

}  // namespace BlockedPlayers
