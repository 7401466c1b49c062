#pragma once

#include <memory>
#include <string>

#include "engine/base/Hold.h"

class Application;
class LocalServer;
class PrivateServer;

/// Decides which server the program talks to, and starts it if it is a local one:
/// - the one that --server or "server_settings.json" names;
/// - in a headless or scripted run without --profile, a private one with a fresh folder and the test controls;
/// - for a developer, one with the test controls that keeps its state;
/// - else the user's own, which all their profiles share, and which is started again if it dies.
class ServerLink {
public:
    /// Adds the option --server. Make it before `Application::Run`.
    explicit ServerLink(Application& application);
    ~ServerLink();

    /// Fills in `JVSettings`. Call it first thing in the function that is given to `Run`.
    void Connect(bool forDeveloper);

private:
    const Application& application;
    std::string url;
    std::unique_ptr<PrivateServer> privateServer;
    std::shared_ptr<LocalServer> usersServer;
    Hold lockstep;
};
