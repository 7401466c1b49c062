#pragma once

#include "net/protocol/Message.h"

class Call;

/// What a handler tells others than the one who asks:
///
///     Pushes::Tell(call, applicantId, AllianceJoined{faction.id});
///     Pushes::Post(call, Channels::OfFaction(faction.id), ToWire(entry));
///
/// It leaves when the request is through; a refused one tells nobody anything. A player whose connection is down gets
/// it when that is back. One who starts the game later does not, since he asks for everything then.
namespace Pushes {

/// For one of the people: whoever asks gets it with his reply, and the cast is told nothing.
void Tell(Call& call, const std::string& personId, const YKMessageResponse& message);
template <MessageRecord Record>
void Tell(Call& call, const std::string& personId, const Record& message) {
    Tell(call, personId, YKMessageResponse::Of(message));
}

/// `entry` is the object of a chat entry; everybody on the channel gets it.
void Post(Call& call, const std::string& channel, const JsonValue& entry);

}  // namespace Pushes
