#pragma once

#include <functional>
#include <string_view>

#include "engine/base/Hold.h"
#include "server/http/HttpServer.h"

class Database;
struct ServerConfig;

/// What a server does only when it was started with --test-controls. The moved clock and the faults that are still to
/// come are part of its state, so they outlast a restart.
class TestControls {
public:
    /// While this is held, games in lockstep move the device's clock on. With `standsStill` nothing else does, and it
    /// begins at `firstMorning`.
    static Hold HoldClock(bool standsStill);
    /// Seeds the dice, and moves the clock to where the last run left it.
    static void Begin(Database& db, const ServerConfig& config);
    static bool Owns(std::string_view path) { return path.starts_with("test/"); }

    /// Returns what `answer` returns, unless a fault waits for this path. The clock first catches up with a game in
    /// lockstep.
    static OutgoingReply Spoil(Database& db, const ServerConfig& config, const IncomingRequest& request,
                               std::string_view path, const std::function<OutgoingReply()>& answer);
};
