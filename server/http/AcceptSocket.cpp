#include "server/http/AcceptSocket.h"

#include <boost/asio/buffer.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>

#include "server/http/HttpServer.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = boost::beast::websocket;
using boost::system::error_code;

namespace {

constexpr std::chrono::seconds timeForHandshake{10};
/// After half of this a silent client is asked for a sign of life, and after all of it the socket ends.
constexpr std::chrono::seconds longestSilence{60};
/// A client only ever sends the names of its channels.
constexpr size_t largestText = 16 << 10;
/// A client for which more than this is waiting reads too slowly. All that somebody has missed must fit.
constexpr size_t mostWaitingBytes = 16 << 20;

/// The library reads the request by itself. It would wait for a body, which has been read already.
std::string WriteHead(const IncomingRequest& request) {
    std::string text = request.method + ' ' + request.target + " HTTP/1.1\r\n";
    for (const auto& [name, value] : request.headers) {
        if (name != "content-length" && name != "transfer-encoding") text += name + ": " + value + "\r\n";
    }
    return text + "\r\n";
}

/// It lives for as long as a read or a write of it is pending, or its owner keeps it.
class AcceptedSocket : public ClientSocket, public std::enable_shared_from_this<AcceptedSocket> {
public:
    explicit AcceptedSocket(asio::ip::tcp::socket connection) : stream(std::move(connection)) {
        stream.set_option(websocket::stream_base::timeout{timeForHandshake, longestSilence, true});
        stream.read_message_max(largestText);
    }

    void Accept(const IncomingRequest& request, std::function<void(std::shared_ptr<ClientSocket>)> opened) {
        stream.async_accept(asio::buffer(WriteHead(request)),
                            [self = shared_from_this(), opened = std::move(opened)](error_code error) {
                                if (error) return;
                                opened(self);
                                self->Read();
                            });
    }

    void Send(std::shared_ptr<const std::string> text) override {
        waitingBytes += text->size();
        outbox.push_back(std::move(text));
        if (waitingBytes > mostWaitingBytes) return beast::get_lowest_layer(stream).cancel();
        if (outbox.size() == 1) Write();
    }

    void Close() override {
        onClosed = {};
        error_code ignored;
        beast::get_lowest_layer(stream).close(ignored);
    }

private:
    void Read() {
        stream.async_read(incoming, [self = shared_from_this()](error_code error, size_t count) {
            if (error || !beast::get_lowest_layer(self->stream).is_open()) return self->End();
            if (self->onText && !self->onText(beast::buffers_to_string(self->incoming.data()))) return self->End();
            self->incoming.consume(count);
            self->Read();
        });
    }

    void Write() {
        stream.async_write(asio::buffer(*outbox.front()), [self = shared_from_this()](error_code error, size_t) {
            if (error) return self->End();
            self->waitingBytes -= self->outbox.front()->size();
            self->outbox.pop_front();
            if (!self->outbox.empty()) self->Write();
        });
    }

    void End() {
        const std::function<void()> closed = std::exchange(onClosed, {});
        Close();
        if (closed) closed();
    }

    websocket::stream<asio::ip::tcp::socket, false> stream;
    beast::flat_buffer incoming;
    /// The first one is being written.
    std::deque<std::shared_ptr<const std::string>> outbox;
    size_t waitingBytes = 0;
};

}  // namespace

void AcceptSocket(asio::ip::tcp::socket connection, const IncomingRequest& request,
                  std::function<void(std::shared_ptr<ClientSocket>)> opened) {
    std::make_shared<AcceptedSocket>(std::move(connection))->Accept(request, std::move(opened));
}
