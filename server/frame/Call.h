#pragma once

#include <typeindex>

#include "net/protocol/Envelope.h"
#include "server/frame/Database.h"

struct ServerConfig;

/// What a handler throws to refuse its request. All that it changed and sent before is undone.
struct Refusal {
    int errorCode;
    /// What the refused message still says, as an array.
    JsonValue payload = JsonArray();
};

[[noreturn]] inline void Refuse(int errorCode) {
    throw Refusal{errorCode};
}

template <MessageRecord Record>
[[noreturn]] void Refuse(int errorCode, const Record& message) {
    throw Refusal{errorCode, YKMessageResponse::Of(message).payload};
}

/// One request while its handler runs, inside one transaction: who asks, the state, and the reply so far. The time is
/// `QZUtils::ServerTimeUtc`, the dice are `QelRandom`, and the tables are loaded.
class Call {
public:
    Database& db;
    const ServerConfig& config;
    /// Empty for a request that needs no session.
    std::string playerId;
    Envelope reply;

    Call(Database& db, const ServerConfig& config, std::string playerId)
        : db(db), config(config), playerId(std::move(playerId)) {}

    /// Adds a message to the reply. Those of a handler stand before the one that it returns.
    template <MessageRecord Record>
    void Send(const Record& message) {
        reply.messages.push_back(YKMessageResponse::Of(message));
    }

    /// The player's record of this kind, to read and change; it is saved with the transaction. `Record` has a
    /// `Describe` like a payload record, and a `static constexpr std::string_view stateKey`. At first it is `Record{}`.
    template <class Record>
    Record& State() {
        return State<Record>(playerId);
    }
    /// The same for another owner: another player, a faction, or "" for the world.
    template <class Record>
    Record& State(const std::string& owner) {
        Document& document = documents[{std::string(Record::stateKey), owner}];
        if (!document.record) {
            const auto record = std::make_shared<Record>(
                FromWire<Record>(Load(Record::stateKey, owner, document.stored), WireSource::Storage));
            document.record = record;
            document.write = [record] { return ToWire(*record); };
            if (document.stored.empty()) document.stored = WriteJson(document.write());
        }
        return *static_cast<Record*>(document.record.get());
    }

    /// The one `Helper` of this call, made from `Call&` when it is first asked for. If it has a `Finish()`, that runs
    /// after the handler and before the message that the handler returned is added.
    template <class Helper>
    Helper& Use() {
        std::shared_ptr<void>& kept = helpers[typeid(Helper)];
        if (!kept) {
            const auto helper = std::make_shared<Helper>(*this);
            kept = helper;
            if constexpr (requires { helper->Finish(); }) finishers.push_back([helper] { helper->Finish(); });
        }
        return *static_cast<Helper*>(kept.get());
    }

    /// For the frame: finishes the helpers, the last one made first, and writes the records that changed.
    void Finish();

private:
    struct Document {
        /// A record that still reads like this is not written.
        std::string stored;
        std::shared_ptr<void> record;
        std::function<JsonValue()> write;
    };

    JsonValue Load(std::string_view kind, const std::string& owner, std::string& stored);

    /// By kind and owner.
    std::map<std::pair<std::string, std::string>, Document> documents;
    std::map<std::type_index, std::shared_ptr<void>> helpers;
    std::vector<std::function<void()>> finishers;
};
