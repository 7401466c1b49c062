#pragma once

#include "net/api/YKMultiplayer.h"

class GameFeature;

/// Base of the part of a game feature that talks to the server. The paths of the feature's requests and the types of
/// its messages begin with the feature's id and a "/". It hears messages for as long as it lives.
class GameFeatureServerController : public Object {
public:
    ~GameFeatureServerController() override { Retire(); }

    /// Whether the last message of this type was a refusal.
    static bool CheckMessageResponseError(MessageType type);

protected:
    explicit GameFeatureServerController(const GameFeature& feature);

    /// `apply` hears the messages of its record's type that were not refused. Of two handlers, the first one holds.
    template <class Controller, MessageRecord Record>
    void AddMessageHandler(void (Controller::*apply)(const Record&)) {
        Listen(Record::type, [this, apply](const YKMessageResponse& message) {
            (static_cast<Controller*>(this)->*apply)(message.Read<Record>());
        });
    }

    /// Sends the request. With `blocks`, input is locked until its reply is in and `shouldUnblock`, if given, agrees.
    void RequestFromServer(const ServerOp& op, bool blocks, OnShouldUnblockUI shouldUnblock = {}) const;

private:
    void Listen(MessageType type, MessageHandlers::Handler apply);
    void RequireOwnName(std::string_view name) const;

    std::string prefix;
    std::vector<std::string> handledTypes;
};
