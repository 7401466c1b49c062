/*
 * Opens a TCP connection, wrapped in TLS if asked, and moves bytes over it. `Connect` runs its
 * steps in a chain, each started by the callback of the one before: the name look-up on its own
 * thread, the TCP connect, then `Greet` with the TLS handshake. Whether `secure` has a value
 * decides between TLS and plain TCP, in `Greet` and in each read and write, so `UseTls` has to
 * come before `Connect`.
 */
#include "engine/network/Wire.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl.hpp>
#include <mutex>
#include <optional>
#include <thread>

namespace ssl = boost::asio::ssl;
using boost::asio::ip::tcp;
using boost::system::error_code;

namespace {

/// Asks the system for a host's addresses. That cannot be cancelled and may take half a minute, so it runs on a
/// thread that nobody waits for. The answer comes through the context, unless this is destroyed first.
class NameLookUp {
public:
    using Answer = std::function<void(error_code, const tcp::resolver::results_type&)>;

    NameLookUp(boost::asio::io_context& context, const std::string& host, const std::string& port, Answer answer) {
        // Runs on the look-up thread with the mutex held, so it only posts; the answer itself runs
        // where the context runs.
        asker->answer = [&context, answer](error_code error, const tcp::resolver::results_type& found) {
            boost::asio::post(context, std::bind_front(answer, error, found));
        };
        std::thread(Run, asker, host, port).detach();
    }
    NameLookUp(const NameLookUp&) = delete;

    ~NameLookUp() {
        // Waits for a `Run` that is just posting. A `Run` that gets the lock later finds no answer
        // and drops its result, so it does not touch a context that may be gone.
        const std::lock_guard lock(asker->mutex);
        asker->answer = nullptr;
    }

private:
    struct Asker {
        std::mutex mutex;
        Answer answer;
    };

    // Takes copies and a share of `asker`, because the detached thread can outlive the object that
    // started it.
    static void Run(std::shared_ptr<Asker> asker, std::string host, std::string port) {
        boost::asio::io_context own;
        error_code error;
        const tcp::resolver::results_type found = tcp::resolver(own).resolve(host, port, error);
        // Locked only after the slow call, or the destructor would have to wait for the look-up.
        const std::lock_guard lock(asker->mutex);
        if (asker->answer) asker->answer(error, found);
    }

    const std::shared_ptr<Asker> asker = std::make_shared<Asker>();
};

}  // namespace

// Members are destroyed from the last up, so `secure` goes before `plain`, which it refers to.
struct Wire::Sockets {
    tcp::socket plain;
    std::optional<NameLookUp> lookUp;
    std::optional<ssl::context> trust;
    std::optional<ssl::stream<tcp::socket&>> secure;
};

Wire::Wire(boost::asio::io_context& context) : context(context), sockets(new Sockets{tcp::socket(context)}) {}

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
    // The chain check alone would accept a valid certificate of another host, so the name is
    // compared too.
    secure.set_verify_callback(ssl::host_name_verification(host));
    // Names the host in the handshake, as a server with several hosts picks its certificate by it.
    SSL_set_tlsext_host_name(secure.native_handle(), host.c_str());
}

void Wire::Connect(const std::string& host, const std::string& port, Connected connected) {
    // Ends both the look-up and the connect: either failure counts as `Unreachable`.
    const auto reached = [this, connected](error_code error, const tcp::endpoint&) {
        if (error) return connected(NetworkFailure::Unreachable, error.message());
        Greet(connected);
    };
    sockets->lookUp.emplace(context, host, port, [this, reached](error_code error, const auto& found) {
        if (error) return reached(error, {});
        // Tries the found addresses in turn until one accepts.
        boost::asio::async_connect(sockets->plain, found, reached);
    });
}

void Wire::Greet(Connected connected) {
    error_code onlySlower;
    sockets->plain.set_option(tcp::no_delay(true), onlySlower);
    if (!sockets->secure) return connected(NetworkFailure::None, "");

    sockets->secure->async_handshake(ssl::stream_base::client, [connected](error_code error) {
        if (!error) return connected(NetworkFailure::None, "");
        // For a refused certificate the value is a packed OpenSSL code, so its reason part is
        // taken out to compare.
        const bool untrusted = ERR_GET_REASON(error.value()) == SSL_R_CERTIFICATE_VERIFY_FAILED;
        connected(untrusted ? NetworkFailure::Untrusted : NetworkFailure::Broken, error.message());
    });
}

void Wire::Close() {
    error_code alreadyClosed;
    // Ends pending reads and writes with an error, and sends no TLS goodbye first.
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
