#include "LoopbackServer.h"

#include <fmt/core.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <atomic>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <optional>
#include <thread>

#include "engine/files/Gzip.h"

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;
using boost::system::error_code;
using Request = http::request<http::string_body>;

namespace {

void MakeCertificate(asio::ssl::context& tls, const std::filesystem::path& file) {
    constexpr long hour = 3600;
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    X509_set_version(certificate.get(), X509_VERSION_3);
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -hour);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), hour);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
    X509_set_issuer_name(certificate.get(), name);
    X509_EXTENSION* address = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
    X509_add_ext(certificate.get(), address, -1);
    X509_EXTENSION_free(address);
    X509_sign(certificate.get(), key.get(), EVP_sha256());

    SSL_CTX_use_certificate(tls.native_handle(), certificate.get());
    SSL_CTX_use_PrivateKey(tls.native_handle(), key.get());
    const std::unique_ptr<BIO, decltype(&BIO_free)> output(BIO_new_file(file.c_str(), "w"), BIO_free);
    PEM_write_bio_X509(output.get(), certificate.get());
}

/// An accepted connection as a blocking stream, with or without TLS.
struct Peer {
    using executor_type = tcp::socket::executor_type;

    tcp::socket socket;
    std::optional<asio::ssl::stream<tcp::socket&>> secure;

    executor_type get_executor() { return socket.get_executor(); }
    size_t read_some(const auto& buffers, auto&... error) {
        return secure ? secure->read_some(buffers, error...) : socket.read_some(buffers, error...);
    }
    size_t write_some(const auto& buffers, auto&... error) {
        return secure ? secure->write_some(buffers, error...) : socket.write_some(buffers, error...);
    }
    friend void teardown(boost::beast::role_type, Peer& peer, error_code& error) { peer.socket.close(error); }
};

std::string Format(std::string_view status, std::string_view headers, std::string_view body = "") {
    return fmt::format("HTTP/1.1 {} Text\r\nConnection: close\r\n{}Content-Length: {}\r\n\r\n{}", status, headers,
                       body.size(), body);
}

std::string WriteAnswer(const Request& request) {
    const std::string_view page = request.target();
    if (page.starts_with("/status/")) return Format(page.substr(page.rfind('/') + 1), "", "sorry");
    if (page == "/login") return Format("200", "Set-Cookie: session=42\r\n");
    if (page == "/moved") return Format("302", "Location: /tagged\r\nX-Hop: first\r\n");
    if (page == "/to-file") return Format("302", "Location: file:///etc/passwd\r\n");
    if (page == "/cut") return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
    if (page == "/cut-headers") return "HTTP/1.1 200 OK\r\nETag: \"v1\"\r\n";
    if (page == "/gzip") return Format("200", "Content-Encoding: gzip\r\n", Zip(std::string(5000, 'x')));
    if (page == "/cut-gzip") return Format("200", "Content-Encoding: gzip\r\n", Zip("tables").substr(0, 15));
    if (page.starts_with("/to?")) return Format("302", fmt::format("Location: {}\r\n", page.substr(4)));
    if (page == "/circle") return Format("302", "Location: /circle\r\n");
    if (page == "/tagged" && request["If-None-Match"] == "\"v1\"") return Format("304", "");
    if (page == "/tagged") return Format("200", "ETag: \"v1\"\r\n", "tables");
    const std::string seen =
        fmt::format("X-Method: {}\r\nX-Token: {}\r\nX-Cookie: {}\r\n", std::string_view(request.method_string()),
                    std::string_view(request["X-Token"]), std::string_view(request["Cookie"]));
    return Format("200", seen, request.body());
}

}  // namespace

class LoopbackServer::Listener {
public:
    explicit Listener(bool secure) : secure(secure) {
        if (secure) MakeCertificate(tls, certificateFile);
        accepting = std::jthread([this] { Accept(); });
    }

    /// Waits for the clients to hang up.
    ~Listener() {
        shutdown(acceptor.native_handle(), SHUT_RDWR);
        std::filesystem::remove(certificateFile);
    }

    asio::io_context context;
    tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
    const int port = acceptor.local_endpoint().port();
    const std::filesystem::path certificateFile =
        std::filesystem::temp_directory_path() / fmt::format("loopback-{}.pem", port);
    std::atomic<int> waiting = 0;

private:
    void Accept() {
        std::vector<std::jthread> sessions;
        error_code error;
        for (tcp::socket socket = acceptor.accept(error); !error; socket = acceptor.accept(error)) {
            sessions.emplace_back([this](tcp::socket accepted) { Serve(std::move(accepted)); }, std::move(socket));
        }
    }

    void Serve(tcp::socket socket) try {
        Peer peer{std::move(socket)};
        if (secure) peer.secure.emplace(peer.socket, tls).handshake(asio::ssl::stream_base::server);
        boost::beast::flat_buffer buffer;
        Request request;
        http::read(peer, buffer, request);
        if (request.target() == "/silent") return AwaitHangUp(peer);
        if (request.target() == "/trickle") return Trickle(peer, 60);
        if (request.target() == "/crawl") return Trickle(peer, 1000);
        if (boost::beast::websocket::is_upgrade(request) && !request.target().starts_with("/status/"))
            return Talk(peer, request);
        asio::write(peer, asio::buffer(WriteAnswer(request)));
    } catch (const boost::system::system_error&) {
        // The client hung up or refused the certificate.
    }

    void Talk(Peer& peer, const Request& request) {
        boost::beast::websocket::stream<Peer&, false> stream(peer);
        stream.accept(request);
        stream.write(asio::buffer("hello " + std::string(request["X-Token"])));
        if (request.target() == "/cut") return;
        if (request.target() == "/deaf") return AwaitHangUp(peer);
        if (request.target() == "/bye")
            return stream.close({boost::beast::websocket::close_code::going_away, "closing time"});
        while (true) {
            boost::beast::flat_buffer message;
            stream.read(message);
            stream.binary(stream.got_binary());
            stream.write(message.data());
        }
    }

    static void Trickle(Peer& peer, int size) {
        for (const char byte : Format("200", "", std::string(size, 'x'))) {
            if (byte == 'x') std::this_thread::sleep_for(std::chrono::milliseconds(20));
            asio::write(peer, asio::buffer(&byte, 1));
        }
    }

    void AwaitHangUp(Peer& peer) {
        ++waiting;
        std::array<char, 64> ignored;
        for (error_code error; !error;) peer.read_some(asio::buffer(ignored), error);
        --waiting;
    }

    const bool secure;
    asio::ssl::context tls{asio::ssl::context::tls_server};
    std::jthread accepting;
};

LoopbackServer::LoopbackServer(bool secure) : listener(std::make_unique<Listener>(secure)) {}

LoopbackServer::~LoopbackServer() = default;

std::string LoopbackServer::GetUrl(std::string_view scheme, std::string_view path, std::string_view host) const {
    return fmt::format("{}://{}:{}{}", scheme, host, listener->port, path);
}

std::filesystem::path LoopbackServer::GetCertificateFile() const {
    return listener->certificateFile;
}

int LoopbackServer::GetWaitingCount() const {
    return listener->waiting;
}
