/*
 * Serves HTTP/1.1 on the loopback address, in the thread that calls `Run`. The listener turns each
 * accepted socket into a `Connection`, which goes from `AwaitRequest` through `Parse`, `Read`,
 * `Answer` and `Write` and back, until an error, a time limit or a closing reply ends it. The
 * handler runs inside that same thread, so a slow one holds up the other clients and the ticks.
 * The port is bound by the constructor, so `GetPort` works before `Run`.
 */
#include "server/http/HttpServer.h"

#include <boost/algorithm/string/case_conv.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/http/fields.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/string_body.hpp>
#include <list>

#include "server/http/AcceptSocket.h"

namespace asio = boost::asio;
namespace http = boost::beast::http;
using boost::asio::ip::tcp;
using boost::system::error_code;

namespace {

using TimePoint = asio::steady_timer::time_point;

/// A connection is closed when it is silent, or takes nothing, for this long.
constexpr std::chrono::minutes patience{5};
/// It is closed sooner when it does not finish a request's headers after it was opened, or after it has begun them.
constexpr std::chrono::seconds timeForHeaders{10};
/// One more closes the connection that has been silent longest, so nobody keeps the others out by holding many open.
constexpr size_t mostConnections = 200;
/// After an error, such as too many open files, the next connection is accepted this much later.
constexpr std::chrono::milliseconds pauseAfterError{100};

std::string Serialize(const OutgoingReply& reply, bool withBody) {
    std::string text = "HTTP/1.1 " + std::to_string(reply.status) + " ";
    text += http::obsolete_reason(http::int_to_status(static_cast<unsigned>(reply.status)));
    for (const auto& [name, value] : reply.headers) text += "\r\n" + name + ": " + value;
    text += "\r\ncontent-length: " + std::to_string(reply.body.size()) + "\r\n\r\n";
    // The length above is that of the whole body, also for HEAD and for a broken reply. With a
    // body of 100 bytes and `breakAfter` 40, the client is told 100, gets 40, and then loses the
    // connection.
    if (withBody) text.append(reply.body, 0, reply.breakAfter.value_or(reply.body.size()));
    return text;
}

/// One client's requests, answered in turn. It lives for as long as a read or a write of it is pending.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    /// What the connections of a server share.
    struct Server {
        HttpServer::Handler handler;
        HttpServer::BodyLimit getLargestBody;
        /// The one that has been silent longest is the first.
        std::list<Connection*> connections;
    };

    // The parameter `socket` has been moved from when the timer is made, hence `this->socket`. A
    // new connection joins the end of the list, as the one heard from last.
    Connection(tcp::socket socket, Server& server)
        : socket(std::move(socket)),
          timer(this->socket.get_executor()),
          server(server),
          place(server.connections.insert(server.connections.end(), this)) {}
    ~Connection() { server.connections.erase(place); }

    void AwaitRequest() {
        parser.emplace();
        // No limit yet, because the target that decides it is still unread; `LimitBody` sets it
        // after the headers.
        parser->body_limit(boost::none);
        Parse();
    }

    void Close() {
        error_code ignored;
        socket.close(ignored);
    }

private:
    // Feeds the parser from `unparsed` and drops what it took. A piece too short to parse stays
    // there until `Read` appends more. Bytes after a finished request also stay, and are parsed
    // first when the next one is awaited.
    void Parse() {
        while (!unparsed.empty() && !parser->is_done()) {
            const bool hadHeaders = parser->is_header_done();
            // Set once, at the first bytes of a later request, so that sending headers slowly does
            // not move the deadline.
            if (!hadHeaders && !headersDue) headersDue = asio::steady_timer::clock_type::now() + timeForHeaders;
            error_code error;
            unparsed.erase(0, parser->put(asio::buffer(unparsed), error));
            if (!error && !hadHeaders && parser->is_header_done()) LimitBody(error);
            if (error == http::error::need_more) break;
            if (error) return Write(Serialize({.status = error == http::error::body_limit ? 413 : 400}, true), false);
        }
        parser->is_done() ? Answer() : Read();
    }

    /// The parser stops after the headers, so the limit can depend on what is asked for.
    void LimitBody(error_code& error) {
        headersDue.reset();
        const size_t largest = server.getLargestBody(std::string(parser->get().target()));
        // An announced length is refused before the body is read: 5000 bytes against a limit of
        // 1000 give 413. A chunked body announces none and counts as 0 here, so the parser's own
        // limit has to stop it while it arrives.
        if (parser->content_length().value_or(0) > largest) error = http::error::body_limit;
        parser->body_limit(largest);
    }

    void Read() {
        LimitTime();
        socket.async_read_some(asio::buffer(chunk), [self = shared_from_this()](error_code error, size_t count) {
            if (error) return;
            self->unparsed.append(self->chunk.data(), count);
            self->Parse();
        });
    }

    void Answer() {
        auto& message = parser->get();
        IncomingRequest request{.method = message.method_string(), .target = message.target()};
        request.body = std::move(message.body());
        for (const auto& field : message) {
            request.headers[boost::to_lower_copy(std::string(field.name_string()))] = field.value();
        }
        const OutgoingReply reply = server.handler(request);
        // The socket now belongs to the WebSocket code. Nothing further is started here, so this
        // connection ends and leaves the list, and no longer counts towards `mostConnections`.
        if (reply.onSocket) return AcceptSocket(std::move(socket), request, reply.onSocket);
        const bool staysOpen = message.keep_alive() && !reply.breakAfter;
        std::string text = Serialize(reply, request.method != "HEAD");
        if (reply.delaySeconds == 0) return Write(std::move(text), staysOpen);
        // The same timer serves the delay and the time limit. Setting it cancels the pending
        // limit, whose callback then gets an error and closes nothing; `Write` starts a new limit.
        timer.expires_after(std::chrono::seconds(reply.delaySeconds));
        timer.async_wait([self = shared_from_this(), text, staysOpen](error_code) { self->Write(text, staysOpen); });
    }

    void Write(std::string text, bool staysOpen) {
        LimitTime();
        // The write refers to these bytes until it completes, so they are kept in a member.
        outgoing = std::move(text);
        asio::async_write(socket, asio::buffer(outgoing),
                          [self = shared_from_this(), staysOpen](error_code error, size_t) {
                              // If no new request is awaited, the last shared pointer goes with
                              // this callback, and the destructor closes the socket.
                              if (!error && staysOpen) self->AwaitRequest();
                          });
    }

    // Called before each read and write. The splice moves this connection to the end of the list
    // and keeps `place` valid, so the front is the longest silent. The earlier deadline wins: if
    // headers began at 0 s and more bytes come at 7 s, the limit stays at 10 s, not 307 s.
    void LimitTime() {
        server.connections.splice(server.connections.end(), server.connections, place);
        const TimePoint silentTooLong = asio::steady_timer::clock_type::now() + patience;
        timer.expires_at(std::min(silentTooLong, headersDue.value_or(silentTooLong)));
        // A weak pointer, so that a waiting timer does not keep a finished connection alive.
        timer.async_wait([weak = weak_from_this()](error_code error) {
            if (const auto self = weak.lock(); self && !error) self->Close();
        });
    }

    tcp::socket socket;
    asio::steady_timer timer;
    Server& server;
    std::list<Connection*>::iterator place;
    /// None while a connection that has served a request waits for the next one.
    std::optional<TimePoint> headersDue = asio::steady_timer::clock_type::now() + timeForHeaders;
    std::optional<http::request_parser<http::string_body>> parser;
    std::array<char, 16 << 10> chunk;
    std::string unparsed;
    std::string outgoing;
};

}  // namespace

class HttpServer::Listener {
public:
    // Declared before `context`, so it is destroyed after it. The end of the context destroys the
    // pending callbacks and their connections, which still erase themselves from this list.
    Connection::Server server;
    asio::io_context context{1};
    tcp::acceptor acceptor{context, tcp::v4()};
    asio::steady_timer pause{context};
    asio::steady_timer clock{context};

    void TickLater(std::function<void()> work) {
        clock.expires_after(std::chrono::seconds(1));
        clock.async_wait([this, work = std::move(work)](error_code) {
            work();
            // Started again only after the work, so runs never overlap, and they lie a second plus
            // the work's own time apart.
            TickLater(work);
        });
    }

    void Accept() {
        acceptor.async_accept([this](error_code error, tcp::socket socket) {
            if (error) return AcceptLater();
            // The error is passed only to keep this from throwing; without the option the
            // connection still works.
            socket.set_option(tcp::no_delay(true), error);
            // This closes just the socket. The entry leaves the list when the pending callbacks
            // have let go of the connection.
            if (server.connections.size() >= mostConnections) server.connections.front()->Close();
            std::make_shared<Connection>(std::move(socket), server)->AwaitRequest();
            Accept();
        });
    }

private:
    void AcceptLater() {
        pause.expires_after(pauseAfterError);
        pause.async_wait([this](error_code) { Accept(); });
    }
};

HttpServer::HttpServer(int preferredPort) : listener(std::make_unique<Listener>()) {
    tcp::acceptor& acceptor = listener->acceptor;
    acceptor.set_option(tcp::acceptor::reuse_address(true));
    error_code isTaken;
    acceptor.bind({asio::ip::address_v4::loopback(), static_cast<uint16_t>(preferredPort)}, isTaken);
    // Port 0 lets the system choose a free one. If this fails too, it throws.
    if (isTaken) acceptor.bind({asio::ip::address_v4::loopback(), 0});
    acceptor.listen();
}

HttpServer::~HttpServer() = default;

int HttpServer::GetPort() const {
    return listener->acceptor.local_endpoint().port();
}

void HttpServer::Run(Handler handler, BodyLimit getLargestBody) {
    // Both callbacks are set before the first accept, since connections call them unchecked. `run`
    // then blocks until `Stop`, as an accept or a pause is always pending.
    listener->server.handler = std::move(handler);
    listener->server.getLargestBody = std::move(getLargestBody);
    listener->Accept();
    listener->context.run();
}

void HttpServer::CallEachSecond(std::function<void()> work) {
    listener->TickLater(std::move(work));
}

void HttpServer::Stop() {
    listener->context.stop();
}
