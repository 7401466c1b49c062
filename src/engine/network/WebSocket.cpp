/*
 * Runs one WebSocket on a thread with its own `io_context`: it connects the wire, upgrades it by a
 * handshake, then keeps one chain of reads and one of writes going. The owner's thread posts
 * outgoing messages to that context, so the outbox needs no lock; the status and the inbox are
 * shared under a mutex. Failures and orderly closes alike pass through `End`, which closes the
 * wire, stops the context and records the reason.
 */
#include "engine/network/WebSocket.h"

#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/network/Url.h"
#include "engine/network/Wire.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = boost::beast::websocket;
using boost::system::error_code;

/// How Boost.Beast drops a stream.
void beast_close_socket(Wire& wire) {
    wire.Close();
}

/// How Boost.Beast ends a stream after the closing handshake.
template <class Handler>
void async_teardown(beast::role_type, Wire& wire, Handler&& handler) {
    wire.Close();
    // Posted and not called directly, because an asynchronous operation must not run its handler
    // before it has returned.
    asio::post(wire.get_executor(), beast::bind_front_handler(std::forward<Handler>(handler), error_code()));
}

/// The public operations are for the owner's thread; the private ones run on the connection's.
class WebSocket::Connection {
public:
    explicit Connection(Settings settings) : settings(std::move(settings)), thread([this] { Run(); }) {}
    // Makes `run` return, even if it has not begun yet, because a stopped context stays stopped.
    // The thread is joined after that.
    ~Connection() { context.stop(); }

    Status GetStatus() const {
        const std::lock_guard lock(mutex);
        return status;
    }

    std::optional<Message> Receive() {
        const std::lock_guard lock(mutex);
        if (inbox.empty()) return std::nullopt;
        Message message = std::move(inbox.front());
        inbox.pop_front();
        inboxBytes -= GetWeight(message);
        return message;
    }

    /// No message stands for the goodbye.
    void Enqueue(std::optional<Message> message) {
        asio::post(context, [this, message = std::move(message)]() mutable {
            outbox.push_back(std::move(message));
            // A message stays in the outbox while it is written, so a size of 1 means that no
            // write is under way. Before the connection is open, messages only queue up.
            if (outbox.size() == 1 && GetStatus().state == State::Open) WriteNext();
        });
    }

private:
    void Run() {
        try {
            Connect();
            context.run();
            // Reached whenever the context stops. If `End` stopped it, the status is closed
            // already and this reason is dropped.
            End(NetworkFailure::Broken, "The connection was dropped");
        } catch (const std::exception& exception) {
            End(NetworkFailure::Broken, exception.what());
        }
    }

    void Connect() {
        const std::optional<Url> url = Url::Parse(settings.url);
        if (!url || (url->scheme != "ws" && url->scheme != "wss") || !AreWellFormed(settings.headers)) {
            return End(NetworkFailure::BadRequest, "Malformed address or header");
        }
        // One limit covers connecting and the handshake together; it is cancelled once the
        // connection is open.
        deadline.expires_after(settings.timeout);
        deadline.async_wait([this](error_code cancelled) {
            if (!cancelled) End(NetworkFailure::TimedOut, "The server did not answer in time");
        });

        const bool secure = url->scheme == "wss";
        // The wire gets an IPv6 address without brackets: "[::1]" becomes "::1". The authority for
        // the handshake keeps them.
        const std::string host = url->host.starts_with('[') ? url->host.substr(1, url->host.size() - 2) : url->host;
        const std::string usualPort = secure ? "443" : "80";
        if (secure) stream.next_layer().UseTls(host, settings.trustedCertificates);
        stream.next_layer().Connect(host, url->port.empty() ? usualPort : url->port,
                                    [this, url](NetworkFailure failure, std::string error) {
                                        if (failure != NetworkFailure::None) return End(failure, error);
                                        Upgrade(*url);
                                    });
    }

    void Upgrade(const Url& url) {
        stream.set_option(websocket::stream_base::timeout{settings.timeout, settings.timeout, true});
        stream.set_option(websocket::stream_base::decorator([this](websocket::request_type& request) {
            for (const auto& [name, value] : settings.headers) request.set(name, value);
        }));
        const std::string authority = url.port.empty() ? url.host : url.host + ":" + url.port;
        // Bounds a single message while it is still arriving; `Deliver` bounds the sum of those
        // not yet taken.
        stream.read_message_max(settings.mostInboxBytes);
        stream.async_handshake(handshakeAnswer, authority, url.target, [this](error_code error) {
            // A response object that was never filled reads as status 200, so its header fields
            // show whether an answer came. A refusal such as 403 is recorded too.
            if (handshakeAnswer.begin() != handshakeAnswer.end()) handshakeStatus = int(handshakeAnswer.result_int());
            if (error) return End(error);
            deadline.cancel();
            SetStatus({.state = State::Open, .handshakeStatus = handshakeStatus});
            ReadNext();
            // Starts on what was queued while connecting.
            WriteNext();
        });
    }

    void ReadNext() {
        stream.async_read(incoming, [this](error_code error, size_t count) {
            if (error) return End(error);
            if (!Deliver({beast::buffers_to_string(incoming.data()), stream.got_binary()})) {
                return End(NetworkFailure::Broken, "The server sends more than is taken");
            }
            // Without this, the next message would be appended to this one.
            incoming.consume(count);
            ReadNext();
        });
    }

    void WriteNext() {
        if (outbox.empty()) return;
        // The write uses the bytes in place, so the message is removed only when it is done. New
        // messages at the back of a deque do not move it.
        const std::optional<Message>& message = outbox.front();
        // The goodbye waits its turn, so all messages queued before it are written first.
        if (!message)
            return stream.async_close(websocket::close_code::normal, [this](error_code error) { End(error); });

        stream.binary(message->binary);
        stream.async_write(asio::buffer(message->bytes), [this](error_code error, size_t) {
            if (error) return End(error);
            outbox.pop_front();
            WriteNext();
        });
    }

    void End(error_code error) {
        // The operation that ended the connection cancels the others, and tells the reason itself.
        if (error == asio::error::operation_aborted) return;
        // No error means that our own closing handshake succeeded, `closed` that the server
        // closed; both are orderly.
        if (!error || error == websocket::error::closed) return End(NetworkFailure::None, "");
        End(error == beast::error::timeout ? NetworkFailure::TimedOut : NetworkFailure::Broken, error.message());
    }

    void End(NetworkFailure failure, std::string error) {
        stream.next_layer().Close();
        context.stop();
        const websocket::close_reason& reason = stream.reason();
        SetStatus({State::Closed,
                   failure,
                   std::move(error),
                   handshakeStatus,
                   reason.code,
                   {reason.reason.begin(), reason.reason.end()}});
    }

    void SetStatus(Status value) {
        const std::lock_guard lock(mutex);
        // Closed is final: the first reason stays, whatever later handlers report.
        if (status.state != State::Closed) status = std::move(value);
    }

    // Counts the object as well as its bytes, so that a flood of empty messages fills the inbox
    // too.
    static size_t GetWeight(const Message& message) { return sizeof(Message) + message.bytes.size(); }

    /// False when the inbox is full.
    bool Deliver(Message message) {
        const std::lock_guard lock(mutex);
        if (inboxBytes + GetWeight(message) > settings.mostInboxBytes) return false;
        inboxBytes += GetWeight(message);
        inbox.push_back(std::move(message));
        return true;
    }

    const Settings settings;
    asio::io_context context;
    websocket::stream<Wire, false> stream{context};
    asio::steady_timer deadline{context};
    websocket::response_type handshakeAnswer;
    int handshakeStatus = 0;
    beast::flat_buffer incoming;
    std::deque<std::optional<Message>> outbox;

    mutable std::mutex mutex;
    Status status;
    std::deque<Message> inbox;
    size_t inboxBytes = 0;

    // Declared last, so that it starts when all other members exist and is joined before they are
    // destroyed.
    std::jthread thread;
};

WebSocket::WebSocket(Settings settings) : connection(std::make_unique<Connection>(std::move(settings))) {}

WebSocket::~WebSocket() = default;

WebSocket::Status WebSocket::GetStatus() const {
    return connection->GetStatus();
}

bool WebSocket::Send(Message message) {
    if (closing || GetStatus().state == State::Closed) return false;
    connection->Enqueue(std::move(message));
    // This means queued, not sent: the connection may still end before the message's turn.
    return true;
}

std::optional<WebSocket::Message> WebSocket::Receive() {
    return connection->Receive();
}

void WebSocket::Close() {
    // Calling this again does nothing, so only one goodbye is queued.
    if (!std::exchange(closing, true)) connection->Enqueue(std::nullopt);
}
