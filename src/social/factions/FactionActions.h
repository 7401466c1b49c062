#pragma once

#include "net/transport/QZServerOp.h"
#include "social/factions/rules/AllianceData.h"

// What the player can do with factions and their members. Each asks him first where that is due, and sends its request.
// `done` is done once the server has agreed, and is dropped if the player changes his mind. A refusal has been told by
// then, and the screens change by themselves (`AllianceManager::changed`).
namespace FactionActions {

/// Builds a request that changes the player's faction, or which factions may let him in. When it has succeeded, the
/// game asks how he stands now, because not every server tells that unasked.
template <class Request>
OpOf<Request> MakeChange(const Request& request, Completion answered = {});

// With a member or an applicant of the player's faction

/// A step that would make the member the leader hands him the faction instead.
void PromoteUser(const AllianceUserData& member, Completion done = {});
void DemoteUser(const AllianceUserData& member, Completion done = {});
void TransferLeadership(const AllianceUserData& member, Completion done = {});
void KickUser(const AllianceUserData& member, Completion done = {});
void AcceptJoinRequest(const std::string& userId, Completion done = {});
void RejectJoinRequest(const std::string& userId, Completion done = {});

// For a player in no faction

/// Joins an open faction, or writes a few words to one that wants to be asked. Nothing happens for a closed one.
void JoinAlliance(const AllianceData& faction, Completion done = {});

// In the player's own faction

void QuitAlliance(Completion done = {});
void EditMessageOfTheDay();
void EditRecruitingMessage();
/// Writes a letter to all other members.
void WriteMassMessage(const std::string& subject = {}, const std::string& body = {});

// Help

/// Asks the faction to heal a superstar, or for hearts if he is well or `isForHearts` is set. `wrestlerId` is that of
/// his form. It fails while the player has as many open requests as he can have.
void SendHealRequest(const std::string& wrestlerId, Completion done = {}, bool isForHearts = false);
/// Gives a heart to a member who has asked for that superstar's sake.
void AcceptHealRequest(const std::string& userId, const std::string& wrestlerId, Completion done = {});

// Parts of `MakeChange`

/// Adds the id of the player's faction to a request that names no other one.
void NameOwnFaction(QZServerOp& op);
/// Asks how the player stands with factions before it hands on that it is done.
Completion RefreshBefore(Completion answered);

}  // namespace FactionActions

template <class Request>
OpOf<Request> FactionActions::MakeChange(const Request& request, Completion answered) {
    const auto op = MakeOp(request, RefreshBefore(std::move(answered)));
    if constexpr (!requires { request.factionId; }) NameOwnFaction(*op);
    return op;
}
