/*
 * Checks that an address belongs to the web, then passes it as one argument to a separate opener
 * process. While at least one hold is out, it stops after the check and only logs the address.
 */
#include "engine/network/Browser.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <system_error>
#include <thread>

#include "engine/base/Log.h"
#include "engine/network/Url.h"

namespace {

// A count and not a flag, so that holds may overlap: with two out, releasing one leaves 1 and the
// browser stays closed.
int closedCount = 0;

}  // namespace

Hold KeepBrowserClosed() {
    ++closedCount;
    return Hold([] { --closedCount; });
}

bool OpenInBrowser(const std::string& url) {
    if (url.empty()) return false;
    const std::optional<Url> parsed = Url::Parse(url);
    if (!parsed || !parsed->IsWeb()) {
        Log::Warning("Only http and https addresses are opened in the browser");
        return false;
    }
    if (closedCount > 0) {
        Log::Info("The browser would open {}", url);
        return true;
    }

    std::string opener = "xdg-open";
    std::string address = url;
    const std::array<char*, 3> arguments = {opener.data(), address.data(), nullptr};
    pid_t child = 0;
    if (const int error = posix_spawnp(&child, opener.c_str(), nullptr, nullptr, arguments.data(), environ)) {
        Log::Warning("Cannot start {}: {}", opener, std::generic_category().message(error));
        return false;
    }
    // The opener may live as long as the browser.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}
