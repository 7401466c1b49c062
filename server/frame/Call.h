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
///
/// What the request does to somebody else goes through `For`, so that his helpers and messages are his own:
///
///     StoredPlayer::Of(call.For(request.userId)).Grant("HealthPack", 1);
class Call {
public:
    Database& db;
    const ServerConfig& config;
    /// Empty for a request that needs no session.
    std::string playerId;
    Envelope reply;

    Call(Database& db, const ServerConfig& config, std::string playerId)
        : db(db), config(config), playerId(std::move(playerId)) {}
    Call(const Call&) = delete;

    /// The same request on behalf of another player: it shares the records and the transaction. For the one who asks,
    /// it is the call itself.
    Call& For(const std::string& otherId);
    /// False while the server acts for a player who has not asked.
    bool HasPlayerAsked() const { return &asking == this && !playerId.empty(); }

    /// Adds a message to the reply. Those of a handler stand before the one that it returns. A player who has not asked
    /// gets the message on his channel, once the request is through.
    void Send(const YKMessageResponse& message);
    template <MessageRecord Record>
    void Send(const Record& message) {
        Send(YKMessageResponse::Of(message));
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
        Document& document = asking.documents[{std::string(Record::stateKey), owner}];
        if (!document.record) {
            const WireValues::Document reading(Record::stateKey);
            const auto record = std::make_shared<Record>(Read<Record>(Load(Record::stateKey, owner, document.stored)));
            if (!reading.IsWhole()) SetAside(Record::stateKey, owner, document.stored);
            document.record = record;
            document.write = [record] { return ToWire(*record); };
            if (document.stored.empty()) document.stored = WriteJson(document.write());
        }
        return *static_cast<Record*>(document.record.get());
    }

    /// The one `Helper` of this player, made from `Call&` when it is first asked for. If it has a `Finish()`, that runs
    /// after the handler and before the message that the handler returned is added.
    template <class Helper>
    Helper& Use() {
        std::shared_ptr<void>& kept = helpers[typeid(Helper)];
        if (!kept) {
            const auto helper = std::make_shared<Helper>(*this);
            kept = helper;
            if constexpr (requires { helper->Finish(); }) asking.finishers.push_back([helper] { helper->Finish(); });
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

    Call(Call& asking, std::string playerId)
        : db(asking.db), config(asking.config), playerId(std::move(playerId)), asking(asking) {}

    /// Each value that cannot be read costs only itself.
    template <class Record>
    static Record Read(const JsonValue& json) {
        try {
            return FromWire<Record>(json);
        } catch (const std::exception&) {
            if (!json.is_object()) throw;
        }
        JsonObject readable;
        for (const auto& entry : json.get_object()) {
            WireValues::TryRead(WireSource::Reply, entry.key(), [&] {
                FromWire<Record>(JsonObject{{entry.key(), entry.value()}});
                readable.insert(entry);
            });
        }
        return FromWire<Record>(readable);
    }
    JsonValue Load(std::string_view kind, const std::string& owner, std::string& stored);
    /// Keeps a copy of a document that was not read whole, for whoever wants to mend it by hand.
    void SetAside(std::string_view kind, const std::string& owner, const std::string& stored);

    std::map<std::type_index, std::shared_ptr<void>> helpers;

    /// The call of the one who asks. It alone holds what follows.
    Call& asking = *this;
    std::map<std::string, std::unique_ptr<Call>> others;
    /// By kind and owner.
    std::map<std::pair<std::string, std::string>, Document> documents;
    std::vector<std::function<void()>> finishers;
};
