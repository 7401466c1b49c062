#pragma once

#include "core/json/Json.h"
#include "social/chat/protocol/ChatEntryInfo.h"

class Call;
class CastMember;
class QuestData;
struct AllianceUserData;
struct StoredFaction;

/// What the server writes into the chat of a faction.
namespace FactionChat {

/// `author` says or does it.
void Post(Call& call, const StoredFaction& faction, ChatEntryInfo::EType type, std::string text,
          const AllianceUserData& author, JsonObject details = {});
/// Says what has happened to `member`. `notice` ends the key of its text, such as "JOINED", and `details` holds what
/// that names beside the member and the faction.
void PostNotice(Call& call, const StoredFaction& faction, std::string_view notice, const AllianceUserData& member,
                JsonObject details = {}, ChatEntryInfo::EType type = ChatEntryInfo::EType::Management);
/// Tells the others how many superstars a member has by now.
void PostRosterSize(Call& call, const StoredFaction& faction, const AllianceUserData& member);
/// Tells them that a member has beaten a boss for the first time, or has won the last match of a fight card.
void PostBossWin(Call& call, const StoredFaction& faction, const QuestData& quest, const AllianceUserData& member);
/// A cast member says one of his lines for an occasion: "!!CAST_WELCOME_KIND_1". Each temper has its own.
void SayLine(Call& call, const StoredFaction& faction, const CastMember& speaker, std::string_view occasion,
             int lineCount = 1);

}  // namespace FactionChat
