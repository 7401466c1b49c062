// The names of the players. No two have names that read alike, and none has that of a cast member or of the game.

#include "core/text/PlayerText.h"
#include "core/text/ProfanityFilterData.h"
#include "core/util/QelRandom.h"
#include "net/protocol/MailRecords.h"
#include "net/protocol/PlayerNameRecords.h"
#include "server/frame/Handlers.h"
#include "server/players/People.h"
#include "server/profile/Holdings.h"

SCHEMA("CREATE TABLE IF NOT EXISTS player_names (name TEXT PRIMARY KEY, player TEXT NOT NULL UNIQUE)");

namespace {

bool IsNameTaken(Call& call, std::string_view name) {
    const auto isHis = [&](const CastMember& member) { return PlayerText::AreSameName(member.Name, name); };
    const auto isSame = [&](const Database::Row& row) { return PlayerText::AreSameName(row[0], name); };
    return PlayerText::AreSameName(gameAsSender, name) || Cast::Instance().Find(isHis) ||
           std::ranges::any_of(call.db.Run("SELECT name FROM player_names WHERE player <> ?", {call.playerId}), isSame);
}

/// Puts a number behind the name that makes it free, and cuts the name as far as that needs. Low numbers are tried
/// first. If they are taken, larger ones are drawn at random, so that the search for a popular name is short, too.
std::string SuggestName(Call& call, const std::string& name) {
    constexpr int mostTriedInOrder = 30;
    for (int number = 2;; ++number) {
        const bool isDrawn = number > mostTriedInOrder;
        const std::string ending = std::to_string(isDrawn ? QelRandom::GetValue(number, number * number) : number);
        const int longest = SetPlayerNameRequest::longestName - static_cast<int>(ending.size());
        std::string suggestion = PlayerText::MakeFit(name, longest) + ending;
        if (!IsNameTaken(call, suggestion)) return suggestion;
    }
}

SetPlayerNameRequest::Reply SetPlayerName(Call& call, const SetPlayerNameRequest& request) {
    if (ProfanityFilterDataManager::Instance().ContainsProfanity(request.name)) Refuse(ErrorCode::NameIsRude);
    if (!PlayerText::IsFitName(request.name, 1, SetPlayerNameRequest::longestName)) Refuse(ErrorCode::NameIsInvalid);
    if (IsNameTaken(call, request.name))
        Refuse(ErrorCode::NameTaken, SetPlayerNameRequest::Reply{SuggestName(call, request.name)});
    call.db.Run("REPLACE INTO player_names VALUES (?, ?)", {ToLower(request.name), call.playerId});
    call.State<PlayerStanding>().name = request.name;
    return {};
}
HANDLER(SetPlayerName);

}  // namespace
