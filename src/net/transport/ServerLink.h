#pragma once

#include <memory>
#include <string>

#include "engine/base/Hold.h"

class Application;
class LocalServer;

/// Decides which server the program talks to, and starts it if it is a local one:
/// - with --server, that one;
/// - in a headless or scripted run without --profile, a private one with a fresh folder and test controls;
/// - else the user's own, which all their profiles share.
class ServerLink {
public:
    /// Adds the option --server. Make it before `Application::Run`.
    explicit ServerLink(Application& application);
    ~ServerLink();

    /// Fills in `JVSettings`. Call it first thing in the function that is given to `Run`.
    void Connect();

private:
    const Application& application;
    std::string url;
    std::unique_ptr<LocalServer> localServer;
    Hold lockstep;
};
