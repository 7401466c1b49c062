#include "engine/network/Wire.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <optional>

namespace ssl = boost::asio::ssl;
using boost::asio::ip::tcp;
using boost::system::error_code;

struct Wire::Sockets {
    tcp::resolver resolver;
    tcp::socket plain;
    std::optional<ssl::context> trust;
    std::optional<ssl::stream<tcp::socket&>> secure;
};

Wire::Wire(boost::asio::io_context& context)
    : context(context), sockets(new Sockets{tcp::resolver(context), tcp::socket(context)}) {}

Wire::~Wire() = default;

void Wire::UseTls(const std::string& host, const std::filesystem::path& trustedCertificates) {
    ssl::context& trust = sockets->trust.emplace(ssl::context::tls_client);
    SSL_CTX_set_min_proto_version(trust.native_handle(), TLS1_2_VERSION);
    if (trustedCertificates.empty()) {
        trust.set_default_verify_paths();
    } else {
        trust.load_verify_file(trustedCertificates);
    }
    auto& secure = sockets->secure.emplace(sockets->plain, trust);
    secure.set_verify_mode(ssl::verify_peer);
    secure.set_verify_callback(ssl::host_name_verification(host));
    SSL_set_tlsext_host_name(secure.native_handle(), host.c_str());
}

void Wire::Connect(const std::string& host, const std::string& port, Connected connected) {
    const auto reached = [this, connected](error_code error, const tcp::endpoint&) {
        if (error) return connected(NetworkFailure::Unreachable, error.message());
        Greet(connected);
    };
    sockets->resolver.async_resolve(host, port, [this, reached](error_code error, tcp::resolver::results_type found) {
        if (error) return reached(error, {});
        boost::asio::async_connect(sockets->plain, found, reached);
    });
}

void Wire::Greet(Connected connected) {
    error_code onlySlower;
    sockets->plain.set_option(tcp::no_delay(true), onlySlower);
    if (!sockets->secure) return connected(NetworkFailure::None, "");

    sockets->secure->async_handshake(ssl::stream_base::client, [connected](error_code error) {
        if (!error) return connected(NetworkFailure::None, "");
        const bool untrusted = ERR_GET_REASON(error.value()) == SSL_R_CERTIFICATE_VERIFY_FAILED;
        connected(untrusted ? NetworkFailure::Untrusted : NetworkFailure::Broken, error.message());
    });
}

void Wire::Close() {
    error_code alreadyClosed;
    sockets->plain.close(alreadyClosed);
}

void Wire::Read(boost::asio::mutable_buffer buffer, Transferred done) {
    if (sockets->secure) return sockets->secure->async_read_some(buffer, std::move(done));
    sockets->plain.async_read_some(buffer, std::move(done));
}

void Wire::Write(boost::asio::const_buffer buffer, Transferred done) {
    if (sockets->secure) return sockets->secure->async_write_some(buffer, std::move(done));
    sockets->plain.async_write_some(buffer, std::move(done));
}
