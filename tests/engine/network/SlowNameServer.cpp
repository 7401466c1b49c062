/*
 * Replaces the system's name look-up in the whole test program: one host hangs until its
 * SlowNameServer goes, other names are passed on to the real function. The object and the
 * look-ups, which may run on other threads, share nothing but two atomics.
 */
#include "SlowNameServer.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <atomic>

#include "support/Eventually.h"

namespace {

std::atomic<bool> hangs = false;
std::atomic<int> askers = 0;

}  // namespace

/// Takes the place of the system's function in the whole test program.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
    // A null name is allowed here, but would break the string_view, so it is tested first.
    if (!name || std::string_view(name) != SlowNameServer::host) {
        return reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"))(name, service, hints, found);
    }
    ++askers;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    std::ignore = Eventually([end] { return !hangs || std::chrono::steady_clock::now() > end; });
    --askers;
    return EAI_AGAIN;
}

SlowNameServer::SlowNameServer() {
    // Keeps a proxy from being given the name, which would then not be looked up here.
    setenv("no_proxy", host, true);
    hangs = true;
}

SlowNameServer::~SlowNameServer() {
    hangs = false;
    // Waits for the last look-up to leave, so that the next test starts with none.
    EXPECT_TRUE(Eventually([this] { return !IsAsked(); }));
}

bool SlowNameServer::IsAsked() const {
    return askers > 0;
}
