#pragma once

#include <boost/asio/buffer.hpp>
#include <boost/asio/io_context.hpp>
#include <filesystem>
#include <functional>
#include <memory>

#include "engine/network/Http.h"

/// The byte stream under a `WebSocket`: TCP, with or without TLS. It hides which, so that the protocol's heavy
/// templates are compiled once. The lower-case names are the ones that Boost.Asio expects of a stream.
class Wire {
public:
    using executor_type = boost::asio::io_context::executor_type;
    using Connected = std::function<void(NetworkFailure, std::string error)>;

    explicit Wire(boost::asio::io_context& context);
    ~Wire();

    /// Called before `Connect`. The server must then prove to be `host`, by one of the system's authorities or,
    /// if a file is given, by one in that file.
    void UseTls(const std::string& host, const std::filesystem::path& trustedCertificates);
    /// The caller keeps the context running meanwhile, with its own time limit.
    void Connect(const std::string& host, const std::string& port, Connected connected);

    executor_type get_executor() { return context.get_executor(); }
    void Close();

    template <class Buffers, class Handler>
    void async_read_some(const Buffers& buffers, Handler&& handler) {
        Read(GetFirst<boost::asio::mutable_buffer>(buffers), Erase(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler>
    void async_write_some(const Buffers& buffers, Handler&& handler) {
        Write(GetFirst<boost::asio::const_buffer>(buffers), Erase(std::forward<Handler>(handler)));
    }

private:
    using Transferred = std::function<void(boost::system::error_code, size_t)>;
    struct Sockets;

    template <class Buffer, class Buffers>
    static Buffer GetFirst(const Buffers& buffers) {
        const auto end = boost::asio::buffer_sequence_end(buffers);
        for (auto buffer = boost::asio::buffer_sequence_begin(buffers); buffer != end; ++buffer) {
            if (Buffer(*buffer).size() > 0) return Buffer(*buffer);
        }
        return {};
    }

    template <class Handler>
    static Transferred Erase(Handler&& handler) {
        const auto shared = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler));
        return [shared](boost::system::error_code error, size_t count) { (*shared)(error, count); };
    }

    void Greet(Connected connected);
    void Read(boost::asio::mutable_buffer buffer, Transferred done);
    void Write(boost::asio::const_buffer buffer, Transferred done);

    boost::asio::io_context& context;
    std::unique_ptr<Sockets> sockets;
};
